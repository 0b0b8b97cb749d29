import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import * as mvrx from '@/common/endpoints/mvrx'
import * as shop from '@/common/endpoints/shop'
import type { DictItem } from '@/common/records'
import type { AssistantInfo } from '@/features/doctors/records'
import type { MessageFilter, Reader } from '@/features/messages/api'
import type { ChatSignature } from '@/platform/chat/records'
import type { Role, UserInfo } from './records'

type OwnId = { id: string; userId: string }

const getUserInfoById = post<OwnId, UserInfo>(base.getUserInfoById)

/** The record of the signed-in person lies with the role's own server. */
export const userRecordLoaders = {
  NORMAL: getUserInfoById,
  DOCTOR: post<OwnId, UserInfo>(base.getDoctorInfoByUserId),
  SENDER: post<OwnId, UserInfo>(shop.getSenderInfo),
  SELLER: post<OwnId, UserInfo>(base.getSellerInfo),
} satisfies Record<Role, unknown>

/** Signs the user in to the chat. */
export const getTencentImSig = post<{ id: string }, ChatSignature>(base.getTencentImSig, 'fullUrlRequest')

export const getDoctorAssistantByUserId = post<{ id: string }, { assistantRoleFlag: string }>(base.getDoctorAssistantByUserId, 'fullUrlRequest')
export const getIhospAssistantByUserId = post<{ id: string }, AssistantInfo>(base.getIhospAssistantByUserId, 'fullUrlRequest')

export const getTerminalId = post<object, string>(mvrx.getTerminalId)

export interface ArgConfig {
  argVal?: string
}
export const getByKey = post<{ key: string }, ArgConfig>('/onlinedrug/api/sys/argCfg/getByKey', 'fullUrlRequest')

/** A setting of the remote consultation, as text. The certificates' PIN is told to doctors and pharmacists alone. */
export const getArgConfig = post<{ id: 'VIDEOTYPE' | 'CERTIFICATE_PIN' }, string>(mvrx.getArgConfig)

type DictQuery = { type: string; keyword?: string }

/** Each platform keeps dictionaries of its own. With a keyword it answers only the entries that match. */
export const queryDictList = {
  base: post<DictQuery, DictItem[]>(base.queryDictList, 'fullUrlRequest'),
  mkbs: post<DictQuery, DictItem[]>('/vzk-mkbs/openapi/common/dict/queryDictList', 'fullUrlRequest'),
  mvrx: post<DictQuery, DictItem[]>(mvrx.queryDictList, 'fullUrlRequest'),
  shop: post<DictQuery, DictItem[]>(shop.queryDictList, 'fullUrlRequest'),
}

export const readAllMes = post<Reader & Pick<MessageFilter, 'msgType'>, null>(base.readAllMes, 'userId')
