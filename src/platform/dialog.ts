import type { Directive } from 'vue'
import { controlIn, nextStop } from './keyboard'

const openers = new WeakMap<Element, Element | null | undefined>()

/** The keyboard goes round inside of the dialog. */
function goRound(event: KeyboardEvent) {
  if (event.key !== 'Tab') return
  event.preventDefault()
  nextStop(event.currentTarget as Element, event.shiftKey)?.focus()
}

/** The one thing that a dialog asks for in writing. A search may be done without: a phone's keyboard would cover what there is to choose. */
function onlyField(dialog: HTMLElement) {
  const fields = dialog.querySelectorAll<HTMLElement>('input, textarea')
  return fields.length === 1 && !fields[0].closest('[role=search]') ? fields[0] : undefined
}

/** A dialog takes the keyboard from the page below, and gives it back to the control that opened it. */
export const vDialog: Directive<HTMLElement> = {
  beforeMount: dialog => void openers.set(dialog, controlIn(document.body)),
  mounted(dialog) {
    dialog.tabIndex = -1
    dialog.addEventListener('keydown', goRound)
    if (!dialog.contains(document.activeElement)) (onlyField(dialog) ?? dialog).focus({ preventScroll: true })
  },
  beforeUnmount(dialog) {
    if (!dialog.contains(document.activeElement)) return
    const opener = openers.get(dialog)
    if (opener instanceof HTMLElement) opener.focus({ preventScroll: true })
    // The page may have changed meanwhile.
    if (dialog.contains(document.activeElement)) [...document.querySelectorAll<HTMLElement>('.page:not(.covered)')].at(-1)?.focus({ preventScroll: true })
  },
}
