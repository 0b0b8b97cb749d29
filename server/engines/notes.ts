import type { LeaveMsgType, NewLeaveMessage } from '@/store/boardApi'
import { amount, filled, json, keyOf, listOf, oneOf, optional, record, text, textUpTo, type Fields, type Read, type Reader } from '../wiring/fields'
import { filePath, picture } from '../wiring/files'
import { refuse } from '../wiring/refusal'

// What phones may leave on a board. Welcomes, health advice and news of orders come from the server alone.

interface Kind {
  /** Who may send it, where it isn't both. */
  by?: 'customer' | 'owner'
  content: Reader<string>
}

const card = (templateType: LeaveMsgType, fields: Fields): Reader<string> => {
  const read = json(record(fields))
  return value => JSON.stringify({ templateType, ...read(value) })
}

const kinds = {
  LEAVE_MSG_TYPE_TXT: { content: filled },
  LEAVE_MSG_TYPE_IMG: { content: filePath },
  ONLINE_MEDICINE_DRAGINFO: {
    content: card('ONLINE_MEDICINE_DRAGINFO', {
      id: filled,
      otcType: text,
      drugName: filled,
      price: optional(amount),
      spec: text,
      packageUnit: text,
      factoryName: text,
      productImgUrl: picture,
    }),
  },
  RECOMMEND_SHOP: {
    by: 'owner',
    content: card('RECOMMEND_SHOP', { id: filled, shopName: filled, address: text, workTime: text, telephone: text }),
  },
  DRUG_SEARCH_ONLINE_REQUEST: {
    by: 'customer',
    content: card('DRUG_SEARCH_ONLINE_REQUEST', {
      drug: record({ drugFactory: text, drugId: text, drugName: text, drugSpec: text, productImgUrl: picture }),
      imgs: listOf(record({ realAccessUrl: picture, attachId: text })),
      spec: text,
      type: oneOf('order'),
      dataId: filled,
    }),
  },
} satisfies Partial<Record<LeaveMsgType, Kind>>

export const noteFields = { fromUserId: filled, toUserId: filled, doctorId: filled, msgType: keyOf(kinds), msgJson: textUpTo(20_000), key: optional(text) }

/** A phone's message, once its kind is its side's to send and holds what that kind holds. */
export function readNote({ msgType, msgJson, ...parties }: Read<typeof noteFields>): NewLeaveMessage {
  const { by, content }: Kind = kinds[msgType]
  if (by && by !== (parties.fromUserId === parties.doctorId ? 'owner' : 'customer')) refuse('您不能发送这种消息')
  return { ...parties, msgType, msgJson: content(msgJson) }
}
