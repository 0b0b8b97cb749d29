import { onUnmounted } from 'vue'
import { onShow, usePage } from '@/platform/page'
import { isAtHand } from '@/platform/taps'
import { useDiagnoseDoctor } from '@/store/diagnoseDoctor'

/**
 * For a page that tells who calls: everybody, or the one whose task it shows. The reminder has done its work for them once somebody
 * touches the phone there, or has just come by a touch. A page that comes or changes by itself, as after a verdict, may do so
 * before nobody's eyes.
 */
export function useCallers(taskId?: string, onSeen?: () => void) {
  const page = usePage()
  const desk = useDiagnoseDoctor()
  function see() {
    if (!page.visible) return
    desk.see(taskId)
    onSeen?.()
  }
  onShow(() => isAtHand() && see())
  for (const touch of ['pointerdown', 'keydown']) {
    addEventListener(touch, see, true)
    onUnmounted(() => removeEventListener(touch, see, true))
  }
}
