import { isSame } from './joined'

/** Names of what nobody has written, such as an id or a flag. */
const OWN = /^(id|url|key|type|version|attempt|about|time|sender|receiver|known|tried|written)$|(Id|Url|Key|Flag|Code|Type|Role|Time|At|State|Status)$/

/** All texts and numbers in what was kept, whatever its shape. Of a form's sheet only what was written there. */
export function textsIn(kept: unknown, name = ''): string[] {
  if (OWN.test(name)) return []
  if (!kept) return []
  if (typeof kept === 'string' || typeof kept === 'number') return [String(kept).trim()].filter(Boolean)
  // A picture says nothing in words, whatever stands beside its address.
  if (typeof kept !== 'object' || 'url' in kept) return []
  const { words, begun } = kept as { words?: object; begun?: Record<string, unknown> }
  const parts = words && begun ? Object.entries(words).filter(([field, value]) => !isSame(value, begun[field])) : Object.entries(kept)
  return [...new Set(parts.flatMap(([field, value]) => textsIn(value, field)))]
}
