/*
 * Ties the drug pages to their screens; choosing and dosing have two paths each for the same
 * component, so a change to either screen shows under both.
 */
import { pages } from '@/platform/pages'

export default pages({
  'pages/drug/pick': { title: '选药', screen: () => import('./DrugPick.vue') },
  'pages/drug/use': { title: '用法用量', needs: ['drug'], screen: () => import('./DrugUse.vue') },
  'pages/mvrxDoctor/drug/pick': { title: '选择药品', screen: () => import('./DrugPick.vue') },
  'pages/mvrxDoctor/drug/use': { title: '用法用量', needs: ['drug'], screen: () => import('./DrugUse.vue') },
  'pages/mvrxDoctor/presc/instructions': { title: '药品说明书', needs: ['drug'], screen: () => import('./DrugInstructions.vue') },
})
