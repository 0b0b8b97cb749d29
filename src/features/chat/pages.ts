import { pages } from '@/platform/pages'

export default pages({
  'chat/chat': { title: '聊天', signIn: true, screen: () => import('./ChatScreen.vue') },
  'chat/board': { title: '留言板', signIn: true, screen: () => import('./BoardScreen.vue') },
  'pages/patientIM/IM/chatRecord': { title: '聊天记录', signIn: true, screen: () => import('./ChatRecord.vue') },
  'chat/group': { title: '创建群聊', signIn: true, screen: () => import('./GroupScreen.vue') },
})
