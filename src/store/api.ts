import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import * as mvrx from '@/common/endpoints/mvrx'
import * as shop from '@/common/endpoints/shop'
import type { DictItem } from '@/common/records'
import type { Role, UserInfo } from './user'

type OwnId = { id: string; userId: string }

const getUserInfoById = post<OwnId, UserInfo>(base.getUserInfoById)

/** The record of the signed-in person lies with the role's own server. */
export const userRecordLoaders = {
  NORMAL: getUserInfoById,
  DOCTOR: post<OwnId, UserInfo>(base.getDoctorInfoByUserId),
  SENDER: post<OwnId, UserInfo>(shop.getSenderInfo),
  SELLER: post<OwnId, UserInfo>(base.getSellerInfo),
} satisfies Record<Role, unknown>

export const getTerminalId = post<object, string>(mvrx.getTerminalId)

export interface ArgConfig {
  argVal?: string
}
export const getByKey = post<{ key: string }, ArgConfig>('/onlinedrug/api/sys/argCfg/getByKey', 'fullUrlRequest')

/** Each platform keeps dictionaries of its own. */
export const queryDictList = {
  base: post<{ type: string }, DictItem[]>(base.queryDictList, 'fullUrlRequest'),
  mkbs: post<{ type: string }, DictItem[]>('/vzk-mkbs/openapi/common/dict/queryDictList', 'fullUrlRequest'),
  mvrx: post<{ type: string }, DictItem[]>(mvrx.queryDictList, 'fullUrlRequest'),
}
