import { reactive } from 'vue'
import { modal } from '../ownQuestions'
import type { OwnPage } from '../page'
import { backTo, closePage, currentPage, open, openPages } from '../stack'
import type { CurChat, CurGuestbook } from './records'

// The ways into the chat. Its screens are pages of the app's own stack: what is opened from a chat lies above it, and
// going back lands in the chat again.

export const paths = { chat: '/chat/chat', board: '/chat/board' } as const
type Kind = keyof typeof paths

const openPageOf = (kind: Kind) => openPages().findLast(page => `/${page.path}` === paths[kind])

const isOf = (chat: CurChat) => (query: { chat?: unknown }) => (query.chat as CurChat | undefined)?.userId === chat.userId

/** A chat that is open already turns to the order that is meant now. */
function turnTo(chat: CurChat) {
  const page = openPages().find(({ path, query }) => `/${path}` === paths.chat && isOf(chat)(query))
  if (page) Object.assign(reactive(page.query.chat as CurChat), chat)
}

/** Opens a chat above the app's pages, or goes back to it where it lies below them; answers whether it is open. */
export async function openChat(chat: CurChat) {
  turnTo(chat)
  const top = currentPage()
  const isBelow = top && (await backTo(top, ({ path, query }) => `/${path}` === paths.chat && isOf(chat)(query)))
  return isBelow || !!(await open(paths.chat, { chat }))
}

/** Opens a leave-message board above the app's pages; answers whether it is open. */
export const openGuestbook = async (board: CurGuestbook) => !!(await open(paths.board, { board }))

/** Takes a chat off the screen for good, also from below other pages. */
export const closeChat = () => close('chat')
export const closeGuestbook = () => close('board')

async function close(kind: Kind) {
  const page = openPageOf(kind)
  if (page) await closePage(page)
}

const RECORD = '/pages/patientIM/IM/chatRecord'

/** Whether a chat, a board or the record of a chat lies below a page. */
export const isChatBelow = ({ below }: OwnPage) => below.some(({ path }) => [...Object.values(paths), RECORD].some(chat => chat === `/${path}`))

/** Opens a chat in the place of a page, or goes back from there to the chat below; answers whether it is open. */
export async function replaceByChat(page: OwnPage, chat: CurChat) {
  turnTo(chat)
  return (await page.backTo(paths.chat, isOf(chat))) || !!(await page.replace(paths.chat, { chat }))
}
/** Opens a board in the place of a page; answers whether it is open. */
export const replaceByGuestbook = async (page: OwnPage, board: CurGuestbook) => !!(await page.replace(paths.board, { board }))

/** Opens the screen where a doctor brings colleagues and a patient together; answers whether it is open. */
export const openCreateGroup = async () => !!(await open('/chat/group'))

/** A message in the chat's own words; answers whether the user confirmed. */
export const showCommonAlert = async ({ msg, showCancel = false }: { msg: string; showCancel?: boolean }) => (await modal({ content: msg, showCancel })) === 'confirm'
