import { alert } from './notices'

export interface OutsideCall {
  kind: 'dial' | 'browser' | 'miniProgram' | 'share' | 'pay' | 'app' | 'install' | 'settings'
  detail: Record<string, unknown>
}

/** Which apps this phone has. A browser can't tell, so all of them count as there. */
export const installedApps = { weixin: true, baiduMap: true, amap: true }

/** What the app asked the phone to do outside of it. Tests read it at `window.outsideCalls`. */
export const outsideCalls: OutsideCall[] = []
if (typeof window !== 'undefined') Object.assign(window, { outsideCalls, installedApps })

/** Records a call that a browser cannot carry out, and shows what a phone would do now. */
export function leaveApp(kind: OutsideCall['kind'], detail: Record<string, unknown>, description: string) {
  outsideCalls.push({ kind, detail })
  return alert(description, { title: '将离开本应用', confirmText: '知道了' })
}

/** Opens a web address in the phone's browser, once the user has seen where it leads. */
export async function openBrowser(address: string) {
  if ((await leaveApp('browser', { address }, `在浏览器中打开：${address}`)) === 'confirm') window.open(address, '_blank', 'noopener')
}
