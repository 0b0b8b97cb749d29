/*
 * Lists the chat feature's pages with their titles and screens; each screen's code is imported
 * only when its function is called.
 */
import { pages } from '@/platform/pages'

/**
 * Both guestBook pages share one screen and differ in `side`, which is 'shop' under the patient
 * path. Only `pages/remotePresc/divuduChat` doesn't set `signIn`.
 */
export default pages({
  'chat/chat': { title: '聊天', signIn: true, screen: () => import('./ChatScreen.vue') },
  'chat/board': { title: '留言板', signIn: true, screen: () => import('./BoardScreen.vue') },
  'pages/patientIM/IM/chatRecord': { title: '聊天记录', signIn: true, screen: () => import('./ChatRecord.vue') },
  'pages/remotePresc/guestBook/patient': { title: '图文问诊', signIn: true, screen: () => import('./TaskScreen.vue'), props: { side: 'shop' } },
  'pages/remotePresc/guestBook/doctor': { title: '图文问诊', signIn: true, screen: () => import('./TaskScreen.vue'), props: { side: 'doctor' } },
  'pages/remotePresc/divuduChat/index': { title: '图文问诊', signIn: true, screen: () => import('./PartnerScreen.vue') },
  'pages/remotePresc/divuduChat': { title: '远程问诊-图文问诊', screen: () => import('./PartnerSite.vue') },
  'chat/group': { title: '创建群聊', signIn: true, screen: () => import('./GroupScreen.vue') },
})
