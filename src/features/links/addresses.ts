import { baseRoot, bookingUrl, broadcastsOfChain, followUpSite, followUpTenant, liveSite, productionRoot, shareDrugUrl } from '@/common/settings'
import { formatAddress, webAddress } from '@/platform/address'
import type { UserInfo } from '@/store/records'

// The addresses of the web sites that the app shows, with what each of them is told about the user.

type Visitor = Partial<UserInfo> | null

/** One live broadcast, or without an id the site's list. */
export function liveAddress({ id, businessSysCode }: { id?: string; businessSysCode?: string }, user: Visitor) {
  const visitor = user?.id ? { userId: user.id, userName: user.userName, mobilePhone: user.mobilePhone, iso: 1 } : {}
  const visit = { visitSource: 'HEALTH_APP', ...visitor }
  return id ? formatAddress(`${liveSite}#/pages/mkbs/live`, { id, C: businessSysCode, ...visit }) : formatAddress(liveSite, { C: broadcastsOfChain, ...visit })
}

export const bookingAddress = (user: Visitor) => formatAddress(bookingUrl, { mobilePhone: user?.mobilePhone ?? '' })

const followUpPage = `${followUpSite}/hug-web/c/user/${followUpTenant}/1003`

export const followUpAddress = (mobileNo = '') => formatAddress(followUpPage, { urlType: 7, mobileNo })

/** The follow-up site's chat with a pharmacist, about a drug when there is one. */
export const IMUrl = ({ mobileNo = '', drugName = '', drugUrl = '' }) => formatAddress(followUpPage, { urlType: 8, mobileNo, msgTitle: drugName, msgUrl: drugUrl })

/** The sites that the app knows, by the beginning of their addresses. */
const siteNames = [
  [`${followUpPage}?urlType=8`, '药师咨询'],
  [followUpPage, '用药随访'],
  [liveSite, '名医讲堂'],
]

/**
 * What the title bar says of a web page, so that nobody takes one from elsewhere for the app's own. Of a long name the end
 * counts: what stands before it anybody can choose.
 */
export function siteTitle(address = '', otherwise = '澄禾健康') {
  const { host, href, origin } = new URL(webAddress(address) || location.origin)
  const known = siteNames.find(([start]) => href.startsWith(webAddress(start)))
  if (known) return known[1]
  const isOwn = ['/', baseRoot, productionRoot, followUpSite].some(site => new URL(site, location.origin).origin === origin)
  return isOwn ? otherwise : `外部网页 ${host.length > 20 ? `…${host.slice(-20)}` : host}`
}

/** The page of a drug that everybody may open. */
export const drugAddress = (drugId: string) => webAddress(`${shareDrugUrl}#/?id=${encodeURIComponent(drugId)}`)
