import { timeStamp } from '@/common/dates'
import type { ChatMessage, MessageBody } from '@/platform/chat/records'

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
    const isCall = actionType === 1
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
