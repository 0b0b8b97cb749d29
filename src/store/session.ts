import { emit } from '@/common/bus'
import { messageOf } from '@/common/request'
import { $storage } from '@/common/storage'
import { $navigateTo, $toast } from '@/common/ui'
import type { Query } from '@/platform/address'
import { loadPatiently } from '@/platform/load'
import { currentPage, isRoot, setTabs, type TabItem } from '@/platform/stack'
import { UserError } from '@/platform/userError'
import { currentCall } from '@/platform/video'
import { getTerminalId, userRecordLoaders } from './api'
import type { Role, UserInfo } from './records'
import { isStillHere, useUser } from './user'

declare module '@/common/bus' {
  interface AppEvents {
    /** Somebody signed in or took another role: the chat client follows. */
    signedIn: { id: string; role: Role }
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
    ? [
        tab('pages/tabbar/doctor', '首页', 'shouye'),
        tab('pages/doctorIM/me/patient/patient', '通讯录', 'fensi'),
        tab('pages/doctorIM/me/index', '我的', 'wode'),
      ]
    : [tab('pages/home/index', '首页', 'shouye'), tab('pages/message/index', '消息', 'xiaoxi'), tab('pages/me/index', '我的', 'wode')]

/** Starts over on the role's first tab. */
export const setRoleTabs = (role: Role) => setTabs(roleTabs(role))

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

/** Loads the role's user record; a failure is shown, and the way goes on. */
export async function loadUserRecord(userId: string, role: Role, successText?: string) {
  try {
    const record: UserInfo | null = await userRecordLoaders[role]({ id: userId, userId })
    if (!isStillHere({ id: userId, role })) return
    if (!record) throw new UserError('未获取到您的资料')
    useUser().userInfo = record
    if (successText) $toast('success', successText)
  } catch (error) {
    $toast('err', messageOf(error))
  }
}

/** Who is signed in, as the online shop knows everybody: as a customer, whatever their role. */
export async function loadCustomer(): Promise<Partial<UserInfo>> {
  const { userId, role } = useUser()
  if (role !== 'NORMAL') return userRecordLoaders.NORMAL({ id: userId, userId })
  await loadUserRecord(userId, role)
  return useUser().userInfo
}

/** After a log-in, a change of role or of the profile: the user's record, the role's tab bar, the chat. */
export async function $initAppUserData(userId: string, role: Role, successText: string) {
  // The home of an assistant differs from a doctor's, and so does what its buttons do.
  await Promise.all([loadUserRecord(userId, role, successText), role === 'DOCTOR' && useUser().loadAssistant()])
  if (!isStillHere({ id: userId, role })) return
  emit('signedIn', { id: userId, role })
  await setRoleTabs(role)
}

/** What a question tells beside its own words where the answer leads to `leaveRole`. */
export const callWarning = () => (currentCall.value ? '？正在进行的视频问诊将随之结束' : '')

/** Ends what runs in the name of the person and the role, before another takes the phone: the chat, the duty, the call. */
export async function leaveRole() {
  const { useTxIm } = await loadPatiently(() => import('./txIm'))
  useTxIm().loginOut()
  if (useUser().role === 'DOCTOR') (await loadPatiently(() => import('./diagnoseDoctor'))).useDiagnoseDoctor().leave()
  currentCall.value?.hangup()
}

/**
 * Ends the sign-in on this phone, after the server has accepted the log-out: the next person finds nothing of the former
 * one, neither records nor pages. `backTo` leads the same person back, who finds what they haven't sent.
 */
export async function endSession(backTo?: Query) {
  await leaveRole()
  useUser().leave({ returns: !!backTo })
  await setRoleTabs('NORMAL')
  await $navigateTo('/pages/user/login', backTo)
}

let renewing = false

/** The server no longer knows the sign-in: the user is led to the log-in, and from there back to the page that is open now. */
export async function renewSession() {
  const { userId } = useUser()
  const page = currentPage()
  if (renewing || !userId || !page) return
  renewing = true
  await endSession({ returnUrl: `/${page.path}`, returnQuery: page.query, returnUser: userId, type: isRoot(page) ? 'tabBar' : 'page' })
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
