import { pages } from '@/platform/pages'

const messageList = () => import('./MessageList.vue')
const readAll = [{ glyph: 'qingchu', text: '全部标记已读' }]

export default pages({
  'pages/doctorIM/middleMessageBoard': { title: '医生动态', signIn: true, screen: () => import('./ServedInboxes.vue') },
  'pages/doctorIM/pushMessage': { title: '消息列表', signIn: true, screen: () => import('./PushLanding.vue') },
  'pages/doctorIM/messageBoard': { title: '药事服务', signIn: true, screen: () => import('./LeaveInbox.vue') },
  'pages/message/index': { title: '消息', screen: () => import('./MessageTab.vue') },
  'pages/new-message/index': { title: '消息', buttons: readAll, signIn: true, screen: messageList },
  'pages/new-message/type': { buttons: readAll, signIn: true, screen: messageList, props: { unreadFirst: true } },
  'pages/new-message/stock': { title: '备货通知', buttons: [{ text: '标记已读' }, ...readAll], signIn: true, screen: messageList, props: { typeId: '101' } },
  'pages/new-message/drugRemind': { title: '用药提醒', buttons: readAll, signIn: true, screen: messageList, props: { typeId: '41' } },
  'pages/new-message/doctorRemind': { title: '医生提醒', signIn: true, screen: () => import('./DoctorReminders.vue') },
  'pages/patientIM/messageBoard': { title: '医生动态', signIn: true, screen: () => import('./DoctorBoards.vue') },
})
