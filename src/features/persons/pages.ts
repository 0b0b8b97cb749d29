/*
 * Ties the addresses of the persons pages to titles, buttons and screens. Each screen is a dynamic
 * import, so its code loads only when asked for, and every entry sets signIn.
 */
import { pages } from '@/platform/pages'

/**
 * Two addresses share this entry: one takes it as it stands, the other spreads it and adds props,
 * so a change here reaches both.
 */
const family = { title: '就诊人', buttons: [{ glyph: 'jia_', text: '添加' }], signIn: true, screen: () => import('./Family.vue') }

export default pages({
  'pages/doctorIM/me/patient/more': { title: '就诊人详情', signIn: true, screen: () => import('./VisitingPerson.vue') },
  'pages/doctorIM/me/patient/moreList': { title: '就诊人列表', signIn: true, screen: () => import('./VisitingPersons.vue') },
  'pages/follow/patient/index': { ...family, props: { picks: true, complete: true } },
  'pages/patientIM/IM/patient/info': { title: '就诊人信息', signIn: true, screen: () => import('./PersonEditor.vue') },
  'pages/patientIM/IM/patient/idCard': { title: '实名认证', signIn: true, screen: () => import('./RealName.vue') },
  'pages/doctorIM/jiezhen/patient': { title: '就诊人详情', signIn: true, screen: () => import('./PersonRecord.vue') },
  'pages/vip/components/patientlist/index': family,
})
