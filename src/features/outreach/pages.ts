import { pages } from '@/platform/pages'

export default pages({
  'pages/doctorIM/message/send': { title: '消息群发', buttons: [{ text: '历史' }] },
  'pages/doctorIM/message/his': { title: '历史群发' },
  'pages/doctorIM/message/selectArticle': { title: '选择文章' },
  'pages/doctorIM/message/myArticle': { title: '我的文章' },
  'pages/doctorIM/message/articleDetail': { title: '文章详情' },
  'pages/doctorIM/message/patient': { title: '选择患者', buttons: [{ text: '完成' }] },
  'pages/doctorIM/message/selectPatient': { title: '选择收件人', buttons: [{ text: '完成' }] },
  'pages/doctorIM/message/detail': { title: '消息详情', buttons: [{ text: '重新编辑' }] },
  'pages/doctorIM/message/editor': { title: '编辑消息' },
  'pages/doctorIM/message/ass/index': { title: '消息群发-选择医生' },
  'pages/doctorIM/message/ass/selectPatient': { title: '选择收件人', buttons: [{ text: '完成' }] },
  'pages/doctorIM/message/ass/selectArticle': { title: '消息群发-文章' },
  'pages/doctorIM/message/ass/patient': { title: '消息群发-选择患者', buttons: [{ text: '完成' }] },
  'pages/doctorIM/message/ass/editor': { title: '消息群发-编辑' },
  'pages/doctorIM/mkbs/list': { title: '我的直播' },
  'pages/doctorIM/trends/main': { title: '我的动态' },
  'pages/doctorIM/trends/detail': { title: '动态详情' },
  'pages/doctorIM/trends/send': { title: '发动态' },
  'pages/doctorIM/trends/patient': { title: '收件人', buttons: [{ text: '完成' }] },
  'pages/doctorIM/trends/type': { title: '收件人', buttons: [{ text: '确认' }] },
})
