/*
 * Holds the running and past sessions in memory and decides who may begin one, where it takes
 * place and when it ends. A start passes the daily count and the contact check, gets its place,
 * replaces a session still live in the same talk, and leaves a notice in the chat. Whether a talk
 * is open is worked out from the end timestamp at each question; the timer is there to write the
 * closing notice. Ended sessions stay in the array, because the daily count and the reuse of
 * groups read them.
 */
import { isSameTalk, nameOfTalk, speakerIn, talkOfSession, type Talk } from '@/common/talks'
import type { TempSession } from '@/features/contacts/records'
import { personOf, type Person } from '../tables/people'
import { refuse } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { addGroup, addMessage, chatOf } from './chats'
import { actsFor } from './consultations/orders'
import { contactsFor } from './contacts'

// Chats that a doctor or an assistant opens with a patient for a limited time.

export const SESSION_MINUTES = 30
const SESSIONS_A_DAY = 10
const DAY = 86_400_000

interface RunningSession extends TempSession {
  begun: number
  timer: NodeJS.Timeout
}

/** The newest last. */
const sessions: RunningSession[] = []

const chatOfSession = (session: RunningSession) => chatOf(speakerIn(session), nameOfTalk(talkOfSession(session), speakerIn(session)))
const isLive = ({ sessionEndTimeStamp }: TempSession) => sessionEndTimeStamp > Date.now()
/**
 * Leaves out begun and timer, so callers get a copy of the plain record and can't move the end of
 * the stored session through it.
 */
const shown = (session?: RunningSession): TempSession | null => {
  if (!session) return null
  const { begun, timer, ...record } = session
  return record
}

/**
 * A talk can have many sessions; as new ones are pushed at the end, the last match is the one that
 * counts.
 */
const findIn = (talk: Talk) => sessions.findLast(session => isSameTalk(talkOfSession(session), talk))
export const latestIn = (talk: Talk) => shown(findIn(talk))

export const latestGroup = (assistantId: string, cloudUserId: string, doctorUserId: string) =>
  shown(sessions.findLast(session => session.groupId && session.assistantUserId === assistantId && session.cloudUserId === cloudUserId && session.doctorUserId === doctorUserId))

/** Whether a session lets the members of a talk write. */
export function isSessionOpen(talk: Talk) {
  const latest = findIn(talk)
  return !!latest && isLive(latest)
}

interface Parties {
  cloudUserId: string
  doctorUserId: string
}

export function checkUseCount(caller: Person, { cloudUserId, doctorUserId }: Parties) {
  if (!actsFor(caller, doctorUserId)) refuse('您无权发起该会话')
  // Counts back 24 hours from now, for this patient and doctor whoever assisted. With nine found
  // the tenth may begin, with ten the next is refused; prolonging counts too, since it pushes a
  // new session.
  const today = sessions.filter(session => session.cloudUserId === cloudUserId && session.doctorUserId === doctorUserId && session.begun > Date.now() - DAY)
  if (today.length >= SESSIONS_A_DAY) refuse('今日与该患者的临时会话次数已用完')
}

function end(session: RunningSession) {
  clearTimeout(session.timer)
  // Ending early moves the end to now, while a timer that fires late keeps the planned end. Either
  // way isLive is false from here on, as it asks for an end later than now.
  session.sessionEndTimeStamp = Math.min(session.sessionEndTimeStamp, Date.now())
  addMessage(chatOfSession(session), speakerIn(session), { type: 'IHOSP_ORDER_STATUS_CHANGE', content: { txt: '临时会话已结束' } }, { isPast: () => true })
}

/** Ends what somebody takes part in: all of it, or what they began in a doctor's name. */
export function leaveTempSessions({ id }: Person, doctorId?: string) {
  const isLeft = ({ assistantUserId, cloudUserId, doctorUserId }: RunningSession) =>
    doctorId ? assistantUserId === id && doctorUserId === doctorId : [assistantUserId, cloudUserId, doctorUserId].includes(id)
  // Sessions already over are passed by, or their chats would get a second closing notice.
  sessions.filter(session => isLive(session) && isLeft(session)).forEach(end)
}

