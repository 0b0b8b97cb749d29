import { isUnanswered, messageOf } from '@/common/request'
import { hotlines } from '@/common/settings'
import { $navigateTo, $simpleToast, openAddress } from '@/common/ui'
import { openGuestbook } from '@/platform/chat'
import { dial } from '@/platform/device'
import { loading } from '@/platform/notices'
import { actionSheet } from '@/platform/ownQuestions'
import { installedApps, leaveApp } from '@/platform/outside'
import { whileHere } from '@/platform/page'
import { UserError } from '@/platform/userError'
import { pharmacistBoard } from '@/store/chats'
import { $checkLogin } from '@/store/session'
import type { BoundPharmacist, ServiceLink } from '@/store/records'
import { isStillHere, useUser } from '@/store/user'
import { drugAddress, IMUrl } from './addresses'
import { getUserBingDoctor } from './api'

// The entries that lead out of a page: into another page, the web, a mini program, a call, the user's pharmacist.

/** Opens an entry, after the log-in when it needs one. */
export async function $subAppClick(link: ServiceLink) {
  if (link.loginCheckFlag !== '1' || (await isSignedIn())) return $serverLink(link)
  $simpleToast('请登录')
  return $navigateTo('/pages/user/login')
}

const isSignedIn = () =>
  $checkLogin().then(
    () => true,
    () => false,
  )

export async function $serverLink({ id, resourceAccessType, resourceUrl = '', miniProOriginId = '', drugName }: ServiceLink) {
  switch (resourceAccessType) {
    case 'Telephone':
      return $telephone()
    case 'Vitanest':
      return openAddress(resourceUrl)
    case 'Web':
      return $navigateTo('/pages/web-view/newweb', { linkUrl: resourceUrl })
    case 'MiniProgram':
      if (installedApps.weixin) return $launchMiniProgram(miniProOriginId, resourceUrl)
      return $simpleToast('该服务由微信小程序提供，请先安装微信')
    case 'IMYunSuiFang':
      return $IMYunSuiFang(id, drugName)
    default:
      return $simpleToast('敬请期待')
  }
}

/** Offers the hotline's numbers and dials the chosen one. */
export async function $telephone() {
  const chosen = await actionSheet(hotlines, '药事热线')
  if (chosen) await dial(chosen)
}

export const $launchMiniProgram = (originId: string, path: string) => leaveApp('miniProgram', { originId, path }, '打开微信小程序')

/** Asks a pharmacist of the partner's follow-up site, about a drug when one is given. */
export const $IMYunSuiFang = (drugId?: string, drugName?: string) =>
  $navigateTo('/pages/web-view/newweb', {
    linkUrl: IMUrl({ mobileNo: useUser().userInfo.mobilePhone, drugName, drugUrl: drugId && drugAddress(drugId) }),
  })

/** The signed-in user's own pharmacist; while nobody answers, as the app last knew. */
export function $getPhInfo() {
  const { phInfo } = useUser()
  return askForPharmacist().catch(error => {
    if (phInfo && isUnanswered(error)) return phInfo
    throw error
  })
}

/** The same, as the server has it now alone: what concerns drugs and wishes must not reach a former one. */
export async function askForPharmacist(): Promise<BoundPharmacist> {
  const user = useUser()
  const { who } = user
  const found = await getUserBingDoctor({ id: user.userId })
  if (!found?.doctorUserId) throw new UserError('您还没有专属药师')
  if (isStillHere(who)) user.phInfo = found as BoundPharmacist
  return found as BoundPharmacist
}

/** Opens the board of the user's own pharmacist, or says why it can't. Nothing happens once the user has gone on, or somebody else has taken the phone. */
export async function $linkPhIM(show = openGuestbook, find = $getPhInfo) {
  const { who } = useUser()
  const isHere = whileHere()
  const done = loading('', false)
  try {
    const pharmacist = await find().finally(done)
    return isStillHere(who) && isHere() && (await show(pharmacistBoard(pharmacist)))
  } catch (error) {
    if (isStillHere(who)) $simpleToast(messageOf(error))
    return false
  }
}
