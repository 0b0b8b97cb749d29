// What the app asks of the chain's servers beside the values in settings.ts and their own addresses. Each entry says what the
// app does where a server doesn't know it. PLAIN=1 starts the local server without all of it.

import type { Health } from './health'
import type { Flag } from './records'

/** A request that must not be done twice; see once.ts. Without it, what is tried again after a lost answer may be done again. */
export interface Keyed {
  requestKey?: string
}

/** What its writer's phone called a message on a board or in a written consultation. Without it, one whose answer was lost may stand there twice. */
export interface Named {
  key?: string
}

/** The code by which a server refuses a correction of what it has done already and can't take back. */
export const DONE_BEFORE = '208'

/**
 * The codes by which a server says that there is no such record, or no more, and that it isn't the asker's to read, or no more. The app
 * then shows nothing of what it knew, and takes a deletion of what has gone for done. Without them what it knew stays beside the
 * refusal, and who deletes once more, because the answer was lost, is refused.
 */
export const GONE = '410'
export const FORBIDDEN = '403'

/** A record that several people write: each save gives it another version. Without it, whoever saves last has the last word. */
export interface Versioned {
  version?: string
}

/** What a save of such a record tells beside its words: the version that these rest on. Nobody forgets it: what is new says that it has none. */
export interface Rewriting {
  readVersion: string | undefined
}

/** A record has it until somebody saves it anew, and so does one that isn't there yet. */
export const FIRST_VERSION = '0'
/** The code by which a server refuses words that rest on an older version. */
export const OUTDATED = '409'

/** "0" on a record that its reader may not change. Without it, who may not is told so once they have written. */
export interface Writable {
  writeFlag?: Flag
}

/** A choice of some among many: who was chosen when the user began, by the same ids. Without it, what a colleague has changed since then is lost. */
export interface Rechoosing {
  formerIds?: string[]
}

/** The name under which an identity number is known, where it is wrong and shall be corrected. Without it, nobody is renamed. */
export interface Renaming {
  formerName?: string
}

/**
 * What a person's own record has no room for: what is wrong with an organ, and whether she is pregnant or breast-feeding. Without it, a
 * form asks once more. In the texts that it has, 无 and 正常 say that somebody asked; an empty one, that nobody did.
 */
export interface HealthDetails {
  liverDesc?: string
  renalDesc?: string
  nurseType?: Flag | ''
  nurseDesc?: string
}

/** When somebody without an identity number was born. Without it, they stay as old as they were said to be. */
export interface Born {
  birthday?: string
}

/** Whose account somebody comes from, for a doctor to whom several users have brought a person of that name. Without it, nothing tells the two apart. */
export interface Kept {
  keeperName?: string
}

/** "1" where a user's family is read or changed, whatever the role in which they use the app. Without it, a clerk at work finds the shop's customers there. */
export interface AtHome {
  homeFlag?: Flag
}

/** For whom a prescription is in the list of its user, and an order of prescription drugs wherever it is told of. Without it, those of a mother and her son look alike there. */
export interface Prescribed {
  patientName?: string
}

/** "0" where the user hasn't agreed to end the consultation that they have open, about somebody else perhaps. Without it, a partner's prescription ends it unasked. */
export interface Clearing {
  clearFlag?: Flag
}

/** The number of the prescription that a pharmacist has read. Without it, a verdict may pass one that its doctor has mended since. */
export interface Reviewing {
  prescCode?: string
}

/** A task under way whose shop was cut off, is back in the video room, and finds nobody there. Without it, nobody at the desk hears of that. */
export interface CalledBack {
  isBack?: boolean
}

/** What a buyer read before the tap that orders; see `billText`. Without it, whoever orders pays what has changed unseen since. */
export interface Buying {
  readBill?: string
}

/** "1" on an order that was paid ahead, until the pharmacist has sold it. Without it, the order reads as if the pharmacy had it ready. */
export interface PaidAhead {
  unsoldFlag?: Flag
}

/** The wish that an order answers, where its customer confirms it and its pharmacist sells it. Without it, whoever comes from the list of orders looks for the wish themselves. */
export interface Answering {
  wishId?: string
}

