import type { Component } from 'vue'
import type { CardType } from '@/platform/chat/records'
import AdviceCard from './cards/AdviceCard.vue'
import CheckCard from './cards/CheckCard.vue'
import TaskPrescCard from './cards/TaskPrescCard.vue'
import DrugCard from './cards/DrugCard.vue'
import LinkCard from './cards/LinkCard.vue'
import RecordCard from './cards/RecordCard.vue'
import RecordRequestCard from './cards/RecordRequestCard.vue'
import PartnerRequestCard from './cards/PartnerRequestCard.vue'
import PartnerPrescCard from './cards/PartnerPrescCard.vue'
import ReservationCard from './cards/ReservationCard.vue'
import ServiceCard from './cards/ServiceCard.vue'
import ShopCard from './cards/ShopCard.vue'
import WelcomeCard from './cards/WelcomeCard.vue'
import WishCard from './cards/WishCard.vue'

/** What draws each kind of message that is neither text nor picture. Each gets the message's body as `card`. */
export const cards: Record<Exclude<CardType, 'IHOSP_ORDER_STATUS_CHANGE'>, Component> = {
  IHOSP_ORDER_SVC_DETAIL: ServiceCard,
  IHOSP_ORDER_SVC_DIAG_DRUG: AdviceCard,
  IHOSP_ORDER_SVC_BUY_DRUG: AdviceCard,
  IHOSP_ORDER_SVC_DIAG_CHECK: CheckCard,
  IHOSP_ORDER_SVC_DIAG_EXAM: CheckCard,
  IHOSP_ORDER_SVC_DIAGNOSIS: CheckCard,
  IHOSP_UPLOAD_HEALTH_RECORD: RecordRequestCard,
  IHOSP_HEALTH_RECORD_SEND: RecordCard,
  ONLINE_MEDICINE_DRAGINFO: DrugCard,
  RECOMMEND_SHOP: ShopCard,
  DRUG_SEARCH_ONLINE_REQUEST: WishCard,
  DRUG_SEARCH_ONLINE_REQUIRE: WishCard,
  DRUG_SEARCH_ONLINE_RESERVE: ReservationCard,
  LEAVE_MSG_TYPE_URL: LinkCard,
  LEAVE_MSG_TYPE_IMGTXT: WelcomeCard,
  MVRX_PRESC: TaskPrescCard,
  DIVUDU_PATIENT_INFO: PartnerRequestCard,
  DIVUDU_FINISH: PartnerPrescCard,
}
