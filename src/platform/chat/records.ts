// What travels between the chat server and the app, and what the chat's screens are opened with.

/** Whom a chat is with. */
export interface CurChat {
  /** The other person's user id, or the group's id. */
  userId: string
  userName?: string
  userRole?: string
  /** The consultation order that the chat works on, where there is one. */
  orderId?: string
  /** The doctors of that order. */
  memberList?: { doctorId: string; ihospDoctorId: string }[]
}

/** A pharmacist's board, or that of an internet-hospital doctor. */
export type BoardService = 'DRUGSE' | 'IHOSP'

/** Whose leave-message board is open, and with whom. */
export interface CurGuestbook {
  toUserId: string
  toUserName?: string
  /** The doctor or pharmacist who owns the board. */
  doctorId: string
  ihospDoctorId?: string
  /** The signed-in person answers in the owner's name. */
  isAss?: boolean
  serviceType?: BoardService
  /** A drug card to send into the board. */
  drug?: DrugCard
}

/** A row of the conversation list. */
export interface ImConversation {
  conversationID: string
  userID: string
  showName: string
  faceUrl: string
  unreadCount: number
  timestamp: string
  /** Markup: texts of users are escaped in it. */
  lastMessage: string
  orderId?: string
  orderStatus?: string
}

// --- messages ---------------------------------------------------------------------------------------

export interface ChatPicture {
  /** The path on the file server. */
  url: string
  width?: number
  height?: number
  /** The full picture, where `url` is a smaller one. */
  original?: string
}

/** A card about a record of the consultation. */
interface BusinessCard<Content> {
  bussTitle?: string
  bussContent: Content
  /** The record behind the card. */
  dataId: string
  imageList?: { id?: string; url?: string; thumbnailUrl?: string; orgUrl?: string }[]
}

export interface ServiceApplication {
  svcName: string
  orderMoney: number | string
  patientInfo: { patientName: string; patientSex: string; patientAge: string }
  patientSaid: string
  /** An order that was placed without a complaint repeats it there. */
  patientAllergy?: string
}

export interface DrugLines {
  dtList: { drugName: string; spec: string; drugPrice: number | string; drugNum: number | string; packageUnits: string }[]
  /** What the doctor asks for the advice; it is in the sum. */
  svcFee?: number | string
  amountSum: number | string
}

export interface SentHealthRecord {
  patientName: string
  patientSex?: string
  patientAge?: string
  patientWeight?: number | string
  patientTall?: number | string
  patientSaid?: string
}

export interface DrugCard {
  id: string
  otcType?: string
  drugName: string
  price?: string
  spec?: string
  packageUnit?: string
  factoryName?: string
  productImgUrl?: string
}

export interface ShopCard {
  id: string
  shopName: string
  address: string
  workTime?: string
  telephone?: string
}

export interface WishCard {
  /** Empty when the customer described the drug in words alone. */
  drug: { drugFactory?: string; drugId?: string; drugName?: string; drugSpec?: string; productImgUrl?: string }
  imgs?: { realAccessUrl: string }[]
  spec?: string
  /** The wish order. */
  dataId: string
}

export interface ReservationCard {
  drugName?: string
  /** The reservation order, or the wish order that it will come from. */
  reserveId?: string
  requireId?: string
}

/** What the partner hospital's cards tell of their patient. */
interface PartnerCard<Content> {
  bussTitle: string
  bussContent: Content & { patientInfo: { name: string; /** "1": male. */ sex?: string; age?: number | string } }
}

