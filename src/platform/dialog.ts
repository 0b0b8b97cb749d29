import type { Directive } from 'vue'

const openers = new WeakMap<Element, Element | null>()

/** The keyboard goes round inside of the dialog. */
function goRound(event: KeyboardEvent) {
  if (event.key !== 'Tab' || !(event.currentTarget instanceof HTMLElement)) return
  const controls = [...event.currentTarget.querySelectorAll<HTMLElement>('button:enabled, input:enabled, textarea:enabled, a[href], [tabindex="0"]')]
  const [end, start] = event.shiftKey ? [controls[0], controls.at(-1)] : [controls.at(-1), controls[0]]
  if (end && event.target !== end && !(event.shiftKey && event.target === event.currentTarget)) return
  event.preventDefault()
  start?.focus()
}

/** The one thing that a dialog asks for in writing. */
function onlyField(dialog: HTMLElement) {
  const fields = dialog.querySelectorAll<HTMLElement>('input, textarea')
  return fields.length === 1 ? fields[0] : undefined
}

/** A dialog takes the keyboard from the page below, and gives it back to the control that opened it. */
export const vDialog: Directive<HTMLElement> = {
  beforeMount: dialog => void openers.set(dialog, document.activeElement),
  mounted(dialog) {
    dialog.tabIndex = -1
    dialog.addEventListener('keydown', goRound)
    if (!dialog.contains(document.activeElement)) (onlyField(dialog) ?? dialog).focus({ preventScroll: true })
  },
  beforeUnmount(dialog) {
    const opener = openers.get(dialog)
    if (opener instanceof HTMLElement && dialog.contains(document.activeElement)) opener.focus({ preventScroll: true })
  },
}
