import { watch } from 'vue'
import { useQuestions } from '@/platform/ownQuestions'
import { currentCall } from '@/platform/video'
import { SHOP_IS_BACK, useDiagnoseDoctor } from '@/store/diagnoseDoctor'

/** For the page of a talk whose call has ended with the shop's connection: once the shop is back, so is its other side, if they like. */
export function useReturn(taskId: string, enterRoom: () => unknown) {
  const { confirm } = useQuestions()
  const desk = useDiagnoseDoctor()
  const isAwaited = () => !currentCall.value && desk.tasks.some(task => task.id === taskId && desk.isBack(task))
  watch(isAwaited, async now => {
    if (now && (await confirm(SHOP_IS_BACK, { title: '提示', confirmText: '继续视频', cancelText: '暂不视频', isOver: () => !isAwaited() }))) await enterRoom()
  })
}
