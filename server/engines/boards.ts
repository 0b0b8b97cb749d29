import { timeStamp } from '@/common/dates'
import type { BoardService } from '@/platform/chat/records'
import type { LeaveMessage, LeaveMsgType, NewLeaveMessage } from '@/store/boardApi'
import { bindContact, bondOf } from '../tables/contacts'
import { consultDoctorOf } from '../tables/doctors'
import { newId } from '../tables/ids'
import { everybody, isPharmacist, personOf, type Person, type ServerRole } from '../tables/people'
import { forbid, gone, refuse } from '../wiring/answer'
import { sendCommand, tellOfReading } from '../wiring/push'
import { actsFor } from './consultations/orders'
import { callToWork, notify } from './notify'

// The leave-message boards: one between each customer and each pharmacist or doctor who has written or been written to.

interface Note {
  id: number
  /** Written by the customer, or in the owner's name. */
  byCustomer: boolean
  msgType: LeaveMsgType
  msgJson: string
  time: number
  /** Doctor and assistant each have read it for themselves; once it was answered nobody has to. */
  readBy: Set<string>
  answered: boolean
  /** What the sender's phone called it. */
  key?: string
}

interface Board {
  ownerId: string
  customerId: string
  notes: Note[]
}

const boards: Board[] = []

const ownsBoard = (userId: string) => !!personOf(userId)?.ihospDoctorId
const serviceOf = ({ ownerId }: Board): BoardService => (isPharmacist(personOf(ownerId)) ? 'DRUGSE' : 'IHOSP')

/** The board of an owner and a customer, for somebody who may read it. */
function boardFor(caller: Person, ownerId: string, customerId: string) {
  if (caller.id !== customerId && !actsFor(caller, ownerId)) forbid('您无权查看该留言板')
  if (!ownsBoard(ownerId) || !personOf(customerId) || ownerId === customerId) gone('留言板不存在')
  const found = boards.find(board => board.ownerId === ownerId && board.customerId === customerId)
  if (found) return found
  // Customers turn to whomever they like, and pharmacists to all customers; a doctor begins with nobody who never came.
  if (caller.id !== customerId && !isPharmacist(personOf(ownerId)) && !bondOf(ownerId, customerId)) gone('留言板不存在')
  boards.push({ ownerId, customerId, notes: [] })
  return boards.at(-1)!
}

/** With whom of these owners a customer has spoken last. */
export function lastPartnerOf(customerId: string, owners: Person[]) {
  const lastId = ({ id }: Person) => boards.find(board => board.ownerId === id && board.customerId === customerId)?.notes.at(-1)?.id ?? 0
  return owners.filter(lastId).sort((one, other) => lastId(other) - lastId(one))[0]
}

/** Takes a message from the customer, or from somebody who answers in the owner's name. */
export function addNote(caller: Person, { fromUserId, toUserId, doctorId, msgType, msgJson, key }: NewLeaveMessage, time = Date.now()) {
  const byCustomer = fromUserId !== doctorId
  const board = boardFor(caller, doctorId, byCustomer ? fromUserId : toUserId)
  if (byCustomer ? caller.id !== fromUserId || toUserId !== doctorId : !actsFor(caller, doctorId)) refuse('您无权发送该留言')
  if (personOf(toUserId)?.isClosed) refuse('对方已注销账号，无法留言')
  if (key && board.notes.some(note => note.key === key && note.byCustomer === byCustomer)) return
  // What came while somebody wrote their answer still waits for one.
  for (const note of board.notes) note.answered ||= note.byCustomer !== byCustomer && note.readBy.has(caller.id)
  board.notes.push({ id: newId(), byCustomer, msgType, msgJson, time, readBy: new Set([caller.id]), answered: false, key })
  if (byCustomer) bindContact(doctorId, caller.id, 'CONSULT', new Date(time))
  const readers = everybody().filter(person => person.id === board.customerId || actsFor(person, doctorId))
  for (const reader of readers) {
    sendCommand(reader.id, 'CMD_IHOSP_LEAVE_MSG', { fromUserId, toUserId, doctorId })
    if (byCustomer && reader !== caller) callToWork(reader, `${caller.userName}给您留言，请切换角色后回复`)
  }
}

