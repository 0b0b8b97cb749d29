// Quick taps in one place are meant for what the first one met, not for what has come to stand there since: another page, a question,
// the next row. Such a thing takes no tap until the finger has rested and the user can have seen it, there and nowhere else.
//
// What can't be taken back wants more: nobody seals, cancels or pays by a tap that was on its way to something else. Its button is
// marked with `data-final`, which names the record that it is about where that may change under it, and takes a tap only where it has
// stood, saying the same, before the finger came down. `AppBtn` has a property for it; forms, questions and the steps of orders are
// marked already.

import { isGliding } from './motion'

/** How soon one tap of a quick row follows the other, in ms. */
const ROW = 400
/** Nobody means what has been in sight for less. */
const REACTION = 250
/** Whoever has touched the phone since then still looks at it, in ms. */
const AT_HAND = 3000
/** How far from each other they fall, in px. What is made to be tapped lies further apart. */
const REACH = 30
/** Whoever aims at a button still meets it when it moves by less, in px. */
const STEADY = 8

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
  met?: Element
  /** Whether it goes on with a row. */
  isNext: boolean
}
let pressed: Tap | undefined
let tapped: Tap | undefined
let lastTap = -Infinity
export const isAtHand = () => performance.now() - lastTap < AT_HAND

const isPartOf = (control: Element, element: Element) => control.contains(element) || element.contains(control)

/** Takes no tap that came before `until`. */
interface Held {
  until: number
}
interface Final extends Held {
  meaning: string
  area: DOMRect
  /** Where it lies in what the user scrolls. */
  home: DOMRect
  /** A bar, a dialog or another page lies above. */
  isCovered: boolean
}
/** The place of the last tap, while something else stands there. */
let held: (Place & Held) | undefined
let finals = new Map<Element, Final>()
/** Those that a finger is down on. */
let strays: Held[] = []

/** Lies over the place: an element, so that whatever looks for something to tap finds that it has to wait. */
const shield = Object.assign(document.createElement('i'), { className: 'held-place' })
let timer: ReturnType<typeof setTimeout> | undefined

function keepOff() {
  clearTimeout(timer)
  const now = performance.now()
  const isHeld = (place?: Held) => !!place && place.until > now
  shield.style.visibility = isHeld(held) ? 'visible' : ''
  for (const [button, final] of finals) button.toggleAttribute('data-held', isHeld(final))
  const next = Math.min(...[held, ...finals.values()].filter(isHeld).map(place => place!.until))
  if (next < Infinity) timer = setTimeout(keepOff, next - now)
}

function hold({ x, y }: Place, time: number) {
  held = { x, y, until: Math.max(held?.until ?? 0, performance.now() + time) }
  Object.assign(shield.style, { left: `${x - REACH}px`, top: `${y - REACH}px`, width: `${2 * REACH}px`, height: `${2 * REACH}px` })
  keepOff()
}
/** It goes on waiting for the finger to rest. */
function prolong() {
  for (const place of strays) place.until = Math.max(place.until, performance.now() + ROW)
  keepOff()
}

const allAt = ({ x, y }: Place) => document.elementsFromPoint(x, y).filter(element => element !== shield)
const foundAt = (place: Place): Element | undefined => allAt(place)[0]

/** Something changed since the last look. */
let changed = false
/** When the frame was drawn that shows what is there now; nothing while it is still to come. */
let drawnAt: number | undefined

const isAway = ({ top, bottom }: DOMRect) => top > innerHeight || bottom < 0
function isCovered(button: Element, area: DOMRect) {
  if (isAway(area)) return false
  const { x, y, width, height } = area
  return [0.5, 0.1, 0.9].every(part => {
    const found = allAt({ x: x + width / 2, y: y + height * part }).find(element => !element.closest(indicator))
    return !found || !isPartOf(button, found)
  })
}
function homeOf(button: Element, { x, y, width, height }: DOMRect) {
  const home = new DOMRect(x, y, width, height)
  for (let around = button.parentElement; around; around = around.parentElement) {
    home.x += around.scrollLeft
    home.y += around.scrollTop
  }
  return home
}
const edges = ({ left, top, right, bottom }: DOMRect) => [left, top, right, bottom]
const isSteady = (one: DOMRect, other: DOMRect) => edges(one).every((edge, side) => Math.abs(edge - edges(other)[side]) < STEADY)

/** A button as it is now. The same one in the same place, wherever the user has scrolled it, isn't new there. */
function standing(button: Element, former: Final | undefined, now: Omit<Final, 'home'>): Final {
  const isSame = former?.meaning === now.meaning
  const isStill = isSame && isSteady(former.area, now.area)
  // Where it stood first counts: many small moves make a large one.
  if (isStill && (now.isCovered || !former.isCovered)) return { ...former, isCovered: now.isCovered }
  // Asked only of what has moved: a list may have a thousand of them.
  const home = homeOf(button, now.area)
  return isSame && !isStill && isSteady(former.home, home) ? { ...now, home: former.home, until: former.until } : { ...now, home }
}

