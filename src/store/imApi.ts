import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { CountedPage, PageQuery, PageResult } from '@/common/records'
import type { ConsultOrder } from '@/features/consultations/records'
import type { DoctorService } from '@/features/doctors/records'
import type { BoardService } from '@/platform/chat/records'
import type { UserInfo } from './user'

// What the chat asks of the base server. A list without entries may come as null.

/** The sign-in record of the chat, also used for video rooms. */
export interface TxSign {
  sdkappid: number
  userId: string
  sig: string
}

export interface AssistantInfo {
  id: string
  userId: string
  doctorId: string
  doctorName: string
  headImgUrl?: string
  mobilePhone?: string
  hospitalName?: string
  hospitalDeptName?: string
}

const call = <Param, Result>(address: string, ...own: 'enterpriseId'[]) => post<Param, Result>(address, 'fullUrlRequest', ...own)

export const getTencentImSig = call<{ id: string }, TxSign>(base.getTencentImSig)
/** A doctor or pharmacist, with the ways to reach a pharmacist in WeChat. */
export interface DoctorInfo extends UserInfo {
  doctorName?: string
  weChat?: string
  weChatQrcodeUrl?: string
}
export const getDoctorInfo = call<{ id: string }, DoctorInfo>(base.getDoctorInfo)
export const getDoctorAssistantByUserId = call<{ id: string }, { assistantRoleFlag: string }>(base.getDoctorAssistantByUserId)
export const getIhospAssistantByUserId = call<{ id: string }, AssistantInfo>(base.getIhospAssistantByUserId)

// --- consultation orders ----------------------------------------------------------------------------

interface OpenOrderQuery extends PageQuery {
  doctorId: string
  buyerUserId: string
  groupId?: string
}
export const queryPatientIhospOrderNotFinish = call<OpenOrderQuery, ConsultOrder[] | null>(base.queryPatientIhospOrderNotFinish, 'enterpriseId')
export const beginOrderSvc = call<{ orderId: string }, null>(base.beginOrderSvc, 'enterpriseId')
export const finishOrder = call<{ orderMstId: string }, null>(base.finishOrder)
export const getDoctorOrderNum = call<{ doctorId: string }, { orderNumResp: { orderStatus: string; orderNum: number | string }[] | null }>(base.getDoctorOrderNum, 'enterpriseId')

export interface OrderListQuery extends PageQuery {
  orderStatus?: string
  keyword?: string
}
export const queryAssistantIhospOrderList = call<OrderListQuery, CountedPage<ConsultOrder>>(base.queryAssistantIhospOrderList, 'enterpriseId')

/** A kind of service that a doctor offers, by its name. */
export type ServiceKind = Pick<DoctorService, 'serviceType' | 'serviceTypeName'>
export const getDoctorServiceTypeList = call<{ doctorId: string }, ServiceKind[] | null>(base.getDoctorServiceTypeList, 'enterpriseId')

export interface TeamDoctor {
  doctorId: string
  doctorName: string
  headImgUrl?: string
  deptName?: string
  /** The expert team that the doctor belongs to. */
  teamName?: string
  hospitalName?: string
  isAss?: 1
}
/** A doctor's expert team, by the first letter of the names. */
export const queryExpertTeamDoctorByDoctorList = call<{ userId: string }, Record<string, TeamDoctor[]> | null>(base.queryExpertTeamDoctorByDoctorList, 'enterpriseId')
export const queryIhospAssistantByDoctor = call<{ doctorUserId: string }, AssistantInfo[] | null>(base.queryIhospAssistantByDoctor)

// --- leave messages ---------------------------------------------------------------------------------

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
export interface LeaveMessage {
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
  /** What the phone of the sender called it. */
  key?: string
}

export interface NewLeaveMessage {
  fromUserId: string
  toUserId: string
  doctorId: string
  ihospDoctorId?: string
  serviceType?: BoardService
  msgType: LeaveMsgType
  msgJson: string
  /** Names the message for the sender, so that one sent twice is kept once. */
  key?: string
}
export const addLeaveMsg = call<NewLeaveMessage, null>(base.addLeaveMsg, 'enterpriseId')

interface BoardQuery extends PageQuery {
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
