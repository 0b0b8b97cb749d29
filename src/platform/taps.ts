// The second of two taps was meant for what the first one met, not for what has come to stand there since: another page, a question,
// the next row. Such a thing takes no tap for a moment, there and nowhere else.

/** How soon one tap of a double one follows the other, in ms. */
const MOMENT = 400
/** How long a finger rests on the glass. */
const TOUCH = 150

const controls = 'a, button, input, textarea, select, label, [role=button], [role=checkbox], [role=radio], [role=switch], [role=option]'

/** Lies over the place: an element, so that whatever looks for something to tap finds that it has to wait. */
const shield = Object.assign(document.createElement('i'), { className: 'held-place' })

let tapped: { x: number; y: number; control: Element; met?: Element } | undefined
let timer: ReturnType<typeof setTimeout> | undefined
let heldUntil = 0
let restlessUntil = 0
let following = false

function hold(time: number) {
  const now = performance.now()
  heldUntil = Math.max(heldUntil, now + time)
  clearTimeout(timer)
  timer = setTimeout(() => shield.remove(), heldUntil - now)
}

/** Something changed since the last look. */
let changed = false

/** Holds the place once it shows something else than at the last look. */
function look() {
  changed = false
  if (!tapped) return
  const { x, y, control, met } = tapped
  const found = shield.isConnected ? document.elementsFromPoint(x, y).find(element => element !== shield) : document.elementFromPoint(x, y)
  tapped.met = found ?? undefined
  // The indicator of a request takes all taps itself.
  if (!found || found === met || control.contains(found) || found.closest('[aria-busy]')) return
  // What still moves belongs to the same change.
  hold(shield.isConnected ? TOUCH : MOMENT)
  Object.assign(shield.style, { left: `${x}px`, top: `${y}px` })
  if (!shield.isConnected) document.documentElement.append(shield)
}

/** Once a frame is drawn, a look costs next to nothing. */
const drawn = () => new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))

/** What changes may go on moving for a while. */
const changes = new MutationObserver(async () => {
  changed = true
  restlessUntil = performance.now() + MOMENT
  if (following) return
  following = true
  do {
    await drawn()
    look()
  } while (tapped && performance.now() < restlessUntil)
  following = false
})

let pressed: typeof tapped

function forget() {
  tapped = undefined
  changes.disconnect()
}

/** What a wheel or a key moved there is meant by the next tap. Only where something has just changed does a list move by itself. */
const scroll = () => void (changed || forget())

function press({ clientX: x, clientY: y, target }: PointerEvent) {
  // A tap may come before the frame that shows the change.
  if (changed) look()
  pressed = undefined
  const { left, right, top, bottom } = shield.getBoundingClientRect()
  // Whoever goes on tapping gets through: this one alone is kept off to its end.
  if (left < x && x < right && top < y && y < bottom) return hold(TOUCH)
  forget()
  const element = target as Element
  pressed = { x, y, control: element.closest(controls) ?? element, met: element }
}

/** A swipe isn't a tap, nor is what drags a map. */
function release({ clientX, clientY }: PointerEvent) {
  if (!pressed || Math.hypot(clientX - pressed.x, clientY - pressed.y) > 20) return
  tapped = pressed
  changes.observe(document.body, { subtree: true, childList: true, attributeFilter: ['class', 'style', 'inert'] })
}

/** Lets each tap count once. */
export function countTapsOnce() {
  document.addEventListener('pointerdown', press, true)
  document.addEventListener('pointerup', release, true)
  document.addEventListener('scroll', scroll, { capture: true, passive: true })
}
