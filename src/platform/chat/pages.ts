/*
 * Lists the chat's three addresses with their titles, without naming screens.
 */
import { pages } from '../pages'

export default pages({
  'chat/chat': { title: '聊天' },
  'chat/board': { title: '留言板' },
  'chat/group': { title: '创建群聊' },
})
