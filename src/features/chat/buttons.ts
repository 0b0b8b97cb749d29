/*
 * Routes a chat event by its `type`: `press` takes the type off and calls the entry of `handlers`
 * under that name with the remaining fields. `ButtonFields` is the single list of events; the
 * union `ChatButtonEvent` and the check on `handlers` both derive from it, so an event added there
 * doesn't compile until it has a handler. Handlers open a page, act through the chat stores or
 * call the api, and what they return goes back to whoever pressed. Where the target depends on the
 * user's role, it is read from the stores at the moment of the press.
 */
import { messageOf } from '@/common/request'
import { $navigateTo, $switchTab, openAddress } from '@/common/ui'
import { IMUrl } from '@/features/links/addresses'
import { closeGuestbook, showCommonAlert } from '@/platform/chat'
import type { BoardService } from '@/platform/chat/records'
import { loading } from '@/platform/notices'
import type { NewLeaveMessage, ServiceKind } from '@/store/imApi'
import { useTxIm } from '@/store/txIm'
import { useTxImTempSession } from '@/store/txImTempSession'
import { useUser } from '@/store/user'
import { confirmBuyDrugService, judgeImDiagDrugDtlPage, remindHealthRecordUpload } from './api'

// What the buttons, cards and avatars of the chat lead to. The chat's screens raise events and know no pages.

type OpenFrom = 'chat' | 'guestbook'

/** What each event carries. */
interface ButtonFields {
  /** A doctor decides on a renewal. */
  EventType_OrderAudit: { btnType: 'confirm' | 'modify'; dataId: string; doctorId: string }
  /** The doctor's tools: drug advice, case record, check, test, end of the consultation, request for a health record. Each works on the order that it names. */
  EventType_JianYi: { orderId: string; doctorId: string }
  EventType_BingLi: OfOrder
  EventType_JianCha: OfOrder
  EventType_JianYan: OfOrder
  EventType_JieShu: OfOrder
  EventType_DangAnTiXing: OfOrder
  /** What the doctor offers. */
  EventType_YiShengFuWu: { doctorId: string }
  /** The open orders of the chat, taking one on, and how many wait. */
  EventType_DingDan: { doctorId: string; buyerUserId: string; groupId?: string }
  EventType_DingDanZhuangTai: OfOrder
  EventType_JieZhen: object
  EventType_ExpertTeamDoctor: { doctorId: string }
  /** A link of a card or button. */
  EventType_DaKaiYeMian: { url: string; openFrom: OpenFrom; resourceAccessType?: string }
  /** A patient's health records. */
  EventType_ShangChuanDangAn: { patientId: string; orderId: string }
  EventType_DangAnXinXi: { id: string; orderId: string }
  /** The person behind an avatar, and the doctor whose chat or board it is. */
  EventType_ZiLiao: { userId: string; userRole: string; ihospDoctorId?: string; doctorId: string; openFrom: OpenFrom }
  /** A board's messages. */
  EventType_addLeaveMsg: NewLeaveMessage
  EventType_QueryLeaveMsg: { fromUserId: string; toUserId: string; pageNo: number; serviceType?: BoardService }
  /** A board's services, the conversations, drugs, shops, wish orders and reservations. `userId` is the other side. */
  EventType_ZiXunFuWu: { buttonType: string; doctorId: string }
  EventType_ChaKanHuiHua: object
  EventType_YaoPin: { userId: string }
  EventType_YaoPinXiangQing: { userId: string; dragId: string }
  EventType_MenDian: { userId: string }
  EventType_MenDianXiangQing: { userId: string; shopId: string }
  EventType_YuanWangDan: { userId: string }
  EventType_YuanWangDanXiangQing: { dataId: string }
  EventType_YaoPinYuYue: { userId: string; reserveId?: string; requireId?: string }
  /** A temporary session's end, and its new beginning. */
  EventType_GetChatSessionExpireTime: SessionFields
  EventType_StartChatSession: SessionFields
}

interface OfOrder {
  orderId: string
}

interface SessionFields {
  userId: string
  doctorId: string
  isGroup?: boolean
  assistId?: string
  groupId?: string
}

type ButtonType = keyof ButtonFields
/**
 * Pairs each type with its own fields, so that a check of `type` narrows the rest: for
 * `EventType_BingLi` the member is `{ type: 'EventType_BingLi' } & OfOrder`.
 */
export type ChatButtonEvent = { [Type in ButtonType]: { type: Type } & ButtonFields[Type] }[ButtonType]

/**
 * Tells a page that it was opened from a board. The flag is the text 'true', not a boolean.
 */
const fromBoard = { isOpenChat: 'true' }
/**
 * Renames the two ids for the session store and leaves the rest as it is: `{ userId: 'a',
 * doctorId: 'b', groupId: 'c' }` becomes `{ cloudUserId: 'a', doctorUserId: 'b', groupId: 'c' }`.
 */
