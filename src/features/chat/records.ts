import type { Named } from '@/common/agreed'
import { timeStamp } from '@/common/dates'
import type { ChatMessage, MessageBody } from '@/platform/chat/records'
import { readJson } from '@/platform/socket'

/** What the partner hospital's cards tell of their patient. */
interface PartnerCard<Content> {
  bussTitle: string
  bussContent: Content & { patientInfo: { name: string; /** "1": male. */ sex?: string; age?: number | string } }
}

declare module '@/platform/chat/records' {
  interface MessageContents {
    /** A page of the app, an address on the web, or the partner's follow-up site. */
    LEAVE_MSG_TYPE_URL: { title?: string; url: string; resourceAccessType?: string }
    LEAVE_MSG_TYPE_IMGTXT: { url?: string; text?: string }
    /** The prescription of a written consultation. */
    MVRX_PRESC: { taskId: string }
    /** What a shop asked the partner hospital for. */
    DIVUDU_PATIENT_INFO: PartnerCard<{ patientSaid?: string; patientAllergy?: string; dtList: { drugName: string; spec?: string; count: number | string }[] }>
    /** What the partner hospital prescribed. */
    DIVUDU_FINISH: PartnerCard<{
      diagnosisName: string
      orderDate: string
      dtList: { comName: string; count: number | string; spec?: string; usage?: string; frequency?: string; instructions?: string }[]
    }>
  }
}

export interface ChatMember {
  userId: string
  userName: string
  headImgUrl?: string
  role: 'PATIENT' | 'DOCTOR' | 'ASSISTANT'
  ihospDoctorId?: string
}

export interface ChatInfo {
  name: string
  /** Set for a group. */
  groupId?: string
  members: ChatMember[]
  /** The doctor whom a patient consults here, also when an assistant writes for that doctor. */
  doctorId?: string
}

/**
 * Whether it takes an order or a temporary session to write there, as with every patient. Two colleagues always may, also once one has
 * consulted the other; who joined them, and so knows their talk as a group, came for the consultation alone.
 */
export const needsOrder = ({ groupId, members }: ChatInfo) => members.some(({ role }) => role === 'PATIENT') && !(!groupId && members.every(({ ihospDoctorId }) => ihospDoctorId))

// The stored chat of an order, in the words of the chat service: JSON text within JSON text.

export interface ChatRecordRow {
  /** JSON text of a list whose first entry is the message. */
  msgJson: string
  fromUserId: string
  fromUserHeadUrl?: string
  nick: string
  sendTime: string
  orderId?: string
}

interface StoredMessage {
  MsgType: string
  MsgContent: {
    Text?: string
    /** The full picture, then the one that the chat shows. */
    ImageInfoArray?: { URL: string; Width?: number; Height?: number }[]
    /** JSON text of a card. */
    Data?: string
  }
}

interface StoredCard {
  templateType?: string
  /** The text, or the JSON text of a title, a content and the id of an order. */
  txt?: string
  dataId?: string
  imageList?: unknown[]
  /** 1 when a group call began. */
  actionType?: number
}

/** Cards that show a record; with a mere text they have nothing to show. */
const recordCards = ['IHOSP_ORDER_SVC_DETAIL', 'IHOSP_ORDER_SVC_DIAG_DRUG', 'IHOSP_ORDER_SVC_BUY_DRUG', 'IHOSP_HEALTH_RECORD_SEND']

/** What a row shows; nothing for voices, videos and cards without content. */
export function storedBody({ msgJson, nick, orderId }: ChatRecordRow): MessageBody | undefined {
  try {
    const [{ MsgType, MsgContent }] = JSON.parse(msgJson) as StoredMessage[]
    if (MsgType === 'TIMTextElem') return { type: 'TEXT', content: MsgContent.Text ?? '' }
    if (MsgType === 'TIMImageElem') {
      const [full, shown = full] = MsgContent.ImageInfoArray ?? []
      return { type: 'IMAGE', content: { url: shown.URL, width: shown.Width, height: shown.Height, original: full.URL } }
    }
    if (MsgType !== 'TIMCustomElem' || !MsgContent.Data) return undefined
    const { templateType, txt, actionType, ...card } = JSON.parse(MsgContent.Data) as StoredCard
    if (!txt) return undefined
    const isCall = Number(actionType) === 1
    if (!templateType) return { type: 'IHOSP_ORDER_STATUS_CHANGE', content: { txt: `"${nick}" ${isCall ? '发起了群通话' : '取消了群通话'}`, isCall } }
    const content = txt.startsWith('{') ? { orderId, ...card, ...JSON.parse(txt) } : { txt, ...card }
    if (recordCards.includes(templateType) && !content.bussContent) return undefined
    return { type: templateType, content } as MessageBody
  } catch {
    return undefined
  }
}

