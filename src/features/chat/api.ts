import * as agreed from '@/common/agreed'
import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import * as mvrx from '@/common/endpoints/mvrx'
import type { HealthRead } from '@/common/health'
import type { PageQuery, PageResult } from '@/common/records'
import type { ChatInfo, ChatRecordRow, PartnerLine, TaskLine } from './records'

const { postOnce } = actsOn('chat')

/** Who takes part in a chat. */
export const getChatInfo = post<{ chatId: string }, ChatInfo>(agreed.getChatInfo, 'fullUrlRequest')
export const createChatGroup = postOnce<{ name: string; members: string[] }, { groupId: string }>(agreed.createChatGroup, 'fullUrlRequest')

/** Confirms that a patient may buy the drugs of an advice again. */
export const confirmBuyDrugService = postOnce<{ id: string } & HealthRead, null>(base.confirmBuyDrugService, 'fullUrlRequest')
/** "new" when the newer page shows the advice. */
export const judgeImDiagDrugDtlPage = post<{ id: string }, string>(base.judgeImDiagDrugDtlPage, 'fullUrlRequest')
/** Asks the patient of an order for a health record. */
export const remindHealthRecordUpload = postOnce<{ id: string }, null>(base.remindHealthRecordUpload, 'fullUrlRequest', 'userId')

/** The stored chat of an order, the newest message first. */
export const queryImMsgByOrderIdPageList = post<PageQuery & { id: string }, PageResult<ChatRecordRow>>(base.queryImMsgByOrderIdPageList)

// Written consultations: between a shop and one of the chain's doctors, or the partner hospital. `key` names a message for its
// sender, so that one sent twice is kept once.

/** Their lines, the newest first. */
export const queryMsgList = post<PageQuery & { requestId: string; userId: string }, PageResult<TaskLine>>(mvrx.queryMsgList)
/** The same for the doctor. */
export const queryDoctorMsgList = post<PageQuery & { requestId: string; userId: string }, PageResult<TaskLine>>(mvrx.queryDoctorMsgList)

export interface NewTaskLine {
  /** JSON text of a push message. */
  body: string
  requestId: string
  sendUserId: string
  reciveUserId?: string
  msgType?: 'txt'
  key?: string
}
export const sendMsg = post<NewTaskLine, null>(mvrx.sendMsg)
export const sendDoctorMsg = post<NewTaskLine, null>(mvrx.sendDoctorMsg)

/** Whom a written consultation is about, and what was prescribed. */
export interface TaskSummary {
  patientName: string
  patientSex?: string
  patientAge?: number | string
  prescList?: { id?: string; prescCode?: string; diagnosisName: string; formatTime: string }[] | null
}
export const getCommunicationInfo = post<{ id: string }, TaskSummary>(mvrx.getCommunicationInfo)

interface AtPartner {
  outOrderId: string
  prescReqSystem: 'MVRX'
}
export const getDivuduImChatLog = post<AtPartner & PageQuery & { loginUserId: string }, PartnerLine[] | null>(mvrx.getDivuduImChatLog)
export const sendMsgToDoctor = post<AtPartner & { fromUserId: string; msgContent: string; msgType: 'LEAVE_MSG_TYPE_TXT' | 'LEAVE_MSG_TYPE_IMG'; key?: string }, null>(
  mvrx.sendMsgToDoctor,
)