const sessionOf = ({ userId, doctorId, ...chat }: SessionFields) => ({ cloudUserId: userId, doctorUserId: doctorId, ...chat })

/**
 * Checked with `satisfies` instead of a type annotation, so that each handler keeps its own return
 * type. `press` reads that type to say what a given event answers; an annotation would turn every
 * answer into `unknown`.
 */
const handlers = {
  EventType_OrderAudit: ({ btnType, dataId, doctorId }) =>
    btnType === 'confirm' ? confirmRenewal(dataId) : $navigateTo('/pages/doctorIM/drugRedmind/prescribeDrugs', { doctorId, diagDrugId: dataId }),

  EventType_JianYi: advised => $navigateTo('/pages/doctorIM/jiezhen/drugRedmind', { ...advised }),
  EventType_BingLi: ofOrder => $navigateTo('/pages/doctorIM/jiezhen/writingRecords', { ...ofOrder }),
  EventType_JianCha: ofOrder => $navigateTo('/pages/doctorIM/jiezhen/check', { ...ofOrder }),
  EventType_JianYan: ofOrder => $navigateTo('/pages/doctorIM/jiezhen/test', { ...ofOrder }),
  EventType_JieShu: ({ orderId }) => useTxIm().finishOrder(orderId),
  EventType_DangAnTiXing: ({ orderId }) => remindHealthRecordUpload({ id: orderId }),

  EventType_YiShengFuWu: ({ doctorId }): Promise<ServiceKind[]> => useTxIm().getService(doctorId),

  EventType_DingDan: parties => useTxIm().getOrders(parties),
  EventType_DingDanZhuangTai: ({ orderId }) => useTxIm().changeOrderStatus(orderId),
  EventType_JieZhen: () => useTxIm().getNewJieZhenNum(),
  EventType_ExpertTeamDoctor: ({ doctorId }) => useTxIm().getExpertTeamDoctor(doctorId),

  EventType_DaKaiYeMian: openLink,

  EventType_ShangChuanDangAn: record => $navigateTo('/pages/patientIM/file/add', { isGetPatientByPatitent: 'true', isOpenChat: 'true', ...record }),
  EventType_DangAnXinXi: record => $navigateTo('/pages/patientIM/file/detail', { isOpenChat: 'true', ...record }),

  EventType_ZiLiao: openProfile,

  EventType_addLeaveMsg: message => useTxIm().addMessageBoard(message),
  EventType_QueryLeaveMsg: query => useTxIm().queryMessageBoardList(query),

  EventType_ZiXunFuWu: ({ buttonType, doctorId }) => $navigateTo('/pages/patientIM/IM/apply/list', { type: buttonType, doctorId }),
  EventType_ChaKanHuiHua: async () => {
    // The board is closed before the tab changes, so that the messages page doesn't come up while
    // it is still open.
    await closeGuestbook()
    await $switchTab('/pages/message/index')
  },
  EventType_YaoPin: ({ userId }) => $navigateTo('/pages/online-shop/doctor/drug/index', { ...fromBoard, cloudUserId: userId }),
  EventType_YaoPinXiangQing: ({ dragId }) => $navigateTo('/pages/online-shop/patient/product/detail', { ...fromBoard, id: dragId }),
  EventType_MenDian: ({ userId }) => $navigateTo('/pages/online-shop/shop/choiceShop', { ...fromBoard, cloudUserId: userId }),
  EventType_MenDianXiangQing: ({ shopId }) => $navigateTo('/pages/online-shop/shop/detail', { ...fromBoard, id: shopId }),
  EventType_YuanWangDan: ({ userId }) => $navigateTo('/pages/online-shop/doctor/demand/submit', { ...fromBoard, cloudUserId: userId }),
  // These pages get `isOpenGuest` instead of `isOpenChat`. `shopSide` is declared further down,
  // which works because it is called on a press, after the module has loaded.
  EventType_YuanWangDanXiangQing: ({ dataId }) => $navigateTo(`/pages/online-shop/${shopSide()}/demand/detail`, { isOpenGuest: 'true', id: dataId }),
  EventType_YaoPinYuYue: openReservation,

  EventType_GetChatSessionExpireTime: chat => useTxImTempSession().getSingleLatestImTemp(sessionOf(chat)),
  EventType_StartChatSession: chat => useTxImTempSession().reStartTempChatSession(sessionOf(chat)),
} satisfies { [Type in ButtonType]: (fields: ButtonFields[Type]) => unknown }

/** Does what a button stands for, and answers what came of it. */
export const press = <Type extends ButtonType>({ type, ...fields }: { type: Type } & ButtonFields[Type]) =>
  (handlers[type] as (fields: unknown) => ReturnType<(typeof handlers)[Type]>)(fields)

