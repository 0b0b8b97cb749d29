import { emit, on } from '@/common/bus'
import { MessageType } from '@/common/push'
import { deepLinkPrefix } from '@/common/settings'
import { pastedText } from '@/platform/device'
import { loadPatiently } from '@/platform/load'
import { untilDrawn } from '@/platform/pieces'
import { fetchTabs, open, startPages } from '@/platform/stack'
import { formerWords } from '@/platform/storage'
import { findPage } from './features'
import { takeOver, waitingIn } from './store'
import { useDicts } from './store/dict'
import { followOtherTabs } from './store/otherTabs'
import { $getTerminalId, followUser, readWho, renewSession, roleTabs } from './store/session'
import { useUser } from './store/user'

/** Opens the page of a deep link; answers whether the text held one. */
export async function openUrl(text: string) {
  const address = text.split(deepLinkPrefix)[1]
  if (address) await open(address)
  return !!address
}

/** Each time the app comes to the front: a link in the clipboard is followed, the chat signs in again, and what other phones have changed of the user is learnt. */
async function comeToFront() {
  const user = useUser()
  if (user.userId) emit('signedIn', user.who)
  if (await openUrl(await pastedText())) await navigator.clipboard.writeText('')
  await untilDrawn()
  // Without a network nobody is warned of what the app asks by itself.
  if (user.isKnown && navigator.onLine) readWho({ anew: true }).catch(() => {})
}

/** Loads a part of the app for a signed-in doctor or pharmacist. */
const forDoctors = <T>(part: () => Promise<T>, begin: (loaded: T) => unknown) =>
  on('userKnown', async ({ role }) => {
    if (role !== 'DOCTOR') return
    await untilDrawn()
    begin(await loadPatiently(part))
  })

/** Leads to the first page, which `show` brings onto the screen, then begins what goes on beside the pages. */
export async function start(show: () => Promise<void>) {
  takeOver()
  const user = useUser()
  on('signedIn', async who => {
    const [{ followMessages }, { useTxIm }] = await Promise.all([loadPatiently(() => import('./store/messages')), loadPatiently(() => import('./store/txIm'))])
    followMessages()
    void useTxIm().initTxSig(who)
  })
  // Chat messages that were on their way when the app ended.
  on('signedIn', async () => {
    if (waitingIn<{ items: unknown[] }>('outgoing')?.items.length) (await loadPatiently(() => import('./features/chat/outgoing'))).resume()
  })
  // Consultations whose outcome a shop still waits for, and those of its other phones, once a doctor writes there.
  const loadAwaited = () => loadPatiently(() => import('./features/counter/awaited'))
  on('signedIn', async () => {
    if (Object.keys(waitingIn<{ tasks: object }>('awaited')?.tasks ?? {}).length) (await loadAwaited()).useAwaited().catchUp()
  })
  on('vzWebScoketUpdate', async ({ cmd, content: { cid } }) => {
    if (cid && Number(cmd) === MessageType.chatLine && user.role !== 'DOCTOR') (await loadAwaited()).useAwaited().meet(cid)
  })
  on('signedIn', followUser)
  on('signedIn', async () => formerWords().length && (await loadPatiently(() => import('./common/formerWords'))).showFormerWords())
  on('sessionEnded', renewSession)
  forDoctors(
    () => import('./store/diagnoseDoctor'),
    ({ useDiagnoseDoctor }) => useDiagnoseDoctor().start(),
  )
  forDoctors(
    () => import('./features/doctors/forWhom'),
    ({ followServed }) => followServed(),
  )
  forDoctors(
    () => import('./store/seal'),
    ({ init }) => init(),
  )
  forDoctors(
    () => import('./store/betterSocket'),
    ({ followDuty }) => followDuty(),
  )
  followOtherTabs()
  await startPages(
    {
      find: findPage,
      owner: () => (user.userId ? `${user.userId} ${user.role}` : ''),
      redirect: (path, query, options) => (options.signIn && !user.userId ? { address: '/pages/user/login', query: { returnUrl: `/${path}`, returnQuery: query } } : undefined),
    },
    roleTabs(user.role),
    // The home is of no use to a stranger.
    user.userId ? undefined : '/pages/user/login',
  )
  await show()
  document.addEventListener('visibilitychange', () => document.visibilityState === 'visible' && comeToFront())
  await comeToFront()
  void $getTerminalId()
  await untilDrawn()
  await fetchTabs()
  await useDicts().init()
  ;(await loadPatiently(() => import('@/platform/phoneFiles'))).keepApp()
}