/** What each kind of message carries. A feature that sends a card of its own adds it here and in the table of cards. */
export interface MessageContents {
  TEXT: string
  IMAGE: ChatPicture
  /** `isCall`: somebody called the group, which takes the app. */
  IHOSP_ORDER_STATUS_CHANGE: { txt: string; isCall?: boolean }
  IHOSP_ORDER_SVC_DETAIL: BusinessCard<ServiceApplication>
  IHOSP_ORDER_SVC_DIAG_DRUG: BusinessCard<DrugLines>
  IHOSP_ORDER_SVC_BUY_DRUG: BusinessCard<DrugLines> & { confirmed?: boolean; /** The doctor gave other drugs than were asked for, or other doses. */ changed?: boolean }
  IHOSP_ORDER_SVC_DIAG_CHECK: { txt: string; dataId: string }
  IHOSP_ORDER_SVC_DIAG_EXAM: { txt: string; dataId: string }
  /** The case record of an order. */
  IHOSP_ORDER_SVC_DIAGNOSIS: { txt: string; dataId: string }
  IHOSP_UPLOAD_HEALTH_RECORD: { dataId: string }
  IHOSP_HEALTH_RECORD_SEND: BusinessCard<SentHealthRecord> & { orderId: string }
  ONLINE_MEDICINE_DRAGINFO: DrugCard
  RECOMMEND_SHOP: ShopCard
  DRUG_SEARCH_ONLINE_REQUEST: WishCard
  DRUG_SEARCH_ONLINE_REQUIRE: WishCard
  DRUG_SEARCH_ONLINE_RESERVE: ReservationCard
  /** A page of the app, an address on the web, or the partner's follow-up site. */
  LEAVE_MSG_TYPE_URL: { title?: string; url: string; resourceAccessType?: string }
  LEAVE_MSG_TYPE_IMGTXT: { url?: string; text?: string }
  /** The prescription of a written consultation. */
  MVRX_PRESC: { consultationId: string }
  /** What a shop asked the partner hospital for. */
  DIVUDU_PATIENT_INFO: PartnerCard<{ patientSaid?: string; dtList: { drugName: string; spec?: string; count: number | string }[] }>
  /** What the partner hospital prescribed. */
  DIVUDU_FINISH: PartnerCard<{
    diagnosisName: string
    orderDate: string
    dtList: { comName: string; count: number | string; spec?: string; usage?: string; frequency?: string; instructions?: string }[]
  }>
}

export type MessageType = keyof MessageContents
export type CardType = Exclude<MessageType, 'TEXT' | 'IMAGE'>
export type MessageBody = { [Type in MessageType]: { type: Type; content: MessageContents[Type] } }[MessageType]

export interface ChatMessage {
  /** Grows with every message of the server. */
  id: number
  /** The chat as its reader names it: the other person's user id, or the group's id. */
  chatId: string
  fromUserId: string
  fromUserName: string
  fromUserHeadUrl?: string
  /** Milliseconds. */
  time: number
  body: MessageBody
  /** The consultation order that it is about. */
  orderId?: string
  /** What the sender's phone called it. */
  key?: string
}

export interface ChatMember {
  userId: string
  userName: string
  headImgUrl?: string
  role: 'PATIENT' | 'DOCTOR' | 'ASSISTANT'
  ihospDoctorId?: string
}

export interface ChatInfo {
  name: string
  /** Set for a group. */
  groupId?: string
  members: ChatMember[]
  /** The doctor whom a patient consults here, also when an assistant writes for that doctor. */
  doctorId?: string
}

// --- the connection ---------------------------------------------------------------------------------

/** What the server sends without being asked. */
export type ChatEvent = { type: 'message'; message: ChatMessage } | { type: 'command'; templateType: string; custom: string }

/** What the app may ask of the chat server, over the same connection. */
export interface ChatServer {
  conversations: () => ImConversation[]
  deleteConversation: (conversationID: string) => void
  describe: (chatId: string) => ChatInfo
  /** Messages of a chat, the oldest first: the newest ones, those before a message, or all after one. Reading marks them as read. */
  messages: (query: { chatId: string; before?: number; after?: number }) => ChatMessage[]
  /** `key` names the message for the sender, so that one sent twice is kept once; `orderId` the consultation that it is about. */
  send: (message: { chatId: string; orderId?: string; key: string; body: MessageBody }) => ChatMessage
  createGroup: (group: { name: string; members: string[] }) => { groupId: string }
}