/** Pharmacists see orders and wishes on pages of their own. */
const shopSide = () => (useTxIm().isPh ? 'doctor' : 'patient')

/**
 * Deals with a failure itself: the error is shown and not thrown on, so the promise resolves with
 * nothing whether or not the renewal was confirmed.
 */
async function confirmRenewal(id: string) {
  const done = loading('加载中')
  try {
    await confirmBuyDrugService({ id })
  } catch (error) {
    // Not awaited, so the loading sign goes at once instead of staying until the alert is
    // answered.
    void showCommonAlert({ msg: messageOf(error) })
  } finally {
    done()
  }
}

/**
 * With `isPh`, a reservation and a wish have separate pages, and `reserveId` wins if both ids are
 * there. Patients get one page for both, which tells them apart by the name of the id: `reserveId:
 * '5'` is passed on as such, while `requireId: '7'` alone arrives as `reqId: '7'`.
 */
function openReservation({ userId: cloudUserId, reserveId, requireId }: ButtonFields['EventType_YaoPinYuYue']) {
  const query = { isOpenGuest: 'true', cloudUserId }
  if (useTxIm().isPh) {
    return reserveId
      ? $navigateTo('/pages/online-shop/doctor/demand/orderDetail', { ...query, reserveId })
      : $navigateTo('/pages/online-shop/doctor/demand/detail', { ...query, id: requireId ?? '' })
  }
  return $navigateTo('/pages/online-shop/patient/order/orderDetail', { ...query, ...(reserveId ? { reserveId } : { reqId: requireId }) })
}

const ADVICE = '/pages/patientIM/presc/detail'

/**
 * The access type decides first. A type that is none of the three known ones opens nothing, while
 * a link without a type is taken as an address, with advice pages as the special case.
 */
async function openLink({ url, openFrom, resourceAccessType }: ButtonFields['EventType_DaKaiYeMian']) {
  const back = openFrom === 'guestbook' ? { ...fromBoard, openType: 'guestbook' } : {}
  const openWeb = (linkUrl: string) => $navigateTo('/pages/web-view/newweb', { ...back, linkUrl })
  if (resourceAccessType === 'Vitanest') return openAddress(url, back)
  if (resourceAccessType === 'Web') return openWeb(url)
  if (resourceAccessType === 'IMYunSuiFang') return openWeb(IMUrl({ mobileNo: useUser().userInfo?.mobilePhone }))
  if (resourceAccessType) return undefined
  if (!url.startsWith(ADVICE)) return openAddress(url)
  // The id has to be followed by `&isopenchat`: `?id=12&isopenchat=true` gives '12'. Without a
  // match `id` is undefined, nothing is asked and nothing opens.
  const [, id] = url.match(/[?&]id=(.*)&isopenchat/) ?? []
  // A failed request counts as an empty answer, and then no page opens. With 'new' only the path
  // is swapped, so the query goes along to the newer page; another non-empty answer opens the url
  // as it came.
  const page = id && (await judgeImDiagDrugDtlPage({ id }).catch(() => ''))
  return page ? openAddress(page === 'new' ? url.replace(ADVICE, '/pages/patientIM/drugRemind/presc') : url) : undefined
}

/** Doctors see their patients, patients the doctors; nobody sees a colleague or themselves. */
function openProfile({ userId: id, userRole, ihospDoctorId, doctorId, openFrom }: ButtonFields['EventType_ZiLiao']) {
  const { userId, role } = useUser()
  const { isAss, curChat, curGuestbook } = useTxIm()
  if (id === userId) return undefined
  const inChat = openFrom === 'chat'
  const back = inChat ? { isImChat: 'true' } : fromBoard
  // A chat counts as the hospital's whatever its service; a board does so only for 'IHOSP'. This
  // picks between the hospital's profile pages and `phDetail` or `phCode`.
  const ofHospital = inChat || curGuestbook?.serviceType === 'IHOSP'
  if (role === 'DOCTOR') {
    if (userRole === 'DOCTOR') return undefined
    // With `isAss` the doctor named by the event is passed on, since the user's own id would not
    // be that doctor's.
    return $navigateTo(`/pages/doctorIM/me/patient/${ofHospital ? 'detail' : 'phDetail'}`, { id, doctorId: isAss ? doctorId : userId, ...back })
  }
  if (!ofHospital) return $navigateTo('/pages/online-shop/patient/phCode', { id, ...back })
  // The inner `doctorId` is the member's and hides the event's. If a doctor is listed more than
  // once, the last entry counts. Its `ihospDoctorId` goes before the one in the event, which is
  // used on boards and for people who are not in the list.
  const member = inChat ? curChat?.memberList?.findLast(({ doctorId }) => doctorId === id) : undefined
  return $navigateTo('/pages/patientIM/newDoctor/detail', { id: member?.ihospDoctorId ?? ihospDoctorId, cloudUserId: id, ...back })
}
