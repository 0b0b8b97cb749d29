import type { BoardOwned, Named } from '@/common/agreed'
import { type AddressOf, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { PageQuery, PageResult } from '@/common/records'
import type { BoardService } from '@/platform/chat/records'

// The leave-message boards between customers and their pharmacists and doctors.

const call = <Param, Result>(address: AddressOf<Result>, ...own: 'enterpriseId'[]) => post<Param, Result>(address, 'fullUrlRequest', ...own)

export type LeaveMsgType =
  | 'LEAVE_MSG_TYPE_TXT'
  | 'LEAVE_MSG_TYPE_IMG'
  | 'LEAVE_MSG_TYPE_IMGTXT'
  | 'LEAVE_MSG_TYPE_URL'
  | 'DRUG_SEARCH_ONLINE_REQUEST'
  | 'DRUG_SEARCH_ONLINE_REQUIRE'
  | 'DRUG_SEARCH_ONLINE_RESERVE'
  | 'ONLINE_MEDICINE_DRAGINFO'
  | 'RECOMMEND_SHOP'

/** A message of a leave-message board. */
export interface LeaveMessage extends Named {
  id: string
  fromUserId: string
  toUserId: string
  /** The board's owner. */
  doctorUserId: string
  doctorName: string
  ihospDoctorId?: string
  serviceType?: BoardService
  msgType: LeaveMsgType
  /** The text, a picture's path, or the JSON text of a card. */
  msgJson: string
  fromUserName: string
  fromUserHeadUrl?: string
  /** What the owner calls the sender. */
  doctorRemark?: string
  unReadCnt: number
  sendTime: string
}

export interface NewLeaveMessage extends Named {
  fromUserId: string
  toUserId: string
  doctorId: string
  ihospDoctorId?: string
  serviceType?: BoardService
  msgType: LeaveMsgType
  msgJson: string
}
export const addLeaveMsg = call<NewLeaveMessage, null>(base.addLeaveMsg, 'enterpriseId')

interface BoardQuery extends PageQuery, BoardOwned {
  /** Left out for a pharmacist's board. */
  enterpriseId?: string
  fromUserId: string
  toUserId: string
  serviceType?: BoardService
}
/** A board's messages, the newest first. Whoever reads them has seen them. */
export const queryLeaveMsgDtPageList = call<BoardQuery, PageResult<LeaveMessage>>(base.queryLeaveMsgDtPageList)

export interface BoardListQuery extends PageQuery {
  cloudUserId: string
  serviceType?: BoardService
  ihospDoctorId?: string
}
/** The last message of each board of a customer, or of a board's owner. */
export const queryLeaveMsgPageList = call<BoardListQuery, PageResult<LeaveMessage>>(base.queryLeaveMsgPageList)
/** The same over all doctors whom an assistant serves. */
export const queryAssistantLeaveMsgPageList = call<BoardListQuery, PageResult<LeaveMessage>>(base.queryAssistantLeaveMsgPageList, 'enterpriseId')
