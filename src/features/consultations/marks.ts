import type { CheckItem } from './records'

/** What a page of choices hands back: the marks, also of a user who went back without finishing. */
export interface Marked {
  items: CheckItem[]
  done: boolean
}

/**
 * The chosen tests after one more tap, each with its chosen parts alone. A tap on a test takes it with all its parts or
 * none, one on a part only that; a test without any of its parts isn't chosen.
 */
export function marksAfter(chosen: CheckItem[], { children: parts = [], ...item }: CheckItem, partId?: string): CheckItem[] {
  const held = chosen.find(({ id }) => id === item.id)
  const isHeld = (id: string) => !!held?.children?.some(part => part.id === id)
  const children = partId ? parts.filter(({ id }) => (id === partId) !== isHeld(id)) : parts
  if (partId ? !children.length : held) return chosen.filter(other => other !== held)
  const marked = { ...item, children }
  return held ? chosen.map(other => (other === held ? marked : other)) : [...chosen, marked]
}
