import { formatAddress } from './address'
import { $simpleToast } from './notices'
import { leaveApp, outsideCalls } from './outside'
import type { PageLink } from './pages'

type SystemName = 'android' | 'ios' | ''

export interface SystemInfo {
  platform: SystemName
  system: string
  model: string
  statusBarHeight: number
  windowWidth: number
  windowHeight: number
  pixelRatio: number
}

export function systemInfo(): SystemInfo {
  const agent = navigator.userAgent
  const platform: SystemName = /android/i.test(agent) ? 'android' : /iphone|ipad|ipod/i.test(agent) ? 'ios' : ''
  return {
    platform,
    system: agent.match(/(Android|OS) ([\d._]+)/)?.[2].replaceAll('_', '.') ?? '',
    model: agent.match(/\(([^)]+)\)/)?.[1] ?? '',
    statusBarHeight: 0,
    windowWidth: document.body.clientWidth,
    windowHeight: innerHeight,
    pixelRatio: devicePixelRatio,
  }
}

/** Places a call. A phone opens its dialler; elsewhere the number is shown. */
export async function dial(number: string) {
  if (!systemInfo().platform) return void (await leaveApp('dial', { number }, `拨打电话：${number}`))
  outsideCalls.push({ kind: 'dial', detail: { number } })
  location.href = `tel:${number}`
}

/** Answers whether the text is in the clipboard, which a browser may refuse. */
export async function copyText(text: string) {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    $simpleToast('复制失败，请手动输入')
    return false
  }
}

/** The clipboard's text; empty when it can't be read. */
export async function pastedText() {
  try {
    return (await navigator.permissions.query({ name: 'clipboard-read' as PermissionName })).state === 'granted' ? await navigator.clipboard.readText() : ''
  } catch {
    return ''
  }
}

/** Keeps the screen on while a page needs it; answers how to let it go. Whenever the app goes away the phone lets go by itself. */
export function keepScreenOn() {
  let lock: Promise<WakeLockSentinel | undefined> | undefined
  const hold = () => {
    if (document.visibilityState === 'visible') lock = navigator.wakeLock?.request('screen').catch(() => undefined)
  }
  hold()
  document.addEventListener('visibilitychange', hold)
  return () => {
    document.removeEventListener('visibilitychange', hold)
    void lock?.then(held => held?.release())
  }
}

let speaker: HTMLAudioElement | undefined
let sounds = 0

/** Phones let an element sound only once a tap has started it. So one makes all the sounds, and the first tap starts it. */
export function readySound() {
  speaker = new Audio()
  addEventListener('click', () => void speaker?.play().catch(() => {}), { once: true, capture: true })
}

/** Plays a sound in place of a former one, once or until stopped; answers how to stop it. */
export function playSound(address: string, { loop = false } = {}) {
  const sound = (speaker ??= new Audio())
  const number = ++sounds
  Object.assign(sound, { src: address, loop })
  sound.play().catch(() => {})
  return () => {
    if (number !== sounds) return
    // Emptied, so that a tap that comes first now starts nothing.
    sound.removeAttribute('src')
    sound.load()
  }
}

/** Asks whether the app may send notices. Phones allow the question only within a tap; ask where the user begins to wait. */
export function allowNotices() {
  if ('Notification' in window && Notification.permission === 'default') void Notification.requestPermission()
}

let openNoticed = (_address: string): unknown => undefined

/** The app's worker shows notices where the page itself may not, and hands their taps back; see `src/worker.ts`. */
export function hearNotices(open: typeof openNoticed) {
  openNoticed = open
  navigator.serviceWorker?.addEventListener('message', ({ data }: MessageEvent<{ tapped?: string }>) => data.tapped && open(data.tapped))
}

/** A notice of the app itself in the phone's notice list, and where its tap leads, also once the app has been closed. It takes the place of a former one with the same text. */
export async function localNotice(text: string, link?: PageLink) {
  if (!('Notification' in window) || Notification.permission !== 'granted') return
  const address = link && formatAddress(link[0], link[1])
  const look = { body: text, tag: text, icon: '/static/imgs/logo.png', data: address }
  const worker = await navigator.serviceWorker?.getRegistration()
  if (worker?.active) return worker.showNotification('澄禾健康', look)
  const notice = new Notification('澄禾健康', look)
  pageNotices.push(notice)
  notice.onclick = () => {
    window.focus()
    if (address) openNoticed(address)
  }
}

/** Notices that the worker didn't show. */
const pageNotices: Notification[] = []

/** Clears the notice list: what stands there was for somebody who has left the phone. */
export async function dropNotices() {
  const worker = await navigator.serviceWorker?.getRegistration()
  for (const notice of [...pageNotices.splice(0), ...((await worker?.getNotifications()) ?? [])]) notice.close()
}
