import { pages } from '@/platform/pages'

export default pages({
  'pages/doctorIM/middleMessageBoard': { title: '医生动态' },
  'pages/doctorIM/pushMessage': { title: '消息列表' },
  'pages/doctorIM/messageBoard': { title: '药事服务' },
  'pages/message/index': { title: '消息' },
  'pages/new-message/index': { title: '消息', buttons: [{ text: ' ' }, { glyph: 'qingchu' }] },
  'pages/new-message/stock': { title: '备货通知', buttons: [{ text: '标记已读' }, { glyph: 'qingchu' }] },
  'pages/new-message/type': { buttons: [{ text: ' ' }, { glyph: 'qingchu' }] },
  'pages/new-message/drugRemind': { title: '用药提醒' },
  'pages/new-message/doctorRemind': { title: '医生提醒' },
  'pages/patientIM/messageBoard': { title: '医生动态' },
})
