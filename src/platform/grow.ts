import type { Directive } from 'vue'

function fit(field: HTMLTextAreaElement) {
  if (CSS.supports('field-sizing', 'content')) return
  field.style.height = 'auto'
  field.style.height = `${field.scrollHeight}px`
}

/** A field grows with its text, also where the browser's `field-sizing` doesn't see to it. */
export const vGrow: Directive<HTMLTextAreaElement> = { mounted: fit, updated: fit }
