import type { TempSession } from '@/features/contacts/sessionApi'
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
  /** Who opened it. */
  staffId: string
  timer: NodeJS.Timeout
}

/** The newest last. */
const sessions: RunningSession[] = []

const chatOfSession = ({ staffId, cloudUserId, groupId }: RunningSession) => chatOf(staffId, groupId ?? cloudUserId)
const isLive = ({ sessionEndTimeStamp }: TempSession) => sessionEndTimeStamp > Date.now()
const shown = (session?: RunningSession): TempSession | null => {
  if (!session) return null
  const { sessionEndTimeStamp, groupId, doctorUserId, cloudUserId, assistantUserId } = session
  return { sessionEndTimeStamp, groupId, doctorUserId, cloudUserId, assistantUserId }
}

/** The latest session of two persons alone, whoever of them asks. */
export const latestBetween = (one: string, other: string) =>
  shown(sessions.findLast(({ staffId, cloudUserId, groupId }) => !groupId && [one, other].includes(staffId) && [one, other].includes(cloudUserId)))

export const latestGroup = (assistantId: string, cloudUserId: string, doctorUserId: string) =>
  shown(sessions.findLast(session => session.groupId && session.staffId === assistantId && session.cloudUserId === cloudUserId && session.doctorUserId === doctorUserId))

type Chat = ReturnType<typeof chatOf>

export const latestIn = ({ groupId, pair }: Chat) => (pair ? latestBetween(...pair) : shown(sessions.findLast(session => session.groupId === groupId)))

/** Whether a session lets the members of a chat write. */
export function isSessionOpen(chat: Chat) {
  const latest = latestIn(chat)
  return !!latest && isLive(latest)
}

interface Parties {
  cloudUserId: string
  doctorUserId: string
}

export function checkUseCount(caller: Person, { cloudUserId, doctorUserId }: Parties) {
  if (!actsFor(caller, doctorUserId)) refuse('您无权发起该会话')
  const today = sessions.filter(session => session.cloudUserId === cloudUserId && session.doctorUserId === doctorUserId && session.begun > Date.now() - DAY)
  if (today.length >= SESSIONS_A_DAY) refuse('今日与该患者的临时会话次数已用完')
}

function end(session: RunningSession) {
  clearTimeout(session.timer)
  session.sessionEndTimeStamp = Math.min(session.sessionEndTimeStamp, Date.now())
  addMessage(chatOfSession(session), session.staffId, { type: 'IHOSP_ORDER_STATUS_CHANGE', content: { txt: '临时会话已结束' } })
}

/** Ends what somebody takes part in: all of it, or what they began in a doctor's name. */
export function leaveTempSessions({ id }: Person, doctorId?: string) {
  const isLeft = ({ staffId, cloudUserId, doctorUserId }: RunningSession) =>
    doctorId ? staffId === id && doctorUserId === doctorId : [staffId, cloudUserId, doctorUserId].includes(id)
  sessions.filter(session => isLive(session) && isLeft(session)).forEach(end)
}

/** Opens a session, or prolongs the one that still runs: alone with the patient, or in the group of an assistant. */
export function startSession(caller: Person, { cloudUserId, doctorUserId }: Parties, groupOf?: string) {
  checkUseCount(caller, { cloudUserId, doctorUserId })
  const staff = groupOf ? personOf(groupOf) : caller
  const patient = personOf(cloudUserId)
  if (patient?.isClosed) refuse('对方已注销账号，无法发起会话')
  if (!staff || !actsFor(staff, doctorUserId) || !patient || patient.ihospDoctorId || !contactsFor(caller, doctorUserId).includes(cloudUserId)) return refuse('无法发起会话')
  const former = sessions.findLast(
    session => session.staffId === staff.id && session.cloudUserId === cloudUserId && session.doctorUserId === doctorUserId && !!session.groupId === !!groupOf,
  )
  if (former) clearTimeout(former.timer)
  const session: RunningSession = {
    sessionEndTimeStamp: Date.now() + SESSION_MINUTES * 60_000,
    groupId: groupOf && (former?.groupId ?? addGroup(`${patient.userName}的会诊群`, [staff.id, doctorUserId, cloudUserId])),
    doctorUserId,
    cloudUserId,
    assistantUserId: staff.id === doctorUserId ? undefined : staff.id,
    begun: Date.now(),
    staffId: staff.id,
    timer: setTimeout(() => end(session), SESSION_MINUTES * 60_000).unref(),
  }
  sessions.push(session)
  addMessage(chatOfSession(session), caller.id, { type: 'IHOSP_ORDER_STATUS_CHANGE', content: { txt: `临时会话已开始，有效时长${SESSION_MINUTES}分钟` } })
  return shown(session)
}

devSection('临时会话', () =>
  sessions
    .filter(isLive)
    .map(session => ({ text: `${personOf(session.staffId)?.userName} 与 ${personOf(session.cloudUserId)?.userName}`, moves: { 到时结束: () => end(session) } })),
)
