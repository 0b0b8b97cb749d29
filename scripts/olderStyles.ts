import type { Container, Document, Node, Plugin } from 'postcss'
import { oldest } from './browsers.js'

const newSelectors = /:(has|user-valid|user-invalid|modal|popover-open)\b/
const newValues = /\d([dls]v[hwi]|cq[hwi])\b|\b(color-mix|light-dark|oklab|oklch)\(|^clip$/

const isAsked = (node?: Container | Document | Node): boolean => !!node && ((node.type === 'atrule' && 'name' in node && node.name === 'supports') || isAsked(node.parent))

/** Stops where the oldest browsers would drop a part of the styles unheard. What the others may have beside it stands within `@supports`. */
export const olderStyles = (): Plugin => ({
  postcssPlugin: 'older-styles',
  Rule(rule) {
    if (newSelectors.test(rule.selector) && !isAsked(rule)) throw rule.error(`${oldest.join(' and ')} drop this rule`)
  },
  Declaration(declaration) {
    if (newValues.test(declaration.value) && !isAsked(declaration)) throw declaration.error(`${oldest.join(' and ')} drop this value`)
  },
})
