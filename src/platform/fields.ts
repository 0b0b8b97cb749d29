import { $simpleToast } from './notices'

// What is seen in a field is what the app has of it, also while an input method still holds the last word. And where a field has a
// `maxlength`, whoever writes more hears of it.

type Field = HTMLInputElement | HTMLTextAreaElement
const isField = (target: EventTarget | null): target is Field => target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement

const lengthOf = (text: string) => [...text].length

const limits = new WeakMap<Field, number>()
/** How much a field has held: a longer text that came from a record stays, and can be corrected. */
const lengths = new WeakMap<Field, number>()

/** The browser's own limit cuts in silence. That of a control stands on its frame. */
function takeLimit({ target }: Event) {
  if (!isField(target)) return
  const limited = target.closest('[maxlength]')
  if (limited) limits.set(target, Number(limited.getAttribute('maxlength')))
  target.removeAttribute('maxlength')
}

function measure({ target }: Event) {
  if (isField(target)) lengths.set(target, Math.max(lengths.get(target) ?? 0, lengthOf(target.value)))
}

/** Takes back what was typed beyond the limit, there where it was typed; answers whether there was any. */
function cut(field: Field) {
  const limit = limits.get(field)
  if (!limit) return false
  const signs = [...field.value]
  const excess = signs.length - Math.max(limit, lengths.get(field) ?? 0)
  if (excess <= 0) return false
  const end = lengthOf(field.value.slice(0, field.selectionEnd ?? undefined))
  const kept = signs.slice(0, Math.max(end - excess, 0)).join('')
  field.value = kept + signs.slice(Math.max(end, excess)).join('')
  field.setSelectionRange(kept.length, kept.length)
  $simpleToast(`最多${limit}字，超出的部分没有填入`)
  return true
}

function read(event: Event) {
  const { target } = event
  if (!isField(target)) return
  // The mark by which Vue and the controls wait for the end of a word.
  Object.assign(target, { composing: false })
  if (!(event as InputEvent).isComposing) cut(target)
}

/** A word counts once it is written: the letters that lead to it may be more. */
function endWord({ target }: Event) {
  if (isField(target) && cut(target)) target.dispatchEvent(new Event('input', { bubbles: true }))
}

export function readFields() {
  document.addEventListener('focusin', takeLimit)
  document.addEventListener('beforeinput', event => event.isComposing || measure(event), true)
  document.addEventListener('compositionstart', measure, true)
  document.addEventListener('input', read, true)
  document.addEventListener('compositionend', endWord, true)
}
