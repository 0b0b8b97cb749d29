import { computed, shallowRef } from 'vue'
import { useEvent } from '@/common/bus'
import { newest } from '@/common/newest'
import { getCommunicationById, getPrescRep } from '@/features/counter/api'
import { useAwaited } from '@/features/counter/awaited'
import { isUnderWay, standingOf, type Standing } from '@/features/prescription/records'
import { onShow } from '@/platform/page'

/** How a written consultation stands, beside what is said in it. Nothing where the server doesn't tell. `follow` reads it again. */
export function useOutcome(id: string, side: 'shop' | 'doctor' = 'shop') {
  const outcome = shallowRef<{ standing?: Standing; reason?: string }>({})
  const ask = newest()

  async function follow() {
    const isNews = ask()
    const [task, presc] = await Promise.all([getCommunicationById({ id }), getPrescRep({ id })]).catch(() => [])
    if (!task || !isNews()) return
    const standing = standingOf({ ...task, ...presc })
    outcome.value = { standing, reason: presc?.pharmacistAuthRemarks }
    if (standing && side === 'shop') useAwaited().know(id, standing)
  }
  onShow(follow)
  useEvent('pushRestored', follow)

  const news = computed(() => {
    const { standing, reason } = outcome.value
    const isDoctor = side === 'doctor'
    const texts: Partial<Record<Standing, string>> = {
      waiting: isDoctor ? '' : '正在等待医生接诊',
      reviewing: `处方已开具，正在等待药师审核${isDoctor ? '' : '，通过后才能售药'}`,
      refused: `药师审核未通过${reason ? `：${reason}` : ''}。请${isDoctor ? '' : '等待医生'}修改处方`,
      ended: '该问诊已结束',
    }
    return standing && texts[standing]
  })

  return { standing: computed(() => outcome.value.standing), isOver: computed(() => !!outcome.value.standing && !isUnderWay(outcome.value.standing)), news, follow }
}
