import { open } from '../stack'
import type { CurChat, CurGuestbook } from './records'

/** Opens the chat above the app's pages; answers whether it is open. */
export const openChat = async (chat: CurChat) => !!(await open('chat/chat', { chat }))

/** Opens a leave-message board above the app's pages; answers whether it is open. */
export const openGuestbook = async (board: CurGuestbook) => !!(await open('chat/board', { board }))
