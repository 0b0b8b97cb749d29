/*
 * Declares the pages where a doctor writes advice, picks drugs and keeps often-used advices. Each
 * entry sets `signIn` and imports its screen only when called. The usage page alone lists
 * something in `needs`, namely `drug`.
 */
import { pages } from '@/platform/pages'

export default pages({
  'pages/doctorIM/drugRedmind/index': { title: '用药建议', buttons: [{ text: '历史' }], signIn: true, screen: () => import('./AdviceStart.vue') },
  'pages/doctorIM/drugRedmind/selectPatient': { title: '选择就诊人', signIn: true, screen: () => import('./AdvicePatient.vue') },
  'pages/doctorIM/jiezhen/drug/pick': { title: '添加方案', signIn: true, screen: () => import('./DrugPick.vue') },
  'pages/doctorIM/jiezhen/drug/use': { title: '用法用量', signIn: true, needs: ['drug'], screen: () => import('./DrugUse.vue') },
  'pages/doctorIM/me/drug': { title: '我的药品', signIn: true, screen: () => import('./OwnDrugs.vue') },
  'pages/doctorIM/me/drugRemind_often/list': { title: '常用建议', buttons: [{ text: '添加', color: 'var(--main)' }], signIn: true, screen: () => import('./TemplateNames.vue') },
  'pages/doctorIM/me/drugRemind_often/remindlist': {
    title: '用药建议',
    buttons: [{ text: '添加', color: 'var(--main)' }],
    signIn: true,
    // This page has the same title as the one where an advice is begun; path and button text
    // differ.
    screen: () => import('./TemplatesOfName.vue'),
  },
  'pages/doctorIM/me/drugRemind_often/detail': { title: '常用建议', signIn: true, screen: () => import('./TemplateEditor.vue') },
})
