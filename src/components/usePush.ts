import { onUnmounted } from 'vue'
import { useEvent } from '@/common/bus'
import type { PushContent } from '@/common/push'
import { renewal } from '@/common/renewal'

interface Options {
  /** Only messages about this task count. */
  taskId?: () => string | undefined
  /** Reads the record again after pushes may have been missed; rejects where it learnt nothing, and is asked again then. */
  onRestored?: () => unknown
}

/** Hears push messages by their code, as long as the component lives. */
export function usePush(handlers: Record<number, (content: PushContent) => void>, { taskId, onRestored }: Options = {}) {
  useEvent('vzWebScoketUpdate', ({ cmd, content }) => {
    if (!taskId || String(content.cid) === String(taskId())) handlers[Number(cmd)]?.(content)
  })
  if (!onRestored) return
  let isGone = false
  onUnmounted(() => (isGone = true))
  useEvent(
    'pushRestored',
    renewal(
      async () => onRestored(),
      () => !isGone,
    ),
  )
}