/** Nobody has to answer who has left; and whoever still waits for their answer hears that none will come. */
export function leaveBoards({ id, userName }: Person) {
  for (const { ownerId, customerId, notes } of boards.filter(board => [board.ownerId, board.customerId].includes(id))) {
    const open = notes.filter(({ byCustomer, answered }) => byCustomer && !answered)
    for (const note of open) note.answered = true
    if (!open.length) continue
    if (ownerId === id) notify(customerId, { msgType: '1', msgTitle: '留言', msgContent: `${userName}已停止服务，无法再回复您的留言` })
    else sendCommand(ownerId, 'CMD_IHOSP_LEAVE_MSG')
  }
}

/** Puts a note on the screen's terms: `from` is who wrote it. */
function rowOf(board: Board, note: Note, fromUserId: string, unReadCnt: number): LeaveMessage {
  const { ownerId, customerId } = board
  return {
    id: String(note.id),
    fromUserId,
    toUserId: fromUserId === ownerId ? customerId : ownerId,
    doctorUserId: ownerId,
    doctorName: personOf(ownerId)!.userName,
    ihospDoctorId: personOf(ownerId)!.ihospDoctorId,
    serviceType: serviceOf(board),
    msgType: note.msgType,
    msgJson: note.msgJson,
    fromUserName: personOf(fromUserId)!.userName,
    fromUserHeadUrl: consultDoctorOf(fromUserId)?.headImgUrl ?? personOf(fromUserId)!.headImgUrl,
    unReadCnt,
    sendTime: timeStamp(note.time),
    key: note.key,
  }
}

const isUnread = ({ readBy, answered }: Note, readerId: string) => !answered && !readBy.has(readerId)

/** A board's messages, the newest first. The reader has read them from now on. Two pharmacists may be each other's customers: `wantedId` tells whose board is meant. */
export function notesOf(caller: Person, oneId: string, otherId: string, wantedId = '') {
  const known = boards.find(({ ownerId, customerId }) => [oneId, otherId].includes(ownerId) && [oneId, otherId].includes(customerId))
  const ownerId = wantedId || (known?.ownerId ?? (ownsBoard(oneId) ? oneId : otherId))
  const board = boardFor(caller, ownerId, ownerId === oneId ? otherId : oneId)
  const unread = board.notes.filter(({ readBy }) => !readBy.has(caller.id))
  for (const { readBy } of unread) readBy.add(caller.id)
  if (unread.length) tellOfReading(caller.id)
  return board.notes.map(note => rowOf(board, note, note.byCustomer ? board.customerId : board.ownerId, 0)).reverse()
}

/** One row a board, as the reader sees it: the other side, its last message, and how many wait to be read. */
function boardRows({ id: readerId }: Person, found: Board[], reader: (board: Board) => 'customer' | 'owner') {
  return found
    .filter(({ notes }) => notes.length)
    .map(board => {
      const own = reader(board) === 'customer'
      const unread = board.notes.filter(note => note.byCustomer !== own && isUnread(note, readerId)).length
      const row = rowOf(board, board.notes.at(-1)!, own ? board.ownerId : board.customerId, unread)
      return own ? row : { ...row, doctorRemark: bondOf(board.ownerId, board.customerId)?.doctorRemark }
    })
    .sort((one, other) => Number(other.id) - Number(one.id))
}

/** The boards that a user has as customer or owner, or those of a doctor for whom the user acts. Who acts as a customer finds the own ones alone. */
export function boardsOf(caller: Person, { cloudUserId, serviceType }: { cloudUserId: string; serviceType: string }, role?: ServerRole) {
  if (!actsFor(caller, cloudUserId)) forbid('您无权查看该留言板')
  const sides = ({ ownerId, customerId }: Board) => (role === 'NORMAL' ? [customerId] : [ownerId, customerId])
  const found = boards.filter(board => sides(board).includes(cloudUserId) && (!serviceType || serviceOf(board) === serviceType))
  return boardRows(caller, found, ({ customerId }) => (customerId === cloudUserId ? 'customer' : 'owner'))
}

/** The boards of all doctors whom an assistant serves, or of one. */
export const boardsOfAssistant = (assistant: Person, doctor?: string) =>
  boardRows(
    assistant,
    boards.filter(({ ownerId }) => assistant.assistantOf?.includes(ownerId) && (!doctor || [ownerId, personOf(ownerId)!.ihospDoctorId].includes(doctor))),
    () => 'owner',
  )
