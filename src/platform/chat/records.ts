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
  memberList?: { doctorId: string; ihospDoctorId?: string }[]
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
  serviceType?: BoardService
}

/** Whether a board's reader stands on its owner's side, in whichever role they use the app: its customer writes to the owner. */
export const isOwners = ({ toUserId, doctorId }: CurGuestbook) => toUserId !== doctorId

// --- messages ---------------------------------------------------------------------------------------

export interface ChatPicture {
  /** The path on the file server. */
  url: string
  width?: number
  height?: number
  /** The full picture, where `url` is a smaller one. */
  original?: string
}

/** A card that shows a record of the chain, and leads to it. */
export interface RecordCard<Content> {
  bussTitle?: string
  bussContent: Content
  dataId: string
}

/** What each kind of message carries. A feature that sends a card adds it here from its own records. */
export interface MessageContents {
  TEXT: string
  IMAGE: ChatPicture
  /** A line of the chat itself. `isCall`: somebody called the group, which takes the app. */
  IHOSP_ORDER_STATUS_CHANGE: { txt: string; isCall?: boolean }
}

type MessageType = keyof MessageContents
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
  /** Who is treated there, and what was ordered. */
  subject?: { userName?: string; svcName?: string }
  /** What the sender's phone called it. */
  key?: string
  /** It was there before, and reads differently now: nobody has written. */
  isChanged?: true
}

// --- the connection ---------------------------------------------------------------------------------

/** With what a user signs in to the chat. */
export interface ChatSignature {
  sdkappid: number
  userId: string
  sig: string
}

/** What the server sends without being asked. */
export type ChatEvent = { type: 'message'; message: ChatMessage } | { type: 'command'; templateType: string; custom: string }

/** The newest messages of a chat, those before a message, or all after one. */
export interface MessageQuery {
  chatId: string
  before?: number
  after?: number
}

export interface NewMessage {
  chatId: string
  /** The consultation that it is about. */
  orderId?: string
  /** Names the message for its sender, so that one sent twice is kept once. */
  key: string
  body: MessageBody
}

/** What the app may ask of the chat server, over the same connection. */
export interface ChatServer {
  /** The oldest first. Reading marks them as read. */
  messages: (query: MessageQuery) => ChatMessage[]
  send: (message: NewMessage) => ChatMessage
}
