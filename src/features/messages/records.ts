import type { Flag } from '@/common/records'
import type { ConsultOrderStatus } from '@/features/consultations/records'
import type { DoctorDynamic, DoctorSend } from '@/features/outreach/records'

/** The event that produced a message. Those of the internet hospital name the record in `dataId`. */
type MessageScene =
  | 'IHOSP_ORDER_SVC_CHECK'
  | 'IHOSP_ORDER_SVC_DRUG'
  | 'IHOSP_ORDER_SVC_DETAIL'
  | 'IHOSP_ORDER_STATUS_CHANGE'
  | 'IHOSP_USER_SCAN_BIND_HAS_USERNAME'
  | 'IHOSP_USER_SCAN_BIND_NO_USERNAME'
  | 'IHOSP_DOCTOR_DYNAMIC_REMIND'
  | 'IHOSP_DIAG_DRUG_ORDER_CREATE'
  | 'IHOSP_DIAG_DRUG_ORDER_CANCEL'
  | 'IHOSP_DIAG_DRUG_ORDER_PAID'
  | 'IHOSP_DIAG_DRUG_ORDER_DELIVERY'
  | 'IHOSP_DIAG_DRUG_ORDER_FINISH'

/** System notices, drug reminders, stocking reminders, doctors' posts, doctors' reminders. */
export type MessageGroupId = '1' | '41' | '101' | 'DOCTOR_DYNAMIC' | 'DOCTOR_REMIND'

/** A message of the message centre. */
export interface UserMessage {
  id: string
  userId: string
  /** "1" once it was read. */
  readFlag: Flag
  msgTitle: string
  msgContent: string
  sendDate: string
  /** When a doctor wanted a reminder to be sent. */
  wantSendTime?: string
  picPath?: string
  msgType: MessageGroupId
  sceneId?: MessageScene
  /** The record that the message is about. */
  dataId?: string
  /** The page that a message without a scene opens. */
  msgUrl?: string
  /** JSON text; `checkType` "检验" tells a test order from a check order. */
  paramData?: string
}

export interface MessageGroup {
  typeId: MessageGroupId
  typeName: string
  /** How many are unread. */
  count: number
  countAll: number
  picPath?: string
}

/** A reminder from one of the user's doctors: a post of the doctor, or a message to many patients. */
export interface DoctorRemindItem {
  msgResp: UserMessage
  docDynamicResp?: DoctorDynamic
  docSendResp?: DoctorSend
}

/** A row of the conversation list. */
export interface ImConversation {
  conversationID: string
  userID: string
  showName: string
  faceUrl: string
  /** What others wrote counts until it is read, also after its consultation has ended. */
  unreadCount: number
  timestamp: string
  /** Markup: texts of users are escaped in it. */
  lastMessage: string
  lastMessageId?: string
  orderId?: string
  orderStatus?: ConsultOrderStatus
}
