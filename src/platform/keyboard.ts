// Whoever has no finger on the glass: a keyboard, a switch, a screen reader. The ready-made controls take the focus, but no key. Here all
// of them act on Enter and space, and the arrows lead through their lists of choices, each of which is one stop of the tab key.

const acting = '[role=button], [role=switch], [role=radio], [role=checkbox], [role=menuitem], [role=gridcell]'

interface Choices {
  list: string
  item: string
  /** Where the tab key comes in. */
  chosen: string
  /** How far the arrows lead, to the side and down. */
  steps: [aside: number, down: number]
  /** Whatever they lead to is chosen: the list shows no other place. */
  isWheel?: boolean
}
const kinds: Choices[] = [
  { list: '.van-picker-column', item: '.van-picker-column__item', chosen: '.van-picker-column__item--selected', steps: [0, 1], isWheel: true },
  {
    list: '.van-calendar__body',
    item: '[role=gridcell][tabindex]',
    chosen: '.van-calendar__day--selected, .van-calendar__day--start, .van-calendar__day--start-end',
    steps: [1, 7],
  },
  { list: '[role=menu]', item: '[role=menuitem]', chosen: '[tabindex="0"]', steps: [0, 1] },
]
const choicesAround = (element: Element) => {
  const kind = kinds.find(({ list }) => element.closest(list))
  return kind && { ...kind, list: element.closest(kind.list)! }
}

function stopOf(element: Element) {
  const choices = choicesAround(element)
  return choices ? (choices.list.querySelector(choices.chosen) ?? choices.list.querySelector(choices.item)) : element
}

/** Where the tab key leads from here; round and round within the place. */
export function nextStop(place: Element, back: boolean) {
  const controls = [...place.querySelectorAll<HTMLElement>('button:enabled, input:enabled, textarea:enabled, a[href], [tabindex]')]
  const stops = controls.filter(control => control.getClientRects().length && (choicesAround(control) ? stopOf(control) === control : control.tabIndex >= 0))
  const at = stops.indexOf(stopOf(document.activeElement!) as HTMLElement)
  return back ? stops.at(at <= 0 ? -1 : at - 1) : stops[(at + 1) % stops.length]
}

const arrows: Record<string, [line: 0 | 1, way: 1 | -1]> = { ArrowLeft: [0, -1], ArrowRight: [0, 1], ArrowUp: [1, -1], ArrowDown: [1, 1] }

function press(event: KeyboardEvent) {
  const control = event.target as HTMLElement
  if (event.defaultPrevented || !control.matches(acting) || control.matches('button, a, input')) return
  const choices = choicesAround(control)
  if (event.key === 'Enter' || event.key === ' ') {
    event.preventDefault()
    control.click()
  } else if (choices && event.key in arrows) {
    event.preventDefault()
    const [line, way] = arrows[event.key]
    const items = [...choices.list.querySelectorAll<HTMLElement>(choices.item)]
    const next = items[items.indexOf(control) + way * choices.steps[line]]
    next?.focus({ preventScroll: choices.isWheel })
    if (choices.isWheel) next?.click()
  }
}

/** What was tapped last: Safari's buttons don't take the focus by that. */
let tapped: Element | null = null

export function hearKeys() {
  document.addEventListener('keydown', press)
  document.addEventListener('click', ({ target }) => void (tapped = (target as Element).closest('button, a, [tabindex]')), true)
}

/** What the user works with in a place. */
export const controlIn = (place: Element) => [document.activeElement, tapped].find(control => control !== place && place.contains(control))

/** Gives the keyboard to a control, else to the place around it, unless something in sight has it. Nothing scrolls by it, and no field brings up a phone's keyboard. */
export function giveKeyboard(place: HTMLElement, control?: Element | null) {
  const holder = document.activeElement
  if (holder && holder !== document.body && !holder.closest('[inert]')) return
  if (control instanceof HTMLElement && place.contains(control) && !control.matches('input, textarea')) control.focus({ preventScroll: true })
  if (!place.contains(document.activeElement)) place.focus({ preventScroll: true })
}
