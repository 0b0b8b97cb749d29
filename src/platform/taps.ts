// Quick taps in one place are meant for what the first one met, not for what has come to stand there since: another page, a question,
// the next row. Such a thing takes no tap until the finger has rested and the user can have seen it, there and nowhere else.

import { isGliding } from './motion'

/** How soon one tap of a quick row follows the other, in ms. */
const ROW = 400
/** Nobody means what has been in sight for less. */
const REACTION = 250
/** Whoever has touched the phone since then still looks at it, in ms. */
const AT_HAND = 3000
/** How far from each other they fall, in px. What is made to be tapped lies further apart. */
const REACH = 30

const controls = 'a, button, input, textarea, select, label, [role=button], [role=checkbox], [role=radio], [role=switch], [role=option]'
/** Takes all taps itself while a request runs. */
const indicator = '[role=status][aria-busy]'

interface Place {
  x: number
  y: number
}
const isNear = (one: Place, other?: Place) => !!other && Math.abs(one.x - other.x) < REACH && Math.abs(one.y - other.y) < REACH

interface Tap extends Place {
  /** What it was meant for. */
  control: Element
  /** What was found there last. */
  met: Element
  /** Whether it goes on with a row. */
  isNext: boolean
}
let pressed: Tap | undefined
let tapped: Tap | undefined
let lastTap = -Infinity
export const isAtHand = () => performance.now() - lastTap < AT_HAND

const isPartOf = (control: Element, element: Element) => control.contains(element) || element.contains(control)

/** Lies over the place: an element, so that whatever looks for something to tap finds that it has to wait. */
const shield = Object.assign(document.createElement('i'), { className: 'held-place' })
let held: (Place & { until: number }) | undefined
let timer: ReturnType<typeof setTimeout> | undefined
/** Whether the finger is down there. */
let isStray = false

function hold({ x, y }: Place, time: number) {
  const now = performance.now()
  held = { x, y, until: Math.max(held?.until ?? 0, now + time) }
  Object.assign(shield.style, { left: `${x - REACH}px`, top: `${y - REACH}px`, width: `${2 * REACH}px`, height: `${2 * REACH}px`, visibility: 'visible' })
  clearTimeout(timer)
  timer = setTimeout(() => (shield.style.visibility = ''), held.until - now)
}

/** Something changed since the last look. */
let changed = false

/** Holds the place once it shows something else than at the last look. */
function look() {
  changed = false
  if (!tapped) return
  const found = document.elementsFromPoint(tapped.x, tapped.y).find(element => element !== shield)
  if (!found || found === tapped.met || found.closest(indicator)) return
  tapped.met = found
  if (!tapped.control.contains(found)) hold(tapped, Math.max(REACTION, lastTap + ROW - performance.now()))
}

/** Once a frame is drawn, a look costs next to nothing. */
const drawn = () => new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))

let restlessUntil = 0
let following = false

/** What changes may go on moving for a while. */
async function follow() {
  changed = true
  restlessUntil = performance.now() + ROW
  if (following) return
  following = true
  do {
    await drawn()
    look()
  } while (tapped && performance.now() < restlessUntil)
  following = false
}
const changes = new MutationObserver(follow)

/** What the user has moved there is meant by the next tap. */
const forget = () => void (pressed = tapped = undefined)
const scroll = () => void (isGliding() ? follow() : forget())

function press({ clientX: x, clientY: y, target, timeStamp }: PointerEvent) {
  // A tap may come before the frame that shows the change.
  if (changed) look()
  const element = target as Element
  const isNext = timeStamp - lastTap < ROW && isNear({ x, y }, tapped)
  if (isNext && !isPartOf(tapped!.control, element)) hold(tapped!, ROW)
  // A busy phone hands over late what was tapped in time.
  isStray = !!held && timeStamp < held.until && isNear({ x, y }, held)
  if (isStray) return hold(held!, ROW)
  if (element.closest(indicator)) return
  forget()
  pressed = { x, y, control: element.closest(controls) ?? element, met: element, isNext }
  changes.observe(document.body, { subtree: true, childList: true, attributeFilter: ['class', 'style', 'inert'] })
}

/** A swipe isn't a tap, nor is what drags a map. */
function release({ clientX, clientY }: PointerEvent) {
  lastTap = performance.now()
  if (isStray) return hold(held!, ROW)
  if (!pressed || Math.hypot(clientX - pressed.x, clientY - pressed.y) > 20) return
  tapped = pressed
  // What came while the finger was down isn't meant either.
  look()
  void follow()
}

/** What slides waits for no frame: the browser may find the next thing below a finger that came down on this one. */
function click(event: MouseEvent) {
  const { control, isNext } = pressed ?? {}
  const target = event.target as Element
  pressed = undefined
  if (!isNext || !event.detail || isPartOf(control!, target)) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** Lets each tap count once. */
export function countTapsOnce() {
  document.documentElement.append(shield)
  document.addEventListener('pointerdown', press, true)
  document.addEventListener('pointerup', release, true)
  document.addEventListener('click', click, true)
  document.addEventListener('scroll', scroll, { capture: true, passive: true })
}
