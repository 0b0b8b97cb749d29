import { watchEffect } from 'vue'
import { confirm } from '@/platform/notices'
import { onUserBack, usePage } from '@/platform/page'

/**
 * For a page that its title bar's button saves: the button stands out while there is something to save, and whoever steps back
 * then is asked. Answers how to ask before the page closes for another reason.
 */
export function useUnsaved(isChanged: () => boolean, button = '完成') {
  const page = usePage()
  watchEffect(() => page.setButtons([{ text: button, color: isChanged() ? 'var(--main)' : undefined }]))
  const mayLeave = () => !isChanged() || confirm('修改还没有保存，确定放弃？', { confirmText: '放弃', cancelText: '继续编辑' })
  onUserBack(mayLeave)
  return mayLeave
}
