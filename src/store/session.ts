import { emit } from '@/common/bus'
import { newest } from '@/common/newest'
import { messageOf } from '@/common/request'
import { $storage } from '@/common/storage'
import { $navigateTo, $toast } from '@/common/ui'
import { loadPatiently } from '@/platform/load'
import { untilAnswered } from '@/platform/patience'
import { leavePages, setTabs, type TabItem } from '@/platform/stack'
import { UserError } from '@/platform/userError'
import { currentCall } from '@/platform/video'
import { getTerminalId, userRecordLoaders } from './api'
import type { Role, UserInfo, Who } from './records'
import { unsentNames } from './drafts'
import { useOutgoing } from './outgoing'
import { isStillHere, useUser } from './user'

declare module '@/common/bus' {
  interface AppEvents {
    /** Somebody signed in or took another role: the chat client follows. */
    signedIn: Who
    /** It is known who that is: a doctor, an assistant or a pharmacist, for one. */
    userKnown: Who
  }
}

const tab = (pagePath: string, text: string, picture: string): TabItem => ({
  pagePath,
  text,
  icon: `static/imgs/main/${picture}1.png`,
  selectedIcon: `static/imgs/main/${picture}.png`,
})

/** The tab bar of a role. Doctors and pharmacists share one, everybody else the other. */
export const roleTabs = (role: Role): TabItem[] =>
  role === 'DOCTOR'
    ? [tab('pages/tabbar/doctor', '首页', 'shouye'), tab('pages/doctorIM/me/patient/patient', '通讯录', 'fensi'), tab('pages/doctorIM/me/index', '我的', 'wode')]
    : [tab('pages/home/index', '首页', 'shouye'), tab('pages/message/index', '消息', 'xiaoxi'), tab('pages/me/index', '我的', 'wode')]

/** Starts over on the role's first tab. */
const setRoleTabs = (role: Role) => setTabs(roleTabs(role))

/** The stored log-in; rejects when nobody is signed in. */
export async function $checkLogin() {
  const { loginInfo } = useUser()
  if (!loginInfo.userId) throw new UserError('请登录')
  return { isLogin: true, loginInfo }
}

/** Whether the signed-in person acts in this role. Nobody signed in counts as a patient. */
export function $hasAuth(role = '') {
  const { loginInfo, userInfo } = useUser()
  if (!loginInfo.defaultRole || !userInfo) return role === 'NORMAL'
  return !!userInfo.id && loginInfo.defaultRole.id === role.toUpperCase()
}

const askRecord = newest()

async function readRecord({ id, role }: Who) {
  const isNews = askRecord()
  const record: UserInfo | null = await userRecordLoaders[role]({ id, userId: id })
  if (!record?.id) throw new UserError('未获取到您的资料')
  if (isStillHere({ id, role }) && isNews()) useUser().userInfo = record
}

/** Who is signed in, as the online shop knows everybody: as a customer, whatever their role. */
export async function loadCustomer(): Promise<Partial<UserInfo>> {
  const { who } = useUser()
  if (who.role !== 'NORMAL') return userRecordLoaders.NORMAL({ id: who.id, userId: who.id })
  await readRecord(who)
  return useUser().userInfo
}

/** Learns who is signed in, in their role: what isn't known yet, or all of it. */
export async function readWho({ anew = false } = {}) {
  const user = useUser()
  const { who, userInfo, assistantRoleFlag } = user
  const tell = (reason: string) => void (isStillHere(who) && (user.unknownBecause = reason))
  tell('')
  try {
    await Promise.all([(anew || !userInfo.id) && readRecord(who), who.role === 'DOCTOR' && (anew || !assistantRoleFlag) && user.loadAssistant()])
    return true
  } catch (error) {
    tell(messageOf(error))
    throw error
  }
}

let followed: Who | undefined

/** Asks who somebody is until it is known: only then begins what their role does by itself. */
export async function followUser(who: Who) {
  const turn = (followed = { ...who })
  const isWanted = () => followed === turn && isStillHere(who)
  await untilAnswered(readWho, isWanted)
  if (isWanted()) emit('userKnown', who)
}

/** A lost answer or two keep nobody waiting for their home. */
const TRIES = 3

/** After a log-in, a change of role or of the profile: the user's record, the role's tab bar, the chat. */
export async function $initAppUserData(userId: string, role: Role, successText: string) {
  const who = { id: userId, role }
  const isRead = await untilAnswered(
    () => readWho({ anew: true }),
    () => isStillHere(who),
    TRIES,
  )
  if (!isStillHere(who)) return
  if (isRead) $toast('success', successText)
  else $toast('err', useUser().unknownBecause)
  emit('signedIn', who)
  await setRoleTabs(role)
}

/** The desk of doctors and pharmacists, which nobody else loads. */
const deskOfRole = async () => (useUser().role === 'DOCTOR' ? (await loadPatiently(() => import('./diagnoseDoctor'))).useDiagnoseDoctor() : undefined)

const asWarning = (ends: string[]) => (ends.length ? `？${ends.join('，')}` : '')
async function endsOfRole() {
  const desk = await deskOfRole()
  return [...(desk?.isHere ? [desk.duty.end] : []), ...(currentCall.value ? ['正在进行的视频问诊将随之结束'] : [])]
}
/** What a question tells beside its own words where the answer leads to `leaveRole`; empty where nothing ends with the role. */
export const roleWarning = async () => asWarning(await endsOfRole())
/** And where it ends the sign-in, and takes with it what the user has written. */
export async function lossWarning() {
  const unsent = [...new Set([...unsentNames(), ...(useOutgoing().own.length ? ['消息'] : [])])]
  return asWarning([...(await endsOfRole()), ...(unsent.length ? [`尚未提交的${unsent.join('、')}将被删除`] : [])])
}

/** Ends what runs in the name of the person and the role, before another takes the phone: the chat, the duty, the call. */
export async function leaveRole() {
  const { useTxIm } = await loadPatiently(() => import('./txIm'))
  useTxIm().loginOut()
  ;(await deskOfRole())?.leave()
  currentCall.value?.hangup()
}

/**
 * Ends the sign-in on this phone, after the server has accepted the log-out: the next person finds nothing of the former
 * one, neither records nor pages. Whose sign-in has just `ended` comes back to both. Whoever `returns` by their own doing, with a
 * new password, finds what they haven't sent.
 */
export async function endSession({ ended = false, returns = ended }: { ended?: boolean; returns?: boolean } = {}) {
  await leaveRole()
  useUser().leave({ returns })
  await setRoleTabs('NORMAL')
  await $navigateTo('/pages/user/login', { ended })
}

let renewing = false

/** The server no longer knows the sign-in: the user is led to the log-in, and from there back to all pages that are open now. */
export async function renewSession() {
  if (renewing || !useUser().userId) return
  renewing = true
  leavePages()
  await endSession({ ended: true })
  renewing = false
}

/** The phone's own id, fetched once and kept through every log-out. */
export async function $getTerminalId(): Promise<string> {
  const stored = $storage.get('terminalId')
  if (stored) return String(stored)
  const terminalId = await getTerminalId({}).catch(() => '')
  $storage.set('terminalId', terminalId)
  return terminalId
}
