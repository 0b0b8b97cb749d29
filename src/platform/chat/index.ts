import { modal } from '../notices'
import { backTo, closePage, currentPage, open, openPages, replace } from '../stack'
import { ask } from './client'
import type { CurChat, CurGuestbook } from './records'

// The ways into the chat. Its screens are pages of the app's own stack: what is opened from a chat lies above it, and
// going back lands in the chat again.

const paths = { chat: '/chat/chat', board: '/chat/board' }
type Kind = keyof typeof paths

const openPageOf = (kind: Kind) => openPages().findLast(page => `/${page.path}` === paths[kind])

/** Goes back to the chat or board that lies below, past all pages in between; answers whether there is one. */
export const backToChat = () => backTo(paths.chat)
export const backToGuestbook = () => backTo(paths.board)

/** Shows a chat that lies below again, or opens it in this way; answers whether it is open. */
async function show(chat: CurChat, opening: typeof open) {
  const below = openPageOf('chat')?.query.chat as CurChat | undefined
  return below?.userId === chat.userId ? backToChat() : !!(await opening(paths.chat, { chat }))
}

/** Opens a chat above the app's pages, or goes back to it where it lies below them; answers whether it is open. */
export const openChat = (chat: CurChat) => show(chat, open)

/** Opens a leave-message board above the app's pages; answers whether it is open. */
export const openGuestbook = async (board: CurGuestbook) => !!(await open(paths.board, { board }))

/** Takes a chat off the screen for good, also from below other pages. */
export const closeChat = () => close('chat')
export const closeGuestbook = () => close('board')

async function close(kind: Kind) {
  const page = openPageOf(kind)
  if (page) await closePage(page)
}

const RECORD = 'pages/patientIM/IM/chatRecord'

/** Whether a chat, a board or the record of a chat lies below the page that is seen. */
export const isChatBelow = () => openPages().some(page => page !== currentPage() && [...Object.values(paths), `/${RECORD}`].includes(`/${page.path}`))

/** The same, in the place of the page that is seen. */
export const replaceByChat = (chat: CurChat) => show(chat, replace)
/** Opens a board in the place of the page that is seen; answers whether it is open. */
export const replaceByGuestbook = async (board: CurGuestbook) => !!(await replace(paths.board, { board }))

/** Opens the screen where a doctor brings colleagues and a patient together; answers whether it is open. */
export const openCreateGroup = async () => !!(await open('/chat/group'))

export const getConversationList = () => ask('conversations')
export const delConversation = (conversationID: string) => ask('deleteConversation', conversationID)

/** A message in the chat's own words; answers whether the user confirmed. */
export const showCommonAlert = async ({ msg, showCancel = false }: { msg: string; showCancel?: boolean }) =>
  (await modal({ content: msg, showCancel })) === 'confirm'
