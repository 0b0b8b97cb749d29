/*
 * Ties the addresses of the medication plan pages to titles, buttons and screens, each loaded on
 * demand. The pages for times, days and period set no signIn; all others do. The choice of a
 * relative borrows its screen from the persons feature and fits it with props.
 */
import { pages } from '@/platform/pages'

/**
 * One array serves several entries, as does the one below: changing it in place for one page would
 * change the others.
 */
const add = [{ glyph: 'jia_', text: '添加' }]
const done = [{ text: '完成' }]

export default pages({
  'pages/drug-remind/drugTime': { title: '用药时间', buttons: done, screen: () => import('./DoseTimes.vue') },
  'pages/drug-remind/drugFreq': { title: '用药频次', buttons: done, screen: () => import('./DoseDays.vue') },
  'pages/drug-remind/drugCycle': { title: '用药周期', buttons: done, screen: () => import('./PlanPeriod.vue') },
  'pages/drug-remind/add': { title: '添加用药计划', buttons: done, signIn: true, screen: () => import('./PlanEditor.vue') },
  'pages/drug-remind/detail': { title: '用药计划详情', signIn: true, screen: () => import('./PlanDetail.vue') },
  'pages/drug-remind/index': { title: '用药提醒', buttons: add, signIn: true, screen: () => import('./PlanLists.vue') },
  'pages/drug-remind/drug/index': { title: '选择药品', buttons: add, signIn: true, screen: () => import('./DrugChoice.vue') },
  'pages/drug-remind/eva/list': { title: '用药评价', buttons: add, signIn: true, screen: () => import('./Appraisals.vue') },
  'pages/drug-remind/eva/add': { title: '用药评价', buttons: done, signIn: true, screen: () => import('./AppraisalForm.vue') },
  'pages/drug-remind/patient/index': { title: '选择家人', buttons: add, signIn: true, props: { who: '家人', picks: true }, screen: () => import('../persons/Family.vue') },
})
