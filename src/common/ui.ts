import { $simpleToast, loading } from '@/platform/notices'
import type { Address, Asked, PageLink, PlainAddress } from '@/platform/pages'
import { open, switchTab, tabs } from '@/platform/stack'
import { baseRoot } from './settings'

// What every page calls: moving between pages, notices, file addresses.

export const hideKeyboard = () => document.activeElement instanceof HTMLElement && document.activeElement.blur()

/** Opens a page above the others, at a tap. After an answer a page uses its own `open`: the user may have gone on. */
export const $navigateTo = <To extends Address>(to: To, ...[query]: Asked<To>) => openAddress(to, query)
/** Opens a page that somebody else chose. */
export const openLink = ([to, query]: PageLink) => openAddress(to, query)
/** Opens a page by an address that a server, a code or a link names. */
export function openAddress(address: string, query?: object) {
  hideKeyboard()
  return open(address, query)
}

export function $switchTab(path: PlainAddress) {
  hideKeyboard()
  return switchTab(path)
}
/** Shows the first tab of the user's role. */
export const $toHome = () => switchTab(`/${tabs.items[0].pagePath}`)

export { $simpleToast }

const pictures = { err: 'error', success: 'icon-success-bg-main' }

export const $toast = (kind: keyof typeof pictures, text: string) => $simpleToast(text, 'middle', 2000, `/static/imgs/${pictures[kind]}.png`)

const holders: (() => void)[] = []

/** Every call holds the one loading indicator until its own `$hideLoading`. */
export const $showLoading = (title = '请稍候', mask = true) => void holders.push(loading(title, mask))
export const $hideLoading = (delay = 0) => void setTimeout(() => holders.shift()?.(), delay)

/** The complete address of a stored file or a picture of the app. */
export const $getFileByValue = (path?: string | null) => (!path || /^(https?|data|blob):/.test(path) ? (path ?? '') : `${path.startsWith('/static/') ? '' : baseRoot}${path}`)