type Place = Pick<TempSession, 'groupId' | 'assistantUserId'>

/** Where a session is begun again: in the talk itself, whoever of its members does it. */
function samePlace(caller: Person, groupId: string, { cloudUserId, doctorUserId }: Parties): Place {
  const chat = chatOf(caller.id, groupId)
  // In a chat of two the patient may be either of the pair; in a group it must be the one the
  // group was made for.
  if (!chat.members.includes(doctorUserId) || !(chat.pair ?? [chat.patientId]).includes(cloudUserId)) refuse('无法发起会话')
  if (chat.pair) return {}
  // The assistant of the last session there is kept, but only while still a member of the group.
  const assistantUserId = latestIn(chat)?.assistantUserId
  return { groupId, assistantUserId: chat.members.find(id => id === assistantUserId) }
}

/** The group where an assistant brings doctor and patient together. */
function groupOf(assistantUserId: string, { cloudUserId, doctorUserId }: Parties): Place {
  const [assistant, patient, doctor] = [assistantUserId, cloudUserId, doctorUserId].map(id => personOf(id))
  if (!assistant || !actsFor(assistant, doctorUserId)) refuse('无法发起会话')
  // Looks among ended sessions too, so the same three people return to their group instead of
  // getting a new one each time.
  const groupId = latestGroup(assistantUserId, cloudUserId, doctorUserId)?.groupId
  return { assistantUserId, groupId: groupId ?? addGroup(`${patient?.userName}与${doctor?.userName}医生的会诊群`, [assistantUserId, doctorUserId], cloudUserId) }
}

/** Opens a session, or prolongs the one that still runs: alone with the patient, in an assistant's group, or in a talk that is over. */
export function startSession(caller: Person, parties: Parties, { groupId, assistantUserId }: Place = {}) {
  checkUseCount(caller, parties)
  const { cloudUserId, doctorUserId } = parties
  if (personOf(cloudUserId)?.isClosed) refuse('对方已注销账号，无法发起会话')
  if (cloudUserId === caller.id || !contactsFor(caller, doctorUserId).includes(cloudUserId)) refuse('无法发起会话')
  const alone = { assistantUserId: caller.id === doctorUserId ? undefined : caller.id }
  // Comes after the refusals above because groupOf may create a group. A groupId wins over an
  // assistantUserId if both are given.
  const place = groupId ? samePlace(caller, groupId, parties) : assistantUserId ? groupOf(assistantUserId, parties) : alone
  const session: RunningSession = {
    ...parties,
    ...place,
    sessionEndTimeStamp: Date.now() + SESSION_MINUTES * 60_000,
    begun: Date.now(),
    timer: setTimeout(() => end(session), SESSION_MINUTES * 60_000).unref(),
  }
  // Must be looked up before the push, or findIn would return the new session. The former one ends
  // silently: begun at 10:00 and again at 10:20, the talk stays open until 10:50 with no closing
  // notice at 10:30.
  const former = findIn(talkOfSession(session))
  if (former && isLive(former)) {
    clearTimeout(former.timer)
    former.sessionEndTimeStamp = Date.now()
  }
  sessions.push(session)
  const chat = chatOfSession(session)
  // The one written to becomes the patient of this chat, even if both are doctors.
  chat.patientId = cloudUserId
  addMessage(chat, caller.id, { type: 'IHOSP_ORDER_STATUS_CHANGE', content: { txt: `临时会话已开始，有效时长${SESSION_MINUTES}分钟` } }, { isPast: () => !isLive(session) })
  return shown(session)
}

devSection('临时会话', () =>
  sessions
    .filter(isLive)
    .map(session => ({ text: `${personOf(speakerIn(session))?.userName} 与 ${personOf(session.cloudUserId)?.userName}`, moves: { 到时结束: () => end(session) } })),
)
