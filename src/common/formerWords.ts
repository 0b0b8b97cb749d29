import { copyText } from '@/platform/device'
import { modal } from '@/platform/notices'
import { FORMER, formerWords, removeStored } from '@/platform/storage'
import { isSame } from './joined'

// What the app has kept of somebody's words before it was updated, where the newer version can't put them back into their place.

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

/** Asks until they have been copied, or are wanted no more. Who steps back is asked again another time. */
async function areDone(texts: string[]): Promise<boolean> {
  const content = `应用已更新，以下未提交的内容无法放回原处，请复制后重新填写：\n\n${texts.join('\n')}`
  const answer = await modal({ title: '未提交的内容', content, confirmText: '复制', cancelText: '不再需要', cancelColor: 'var(--danger)' })
  if (answer === 'confirm') return (await copyText(texts.join('\n'))) || areDone(texts)
  return answer === 'cancel'
}

let isAsking = false

/** Shows them to their writer. */
export async function showFormerWords() {
  if (isAsking) return
  isAsking = true
  const texts = textsIn(formerWords())
  if (!texts.length || (await areDone(texts))) removeStored(FORMER)
  isAsking = false
}
