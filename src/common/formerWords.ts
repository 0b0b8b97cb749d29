import { copyText } from '@/platform/device'
import { modal } from '@/platform/notices'
import { FORMER, formerWords, removeStored } from '@/platform/storage'
import { textsIn } from './textsIn'

// What the app has kept of somebody's words before it was updated, where the newer version can't put them back into their place.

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
