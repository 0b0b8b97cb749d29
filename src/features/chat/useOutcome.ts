import { computed, watch } from 'vue'
import { useEvent } from '@/common/bus'
import { patientText } from '@/common/identity'
import { useStanding } from '@/components/useStanding'
import { getCommunicationById, getPrescRep } from '@/features/counter/api'
import { useAwaited } from '@/features/counter/awaited'
import { isUnderWay, standingOf, type Standing } from '@/features/prescription/records'
import { localNotice } from '@/platform/device'
import { usePage } from '@/platform/page'
import { dropDrafts } from '@/store/drafts'
import { useUser } from '@/store/user'

/** How a written consultation stands, beside what is said in it. Nothing where the server doesn't tell. Whoever opens a colleague's reads it. */
export function useOutcome(id: string, { side = 'shop', askerId }: { side?: 'shop' | 'doctor'; askerId?: string } = {}) {
  const page = usePage()
  const isGuest = !!askerId && askerId !== useUser().userId
  const outcome = useStanding(
    async () => {
      const [task, presc] = await Promise.all([getCommunicationById({ id }), getPrescRep({ id })])
      // A shop may ask about a mother and her son at once.
      if (task) page.setNote(patientText(task))
      return { standing: task ? standingOf({ ...task, ...presc }) : undefined, reason: presc?.pharmacistAuthRemarks, unread: task?.unReadCnt ?? 0 }
    },
    reload => useEvent('pushRestored', reload),
  )
  const standing = computed(() => outcome.data?.standing)
  // Below another page it has told nobody.
  watch(
    () => outcome.data,
    (now, former) => {
      if (!now?.standing || side !== 'shop' || isGuest || !page.visible) return
      useAwaited().know(id, now.standing)
      // Who has it open in the background finds it among the phone's notices. Doctors hear of it from their desk.
      if (document.hidden && former && (now.unread > former.unread || now.standing !== former.standing)) void localNotice('您有一条新消息')
    },
  )

  const isOver = computed(() => !!standing.value && !isUnderWay(standing.value))
  watch(isOver, () => isOver.value && dropDrafts(id))

  const news = computed(() => {
    const reason = outcome.data?.reason
    const isDoctor = side === 'doctor'
    const texts: Partial<Record<Standing, string>> = {
      waiting: isDoctor ? '' : '正在等待医生接诊',
      reviewing: `处方已开具，正在等待药师审核${isDoctor ? '' : '，通过后才能售药'}`,
      refused: `药师审核未通过${reason ? `：${reason}` : ''}。请${isDoctor ? '' : '等待医生'}修改处方`,
      ended: '该问诊已结束',
    }
    const told = standing.value && texts[standing.value]
    return isGuest ? ['该问诊由同事发起，您可以查看，不能发言', told].filter(Boolean).join('。') : told
  })

  return { standing, mayWrite: computed(() => !isGuest && !isOver.value), news, outcome }
}
