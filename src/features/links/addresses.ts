import { baseRoot, bookingUrl, followUpSite, followUpTenant, liveSite, productionRoot, shareDrugUrl } from '@/common/settings'
import { BROADCASTS_OF_CHAIN } from '@/features/articles/records'
import { formatAddress, webAddress } from '@/platform/address'
import type { UserInfo } from '@/store/user'

// The addresses of the web sites that the app shows, with what each of them is told about the user.

/** Where a page from elsewhere comes from, which its title bar tells; empty for the chain's own pages. */
export function foreignHost(text?: string) {
  const address = webAddress(text)
  if (!address) return ''
  const { origin, host } = new URL(address)
  return ['', baseRoot, productionRoot].some(root => new URL(root, location.origin).origin === origin) ? '' : host
}

type Visitor = Partial<UserInfo> | null

/** One live broadcast, or without an id the site's list. */
export function liveAddress({ id, businessSysCode }: { id?: string; businessSysCode?: string }, user: Visitor) {
  const visitor = user?.id ? { userId: user.id, userName: user.userName, mobilePhone: user.mobilePhone, iso: 1 } : {}
  const visit = { visitSource: 'HEALTH_APP', ...visitor }
  return id ? formatAddress(`${liveSite}#/pages/mkbs/live`, { id, C: businessSysCode, ...visit }) : formatAddress(liveSite, { C: BROADCASTS_OF_CHAIN, ...visit })
}

export const bookingAddress = (user: Visitor) => formatAddress(bookingUrl, { mobilePhone: user?.mobilePhone ?? '' })

const followUpPage = `${followUpSite}/hug-web/c/user/${followUpTenant}/1003`

export const followUpAddress = (mobileNo = '') => formatAddress(followUpPage, { urlType: 7, mobileNo })

/** The follow-up site's chat with a pharmacist, about a drug when there is one. */
export const IMUrl = ({ mobileNo = '', drugName = '', drugUrl = '' }) =>
  formatAddress(followUpPage, { urlType: 8, mobileNo, msgTitle: drugName, msgUrl: drugUrl })

/** The page of a drug that everybody may open. */
export const drugAddress = (drugId: string) => webAddress(`${shareDrugUrl}#/?id=${encodeURIComponent(drugId)}`)