function storedMessage({ type, content }: MessageBody): StoredMessage {
  if (type === 'TEXT') return { MsgType: 'TIMTextElem', MsgContent: { Text: content } }
  if (type === 'IMAGE') {
    const version = { URL: content.url, Width: content.width, Height: content.height }
    return { MsgType: 'TIMImageElem', MsgContent: { ImageInfoArray: [version, version] } }
  }
  const { txt, dataId, imageList, ...buss } = content as { txt?: string; dataId?: string; imageList?: unknown[] }
  const card: StoredCard = { templateType: type, txt: txt ?? JSON.stringify({ ...buss, dataId }), dataId, imageList }
  return { MsgType: 'TIMCustomElem', MsgContent: { Data: JSON.stringify(card) } }
}

/** How the server keeps a message. */
export const storedRow = ({ body, fromUserId, fromUserHeadUrl, fromUserName, time, orderId }: ChatMessage): ChatRecordRow => ({
  msgJson: JSON.stringify([storedMessage(body)]),
  fromUserId,
  fromUserHeadUrl,
  nick: fromUserName,
  sendTime: timeStamp(time),
  orderId,
})

// The lines of written consultations.

export interface TaskLine extends Named {
  id: string
  /** "5001" for one that a participant wrote; the server writes the others. */
  msgType: string
  /** JSON text of a push message. */
  body: string
  sendUserId: string
  fromUserHeadUrl?: string
}

/** What the body of a line holds. */
interface TaskSaid {
  content?: { msgType?: string; msgContent?: string; cid?: string }
  /** Milliseconds. */
  time?: number
}

/** What a line shows, and when it was written; nothing where it can't be read. */
export function taskBody({ msgType, body }: TaskLine, taskId: string): { body: MessageBody; time?: number } | undefined {
  const { content: { msgType: kind, msgContent = '' } = {}, time } = readJson<TaskSaid>(body) ?? {}
  if (msgType === '5001') {
    if (kind === 'txt') return { time, body: { type: 'TEXT', content: msgContent } }
    return kind === 'image' ? { time, body: { type: 'IMAGE', content: { url: msgContent } } } : undefined
  }
  if (kind === 'presc') return { time, body: { type: 'MVRX_PRESC', content: { taskId } } }
  return kind === 'txt' || kind === 'evaluation' ? { time, body: { type: 'IHOSP_ORDER_STATUS_CHANGE', content: { txt: msgContent } } } : undefined
}

/** A line of a written consultation with the partner hospital. */
export interface PartnerLine extends Named {
  id: string
  templateType: 'DIVUDU_HOSPITAL_CHAT' | 'DIVUDU_HOSPITAL_NOTICE'
  /** On notices: "1" when a doctor has taken it, "3" when one has prescribed. */
  noticeStatus?: string
  fromUserId?: string
  senderName?: string
  senderHeadUrl?: string
  msgType?: 'LEAVE_MSG_TYPE_TXT' | 'LEAVE_MSG_TYPE_IMG' | 'LEAVE_MSG_TYPE_IMGTXT'
  /** The text, a picture's address, or the JSON text of a card. */
  msgContent: string
}

interface StoredPartnerCard {
  templateType?: string
  bussContent?: { patientInfo?: object; dtList?: unknown }
}

export function partnerBody({ templateType, msgType, msgContent }: PartnerLine): MessageBody | undefined {
  if (templateType === 'DIVUDU_HOSPITAL_NOTICE') return { type: 'IHOSP_ORDER_STATUS_CHANGE', content: { txt: msgContent } }
  if (templateType !== 'DIVUDU_HOSPITAL_CHAT') return undefined
  if (msgType === 'LEAVE_MSG_TYPE_TXT') return { type: 'TEXT', content: msgContent }
  if (msgType === 'LEAVE_MSG_TYPE_IMG') return { type: 'IMAGE', content: { url: msgContent } }
  const { templateType: type, ...card } = readJson<StoredPartnerCard>(msgContent) ?? ({} as StoredPartnerCard)
  if ((type !== 'DIVUDU_FINISH' && type !== 'DIVUDU_PATIENT_INFO') || !card.bussContent) return undefined
  // A prescription's drugs are JSON text within the card's.
  const { patientInfo = {}, dtList } = card.bussContent
  const drugs = typeof dtList === 'string' ? readJson(dtList) : dtList
  return { type, content: { ...card, bussContent: { ...card.bussContent, patientInfo, dtList: Array.isArray(drugs) ? drugs : [] } } } as MessageBody
}

/** How far it is there: asked; taken by a doctor, who can't write before; prescribed. */
export function partnerState(lines: PartnerLine[], userId: string): 0 | 1 | 2 {
  const isNoted = (status: string) => lines.some(({ templateType, noticeStatus }) => templateType === 'DIVUDU_HOSPITAL_NOTICE' && noticeStatus === status)
  if (isNoted('3')) return 2
  return isNoted('1') || lines.some(({ templateType, fromUserId }) => templateType === 'DIVUDU_HOSPITAL_CHAT' && fromUserId !== userId) ? 1 : 0
}
