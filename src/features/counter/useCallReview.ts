import { computed, ref, watch, type Ref } from 'vue'
import { newest } from '@/common/newest'
import { renewal } from '@/common/renewal'
import { standingOf, type Stood } from '@/features/prescription/records'
import { useQuestions } from '@/platform/ownQuestions'
import { getPrescRep } from './api'
import type { RemoteConsultTask } from './records'
import { useReviewers } from './useReviewers'

/** What the shop hears in its call while the pharmacists have the doctor's prescription; `show` without any words: they have none. */
export function useCallReview(task: Ref<RemoteConsultTask | undefined>, { show, signal }: { show: (words: string) => void; signal: AbortSignal }) {
  const { actionSheet } = useQuestions()
  const state = ref<'' | 'reviewing' | 'refused'>('')
  const nobodyReviews = useReviewers(() => (state.value === 'reviewing' ? task.value?.shopId : undefined))
  const words = computed(() => {
    if (state.value === 'refused') return '处方未通过审核，医生正在修改…'
    if (!state.value) return ''
    return nobodyReviews.value ? '暂无药师在线，药师上线后即审核处方。您可以先挂断，稍后在问诊记录中查看' : '药师正在审核处方，请耐心等待......'
  })
  watch(words, show)

  /** A record that was asked for before the last news still tells of the time before. */
  const question = newest()

  function follow(record: Stood) {
    const standing = standingOf(record)
    state.value = standing === 'reviewing' || standing === 'refused' ? standing : ''
  }

  /** After a reload, or a loss of the connection, the shop goes on waiting for the pharmacist. */
  const resume = renewal(
    async () => {
      const record = task.value
      if (!record?.prescId || signal.aborted) return
      const isNews = question()
      try {
        const presc = await getPrescRep({ id: record.id })
        if (isNews()) follow({ ...record, ...presc })
      } catch (error) {
        // The task still tells that there is a prescription, which nobody gives up unasked.
        if (!state.value && isNews()) follow(record)
        throw error
      }
    },
    () => !signal.aborted,
  )

  function becomes(now: typeof state.value) {
    question.outdate()
    state.value = now
  }

  /** Nobody needs to stand by while a prescription is reviewed or mended. */
  async function ask() {
    const asked = state.value
    const choice = await actionSheet(['先挂断，稍后查看结果', '取消问诊，处方作废'], asked === 'refused' ? '医生正在修改处方' : '处方还在审核中', {
      closeText: '继续等待',
      signal,
      isOver: () => state.value !== asked,
    })
    return !choice ? 'stay' : choice === '取消问诊，处方作废' ? 'cancel' : 'leave'
  }

  return { state, resume, becomes, ask }
}
