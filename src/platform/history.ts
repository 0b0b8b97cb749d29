import { pause } from './pause'

interface Follower {
  /** How many back steps the app still knows. */
  depth: () => number
  address: () => string
  userBack: () => void
  /** An address typed by hand, or followed from outside. */
  typed: (address: string) => Promise<unknown>
}

/** A closed page is often followed by another one: the history then needn't move, and no step of the user's is missed. */
const REST = 150

/** Where the app's mark puts an entry of the browser's history; nothing for an address typed by hand. */
const positionIn = (state: unknown) => (state as { position?: number } | null)?.position

/** Embedded web pages put entries of their own between ours; the browser's list of ours leads past them. */
function travel(steps: number) {
  const { navigation } = window
  const target = navigation?.entries()[navigation.currentEntry!.index + steps]
  if (!target) return history.go(steps)
  // A reload in the middle ends the move, which both of its promises tell.
  const { committed, finished } = navigation.traverseTo(target.key)
  for (const outcome of [committed, finished]) outcome?.catch(() => {})
}

let followed = Promise.resolve()
/** Settles once the browser stands where the app is. */
export const historyFollowed = () => followed
// Tests step back once it stands still: theirs would be lost in a step that it makes at that moment.
Object.assign(globalThis, { historyFollowed })

/**
 * The page stack is the truth; the browser's history follows it, one entry a page or panel. So the phone's back key
 * works, while a step that the app makes never looks like one of the user's.
 */
export function followHistory({ depth, address, userBack, typed }: Follower) {
  let position = 0
  /** From where the user has just stepped back. */
  let left = 0
  let moved: (() => void) | undefined
  /** Where the step leads that the app itself makes. */
  let aim = 0
  let following = false

  /** Answers whether the app has been here before, as after a reload. */
  function listen() {
    const known = positionIn(history.state)
    position = known ?? 0
    // Marked, so that a step back to here is told from an address typed by hand.
    history.replaceState({ position }, '')
    // What the event says is true; `history.state` may be that of an embedded page's step.
    window.addEventListener('popstate', async ({ state }) => {
      const reached = positionIn(state)
      // The browser may still report an address from before the start.
      if (reached === position) return
      if (reached === undefined) {
        position++
        history.replaceState({ position }, '')
        moved?.()
        await typed(location.hash.slice(1))
        return follow()
      }
      const own = !!moved
      const from = own ? aim : position
      position = reached
      moved?.()
      // A step of the user's may join the app's own, and lead past its aim.
      if (reached < from) {
        left = from
        userBack()
      } else if (!own) follow()
    })
    return known !== undefined
  }

  /** Moves the browser; one that doesn't move, since something else came in between, is asked where it is. */
  async function step(distance: number) {
    const arrived = new Promise<boolean>(resolve => (moved = () => resolve(true)))
    aim = position + distance
    travel(distance)
    if (!(await Promise.race([arrived, pause(1000)]))) position = positionIn(history.state) ?? position
    moved = undefined
  }

  async function catchUp() {
    following = true
    await Promise.resolve()
    if (depth() < position) await pause(REST)
    while (position !== depth()) {
      const wanted = depth()
      // Who stays gets back the entry that they left. Any other page has one of its own: Safari takes a step back from one that came
      // without a touch, such as the log-in's at the start, for a step out of the app.
      if (wanted < position || wanted <= left) {
        await step(wanted - position)
      } else {
        position++
        history.pushState({ position }, '', address())
      }
    }
    left = 0
    // An address without a mark was typed just now and is still to be reported.
    if (history.state && (location.hash !== address() || positionIn(history.state) !== position)) history.replaceState({ position }, '', address())
    following = false
  }

  function follow() {
    if (!following) followed = catchUp()
  }

  return { listen, follow }
}
