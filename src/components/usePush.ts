import { useEvent } from '@/common/bus'
import type { PushContent } from '@/common/push'

interface Options {
  /** Only messages about this task count. */
  taskId?: () => string | undefined
  /** Reads the record again after pushes may have been missed. */
  onRestored?: () => void
}

/** Hears push messages by their code, as long as the component lives. */
export function usePush(handlers: Record<number, (content: PushContent) => void>, { taskId, onRestored }: Options = {}) {
  useEvent('vzWebScoketUpdate', ({ cmd, content }) => {
    if (!taskId || String(content.cid) === String(taskId())) handlers[Number(cmd)]?.(content)
  })
  if (onRestored) useEvent('pushRestored', onRestored)
}
