import { forgetKept } from './keptApp'
import { onNetworkChange } from './network'
import { toast } from './notices'
import { pause } from './pause'

// Code is loaded when it is needed. A phone may have no network just then, or the server a newer version.

/** After how many ms a part that couldn't be had is asked for again. */
const PAUSES = [300, 900, 1800]
const LONGEST_PAUSE = 5000

/** A part that the user waits for. Nothing when it couldn't be had; the user has been told. */
export async function load<T>(part: () => Promise<T>): Promise<T | undefined> {
  for (const wait of [...PAUSES, 0]) {
    try {
      return await part()
    } catch (error) {
      console.warn(error)
      await renewIfReplaced()
      if (wait) await networkOr(wait)
    }
  }
  toast('打开失败，请检查网络后重试')
  return undefined
}

/** A part that the app needs by itself: it is asked for until it is there. */
export async function loadPatiently<T>(part: () => Promise<T>): Promise<T> {
  for (let attempt = 0; ; attempt++) {
    try {
      return await part()
    } catch (error) {
      console.warn(error)
      await renewIfReplaced()
      await networkOr(PAUSES[attempt] ?? LONGEST_PAUSE)
    }
  }
}

/** Waits for a while, or until the network is back. */
function networkOr(time: number) {
  const back = new Promise<void>(resolve => {
    const stop = onNetworkChange(connected => {
      if (connected) resolve()
    })
    setTimeout(stop, time)
  })
  return Promise.race([back, pause(time)])
}

const entry = () => document.querySelector('script[type=module][src]')?.getAttribute('src') ?? ''

/** After a new version the former one's files are gone. The app starts again in place; its open pages survive that. */
async function renewIfReplaced() {
  const served = await fetch('/', { cache: 'no-store' }).then(
    reply => (reply.ok ? reply.text() : ''),
    () => '',
  )
  if (!served || served.includes(entry())) return
  await forgetKept()
  location.reload()
  await new Promise(() => {})
}