function lookAtFinals() {
  const seenAt = (drawnAt ?? performance.now()) + REACTION
  // Those of a covered page count as new once it is seen again: a long list below costs nothing.
  const [former, buttons] = [finals, document.querySelectorAll<HTMLElement>('[data-final]:not([inert] *)')]
  finals = new Map()
  // Those that are held back couldn't be found.
  for (const button of former.keys()) button.removeAttribute('data-held')
  for (const button of buttons) {
    const area = button.getBoundingClientRect()
    const now = { area, isCovered: isCovered(button, area), meaning: `${button.dataset.final} ${button.textContent}`, until: isAway(area) ? 0 : seenAt }
    finals.set(button, standing(button, former.get(button), now))
  }
  keepOff()
}

/** The buttons that a tap meets, also while the browser doesn't find them. */
function finalsAt({ x, y }: Place, element: Element) {
  const isMet = (button: Element) => {
    const { left, top, right, bottom } = button.getBoundingClientRect()
    return button.contains(element) || (x >= left && x <= right && y >= top && y <= bottom)
  }
  return [...finals].flatMap(([button, final]) => (!final.isCovered && isMet(button) ? final : []))
}

/** Holds the place of the last tap once it shows something else than at the last look, and that of each new button that can't be taken back. */
function look() {
  changed = false
  lookAtFinals()
  if (!tapped) return
  const found = foundAt(tapped)
  if (!found || found === tapped.met || found.closest(indicator)) return
  tapped.met = found
  if (!tapped.control.contains(found)) hold(tapped, Math.max(REACTION, lastTap + ROW - performance.now()))
}

/** Once a frame is drawn, a look costs next to nothing. */
const drawn = () =>
  new Promise(resolve =>
    requestAnimationFrame(time => {
      drawnAt = time
      setTimeout(resolve)
    }),
  )

let restlessUntil = 0
let following = false

/** What changes may go on moving for a while. */
async function follow() {
  changed = true
  drawnAt = undefined
  restlessUntil = performance.now() + ROW
  if (following) return
  following = true
  do {
    await drawn()
    look()
  } while (performance.now() < restlessUntil)
  following = false
}
const changes = new MutationObserver(follow)

/** What the user has moved there is meant by the next tap. */
const forget = () => void (pressed = tapped = undefined)
/** The finger has pushed what lies below it, and it may still be on its way. */
let isSwiped = false
const swipe = () => void (isSwiped = true)
/** The app scrolls, too; and a list that has just grown shorter does so by itself. */
function scroll() {
  if (isGliding() || (!drawnAt && !isSwiped)) return void follow()
  forget()
}

function press({ clientX: x, clientY: y, target, timeStamp }: PointerEvent) {
  isSwiped = false
  // A tap may come before the frame that shows the change.
  if (changed) look()
  // For a finger the browser takes a small control nearby, which doesn't lie where it came down.
  const met = foundAt({ x, y })
  const element = target === shield ? met! : (target as Element)
  const isNext = timeStamp - lastTap < ROW && isNear({ x, y }, tapped)
  if (isNext && !isPartOf(tapped!.control, element)) hold(tapped!, ROW)
  // A busy phone hands over late what was tapped in time.
  strays = [...(held && isNear({ x, y }, held) ? [held] : []), ...finalsAt({ x, y }, element)].filter(({ until }) => timeStamp < until)
  if (strays.length) return prolong()
  keepOff()
  if (element.closest(indicator)) return
  forget()
  pressed = { x, y, control: element.closest(controls) ?? element, met, isNext }
}

/** A swipe isn't a tap, nor is what drags a map. */
function release({ clientX, clientY }: PointerEvent) {
  lastTap = performance.now()
  if (strays.length) return prolong()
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
  if (!event.detail || (!strays.length && (!isNext || isPartOf(control!, target)))) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** Lets each tap count once, and none that was meant for something else. */
export function countTapsOnce() {
  document.documentElement.append(shield)
  document.addEventListener('pointerdown', press, true)
  document.addEventListener('pointerup', release, true)
  document.addEventListener('click', click, true)
  document.addEventListener('pointercancel', swipe, true)
  document.addEventListener('wheel', swipe, { capture: true, passive: true })
  document.addEventListener('scroll', scroll, { capture: true, passive: true })
  // Pictures and the keyboard move what stands around them.
  document.addEventListener('load', follow, true)
  addEventListener('resize', follow)
  changes.observe(document.body, { subtree: true, childList: true, characterData: true, attributeFilter: ['class', 'style', 'inert', 'data-final'] })
}
