import { formatAddress, type Query } from '@/platform/address'
import { loading, toast, type Toast } from '@/platform/notices'
import { back, open, replace, switchTab, tabs } from '@/platform/stack'
import { baseRoot } from './settings'

// What every page calls: moving between pages, notices, file addresses.

export const hideKeyboard = () => document.activeElement instanceof HTMLElement && document.activeElement.blur()

const moving =
  <A extends unknown[], R>(move: (...args: A) => R) =>
  (...args: A): R => {
    hideKeyboard()
    return move(...args)
  }

/** Opens a page above this one. The query's records travel in memory, not in the address. */
export const $navigateTo = moving((path: string, query?: Query) => open(path, query))
/** Opens a page in the place of this one. */
export const $redirectTo = moving((path: string, query?: Query) => replace(path, query))
export const $switchTab = moving((path: string, query?: Query) => switchTab(formatAddress(path, query)))
/** Shows the first tab of the user's role. */
export const $toHome = moving(() => switchTab(`/${tabs.items[0].pagePath}`))
export const $back = moving((pages?: number) => back(pages))

export const $simpleToast = (text: string, position: Toast['position'] = 'bottom', duration = 2000) => toast(text, { position, duration })

const pictures = { warn: 'warning', err: 'error', success: 'icon-success-bg-main', loading: 'icon-loading-bg-main' }

export const $toast = (kind: keyof typeof pictures, text: string, duration = 2000) =>
  toast(text, { position: 'middle', picture: `/static/imgs/${pictures[kind]}.png`, duration })

const holders: (() => void)[] = []

/** Every call holds the one loading indicator until its own `$hideLoading`. */
export const $showLoading = (title = '请稍候', mask = true) => void holders.push(loading(title, mask))
export const $hideLoading = (delay = 0) => void setTimeout(() => holders.shift()?.(), delay)

/** The complete address of a stored file or a picture of the app. */
export const $getFileByValue = (path?: string | null) => (!path || /^(https?|data|blob):/.test(path) ? (path ?? '') : `${path.startsWith('/static/') ? '' : baseRoot}${path}`)