/** What stood in a form of somebody's health before its user wrote. Without it, an old answer that is left there takes back what the user has told elsewhere since. */
export interface Retelling {
  formerHealth?: Health
}

/** Whose board is read. Without it, two who are each other's customers may find the other board. */
export interface BoardOwned {
  ownerId?: string
}

/** How many lines of a written consultation its reader has yet to read. Without it, only who has it before them hears of them. */
export interface Unread {
  unReadCnt?: number
}

/** "1" where the reader of a delivery is asked to take it over. Without it, the notice or list that led there tells. */
export interface Offered {
  askedFlag?: Flag
}

const health = '/Vitanest/api/app/health'
const chats = '/Vitanest/api/app/im/chat'
/** Whether an address is one of those below, which a server may not have. */
export const isAdded = (address: string) => [health, chats].some(place => address.startsWith(`${place}/`))

/** How a server, or what stands before it, says that it has no such address: by its status, or as the code in an answer. */
const UNKNOWN = ['404', '405', '501']
/** What a server that has the addresses below says there when it refuses or fails. Any other code comes from one that hasn't. */
const REFUSAL = /^(1|[2-5]\d\d)$/
export function isUnknown(address: string, status: number, code: string) {
  if (status !== 200) return UNKNOWN.includes(String(status))
  return isAdded(address) && (UNKNOWN.includes(code) || !REFUSAL.test(code))
}

/**
 * All that is known of somebody's health, whoever told it, for those who treat them; and its end, where it proves to be wrong.
 * Without them everybody reads what the record at hand says, and the app sends what its form has. A server refuses whoever doesn't
 * treat the person, and takes no order of drugs for them from these: an address that it doesn't know is all that means "no list".
 */
export const queryKnownHealth = `${health}/queryKnownHealth`
export const strikeKnownHealth = `${health}/strikeKnownHealth`

/**
 * The chats of a user, with their names and members. Without them none are listed, nobody brings colleagues together, and a chat goes
 * by the consultation from which it was opened. Who deletes one names its last message: what comes in that moment stays.
 * A message tells in `subject` who is treated in its consultation. Without it, names stand above words only while several run.
 */
export const getConversationList = `${chats}/getConversationList`
export const delConversation = `${chats}/delConversation`
export const getChatInfo = `${chats}/getChatInfo`
export const createChatGroup = `${chats}/createGroup`

/** "1" where the drugs that somebody asks for are to leave their cart. Without it, the server decides that. */
export interface Collected {
  fromCart?: Flag
}

/** In whose name the reader of a consultation writes there. Without it, the assistant of one of a team writes in the name of the team's first doctor. */
export interface Authored {
  authorId?: string
}

/** The group whose temporary session begins again. Without it, patient, doctor and assistant get a group of their own. */
export interface BegunAgain {
  groupId?: string
}

/** What the chat's connection tells beside messages. Of the last ones a page learns without them when it is next shown. */
export type Command =
  /** A push message of the remote consultation; see push.ts. */
  | 'CMD_MVRX_MSG'
  /** The partner hospital has written, or has prescribed. */
  | 'CMD_MVRX_DIVUDU'
  | 'CMD_MVRX_DIVUDU_FINISH'
  /** Somebody has written on a board. */
  | 'CMD_IHOSP_LEAVE_MSG'
  /** A reminder is due. Without it, nobody is reminded. */
  | 'CMD_DRUG_NOTIFY'
  /** Others have moved something that the user sees. */
  | 'CMD_ADVISED_DRUGS'
  | 'CMD_CONSULTATIONS'
  | 'CMD_COUNTER'
  | 'CMD_DELIVERY'
  | 'CMD_DOCTOR_NEWS'
  | 'CMD_DRUG_PLANS'
  | 'CMD_HEALTH'
  | 'CMD_MESSAGES_NEW'
  | 'CMD_MESSAGES_READ'
  | 'CMD_ONLINE_SHOP'
  | 'CMD_STOCKING'
