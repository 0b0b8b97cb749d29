/*
 * Tests the wake lock, local notices and sounds with small objects in place of the browser's
 * globals. Each object keeps a count or a list of what reached it, and the tests compare that. The
 * globals are set before the helper under test is called.
 */
import { expect, test, vi } from 'vitest'
import { hearNotices, keepScreenOn, localNotice, playSound } from './device'

test('the screen stays on after the app was away, until the page is left', async () => {
  const document = Object.assign(new EventTarget(), { visibilityState: 'visible' })
  let held = 0
  const release = async () => void held--
  vi.stubGlobal('document', document)
  vi.stubGlobal('navigator', { wakeLock: { request: async () => (held++, { release }) } })
  const show = (visibilityState: string) => {
    document.visibilityState = visibilityState
    document.dispatchEvent(new Event('visibilitychange'))
  }

  const letGo = keepScreenOn()
  show('hidden')
  // A browser releases the lock by itself when the page is hidden; the count has to be reset by
  // hand here.
  held = 0
  show('visible')
  expect(held).toBe(1)
  letGo()
  // `release` is async and may run after `letGo` has returned, so the count is waited for.
  await vi.waitFor(() => expect(held).toBe(0))
  show('visible')
  expect(held).toBe(0)
})

test('a notice is shown by the worker where there is one, and its tap leads to its page', async () => {
  const shown: unknown[][] = []
  const Notification = Object.assign(
    function () {
      // Chrome on Android throws this too: pages there can show notices only through a worker's
      // registration.
      throw new TypeError('Illegal constructor')
    },
    { permission: 'granted' },
  )
  const worker = Object.assign(new EventTarget(), {
    getRegistration: async () => ({ active: {}, showNotification: async (_: string, { tag, data }: NotificationOptions) => void shown.push([tag, data]) }),
  })
  vi.stubGlobal('window', { Notification })
  vi.stubGlobal('Notification', Notification)
  vi.stubGlobal('navigator', { serviceWorker: worker })
  const tapped: string[] = []
  hearNotices(address => tapped.push(address))
  await localNotice('您有一条新消息', ['/pages/drug-remind/index', { tabIndex: '1' }])
  await localNotice('您有一个新的患者等待接诊')
  const address = '/pages/drug-remind/index?tabIndex=1'
  // The text serves as the tag as well, and a notice without a page carries no address.
  expect(shown).toEqual([
    ['您有一条新消息', address],
    ['您有一个新的患者等待接诊', undefined],
  ])
  // The empty address must lead nowhere, so only one of the two messages is heard.
  for (const tapped of [address, '']) worker.dispatchEvent(Object.assign(new Event('message'), { data: { tapped } }))
  expect(tapped).toEqual([address])
})

test('one element makes all the sounds, and only the newest can be stopped', () => {
  const made: { src?: string }[] = []
  class Audio {
    src?: string
    constructor() {
      // Each new element adds itself, so the length of `made` tells whether one was used again.
      made.push(this)
    }
    play = async () => {}
    load() {}
    removeAttribute() {
      this.src = undefined
    }
  }
  vi.stubGlobal('Audio', Audio)
  const [stopRing, stopBell] = ['ring.mp3', 'bell.mp3'].map(address => playSound(address))
  stopRing()
  // The bell has taken over the element by now, so stopping the ring must leave `bell.mp3` in it.
  expect(made.map(({ src }) => src)).toEqual(['bell.mp3'])
  stopBell()
  expect(made.map(({ src }) => src)).toEqual([undefined])
})
