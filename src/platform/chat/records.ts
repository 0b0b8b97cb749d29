/** Whom a chat is with. */
export interface CurChat {
  /** The other person's user id, or the group's id. */
  userId: string
  userName?: string
  userRole?: string
  /** The doctors of the consultation order behind the chat. */
  memberList?: { doctorId: string; ihospDoctorId: string }[]
}

/** Whose leave-message board is open, and with whom. */
export interface CurGuestbook {
  toUserId: string
  toUserName?: string
  /** The doctor or pharmacist who owns the board. */
  doctorId: string
  ihospDoctorId?: string
  /** An assistant answers for the doctor. */
  isAss?: boolean
  /** "DRUGSE": a pharmacist's board; "IHOSP": that of an internet-hospital doctor. */
  serviceType?: 'DRUGSE' | 'IHOSP'
  /** A drug card to send into the board. */
  drug?: Record<string, unknown>
}

/** A row of the conversation list. */
export interface ImConversation {
  conversationID: string
  userID: string
  showName: string
  faceUrl: string
  unreadCount: number
  timestamp: string
  lastMessage: string
  orderId?: string
  orderStatus?: string
}
