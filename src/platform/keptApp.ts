import { onNetworkChange } from './network'

// The app's own files lie on the phone. `src/worker.ts` keeps them there; this side starts it, and looks for newer ones.

const WORKER = '/worker.js'

const possible = () => import.meta.env.PROD && 'serviceWorker' in navigator

/** Brings the newest version onto the phone. The next start takes it; until then this one goes on as it is. */
export async function bringNewest() {
  if (!possible()) return
  const registration = await navigator.serviceWorker.register(WORKER)
  await registration.update()
  const { installing } = registration
  if (!installing) return
  await new Promise<void>((resolve, reject) => {
    installing.addEventListener('statechange', () => {
      if (installing.state === 'activated') resolve()
      if (installing.state === 'redundant') reject(new Error('网络中断'))
    })
  })
}

/** A server that has no such worker (an older version, or the sources while they are worked on) is followed, too. */
async function letGoIfGone() {
  const reply = await fetch(WORKER, { cache: 'no-store' })
  if (reply.status >= 500 || reply.headers.get('Content-Type')?.includes('javascript')) return
  await (await navigator.serviceWorker.getRegistration())?.unregister()
}

/** The next start takes everything from the server. */
export const forgetKept = () => window.caches?.delete('app')

async function care() {
  try {
    await bringNewest()
    const { active } = await navigator.serviceWorker.ready
    active?.postMessage(document.documentElement.dataset.version)
  } catch {
    await letGoIfGone().catch(() => {})
  }
}

/** Keeps the app on the phone from now on, and up to date there. What the network interrupts goes on when it is back. */
export function keepApp() {
  if (!possible()) return
  void care()
  onNetworkChange(connected => connected && void care())
  document.addEventListener('visibilitychange', () => document.visibilityState === 'visible' && void care())
}
