import { now } from '@/common/clock'
import { messageOf } from '@/common/request'
import { nameOfTalk, talkOfSession } from '@/common/talks'
import { $navigateTo } from '@/common/ui'
import { getIhospDoctorByDocId } from '@/features/doctors/api'
import { closeChat, openChat, showCommonAlert } from '@/platform/chat'
import { actionSheet } from '@/platform/ownQuestions'
import { whileHere } from '@/platform/page'
import { useUser } from '@/store/user'
import type { TempSession } from './records'
import * as api from './sessionApi'

// Chats that a doctor or an assistant opens with a patient for a limited time.

interface Parties {
  cloudUserId: string
  doctorUserId: string
}

/** Which chat is meant: that of a group, of a doctor, or of an assistant. */
export interface SessionChat extends Parties {
  isGroup?: boolean
  assistId?: string
  groupId?: string
}

/** A session is live until the second in which it ends. */
export const isLive = (session: TempSession | null, at = now().getTime()) => !!session && session.sessionEndTimeStamp > Math.floor(at / 1000) * 1000

export const sessionLength = (minutes: number) => (minutes < 60 ? `${minutes}分钟` : `${(minutes / 60).toFixed(2)}小时`)

/** Asks before a session starts; false also when the server grants no time. */
async function agreed(doctorUserId: string) {
  const minutes = await api.getTempSessionOutTimeLength({ id: doctorUserId, userId: doctorUserId })
  if (!minutes) return false
  const length = sessionLength(minutes)
  return showCommonAlert({ showCancel: true, msg: `临时会话有效时长为${length}，超过${length}会话自动关闭，是否发起临时会话？` })
}

const startAsDoctor = (parties: Parties) => api.saveImTempSessionDoctor(parties)
const startAsAssistant = (parties: Parties, asGroup: boolean, { assistId = useUser().userId, groupId }: Partial<SessionChat> = {}) =>
  api.saveImTempSessionAss({ ...parties, assistantUserId: assistId, isGroup: asGroup ? '1' : '0', groupId })

/** Opens the chat of the session that still runs, or of a new one: an assistant may have begun that one for another doctor. */
const entering = (userName?: string) => async (parties: Parties, latest: Promise<TempSession | null>, start: () => Promise<TempSession | null>) => {
  const running = await latest
  const isOurs = isLive(running) && running?.doctorUserId === parties.doctorUserId
  const session = isOurs ? running : (await agreed(parties.doctorUserId)) && (await start())
  if (session) await openChat({ userId: nameOfTalk(talkOfSession(session), useUser().userId), userName, userRole: 'NORMAL' })
}

async function startByStaff(parties: Parties, userName?: string) {
  const enter = entering(userName)
  await api.getTempSessionUseCount(parties)
  const partner = { targetUserId: parties.cloudUserId }
  if (!useUser().isAssistant) return enter(parties, api.getSingleDocLatestImTemp(partner), () => startAsDoctor(parties))
  const way = await actionSheet(['邀请医生加入群聊', '直接与患者聊天'])
  if (way === '邀请医生加入群聊') {
    const group = { ...parties, assistantUserId: useUser().userId }
    await enter(parties, api.getGroupLatestImTemp(group), () => startAsAssistant(parties, true))
  } else if (way) {
    await enter(parties, api.getSingleAssLatestImTemp(partner), () => startAsAssistant(parties, false))
  }
}

/** Shop staff and doctors may be the patient, too. */
const isPatient = ({ cloudUserId }: Parties) => cloudUserId === useUser().userId

/** The last session of a chat, which tells when it ends. */
export function latestOf(chat: SessionChat) {
  const { cloudUserId, doctorUserId, isGroup, assistId, groupId = '' } = chat
  if (isGroup) return api.getImTempByGroup({ id: groupId, userId: assistId ?? '' })
  const partner = (targetUserId: string) => ({ targetUserId })
  if (isPatient(chat)) return api.getSinglePatientLatestImTemp(partner(assistId ?? doctorUserId))
  return useUser().isAssistant ? api.getSingleAssLatestImTemp(partner(cloudUserId)) : api.getSingleDocLatestImTemp(partner(cloudUserId))
}

/** Each doctor of a group speaks for themselves, an assistant for the group's doctor, whoever spoke last; alone with the patient, for that of the last session. */
async function restartByStaff(chat: SessionChat) {
  const { isGroup, groupId, cloudUserId } = chat
  const { isAssistant, userId } = useUser()
  const last = isGroup || isAssistant ? await latestOf(chat) : null
  const { doctorUserId } = isGroup ? chat : (last ?? chat)
  const parties = { cloudUserId, doctorUserId: isAssistant ? doctorUserId : userId }
  await api.getTempSessionUseCount(parties)
  if (!(await agreed(parties.doctorUserId))) return null
  if (!isGroup) return isAssistant ? startAsAssistant(parties, false) : startAsDoctor(parties)
  return startAsAssistant(parties, true, { assistId: last?.assistantUserId ?? chat.assistId, groupId })
}

/** Where a patient finds what the doctor offers. */
async function openServices(doctorUserId: string, isHere = whileHere()) {
  const { id } = await getIhospDoctorByDocId({ doctorUserId })
  if (isHere()) await $navigateTo('/pages/patientIM/newDoctor/service', { id, cloudUserId: doctorUserId })
}

/** The chat is over for the patient, who may buy a service. */
async function leaveForServices(chat: SessionChat): Promise<null> {
  const isHere = whileHere()
  const last = await latestOf(chat)
  await openServices(last?.doctorUserId ?? chat.doctorUserId, isHere)
  await closeChat()
  return null
}

/** Says why a step failed. */
const reported = <T>(step: Promise<T>) => step.catch(error => void showCommonAlert({ msg: messageOf(error) }))

/** From a patient's page: the running session, or a new one. The patients themselves are led to the doctor's services. */
export async function startTempChatSession(parties: Parties, userName?: string) {
  await reported(isPatient(parties) ? openServices(parties.doctorUserId) : startByStaff(parties, userName))
}

/** From the chat, once its session is over. Answers the new one, if any. */
export const reStartTempChatSession = (chat: SessionChat) => reported(isPatient(chat) ? leaveForServices(chat) : restartByStaff(chat))
