import { computed, ref, watch } from 'vue'
import { FORBIDDEN } from '@/common/agreed'
import { affirmed, everything, type Health, type HealthRead, type Human, type KnownAnswer } from '@/common/health'
import { isRefused, UnknownAddress } from '@/common/request'
import { onShow } from '@/platform/page'
import { UserError } from '@/platform/userError'
import { queryKnownHealth } from '@/store/healthApi'
import { useLoad } from './useLoad'
import { useNews } from './useNews'

interface Known {
  /** Nothing where no list is kept: the record at hand says all there is to read. */
  answers?: KnownAnswer[]
  /** Why the user may not read it, nor order anything for the patient. */
  refusal?: string
}

/** Whatever is struck or taken back leaves less to mind: that there is nothing holds nobody back. */
const isNewTo = (shown: KnownAnswer[]) => (fact: KnownAnswer) =>
  affirmed(fact.question, fact).has && !shown.some(({ question, has, words }) => question === fact.question && has === fact.has && words === fact.words)

/**
 * All that is known of a patient's health, for whoever treats them; KnownHealth shows it. Requests that order, pass or sell drugs ask
 * for `read`, which there is only once it was read. `whom` answers `undefined` until it is known who the patient is, and `null` where the
 * user doesn't treat anybody but tells of their own family, or nobody is named yet.
 */
export function useKnownHealth(whom: () => Human | null | undefined) {
  /** The list as the user has had it before their eyes: it may change above the drugs that they look at. */
  let seen: Known | undefined
  /** What the user has told of the patient in an order comes back with the list. */
  let told: KnownAnswer[] = []
  const list = useLoad(
    async (): Promise<Known | undefined> => {
      const human = whom()
      if (!human) return human === null ? {} : undefined
      const { id, idCard } = human
      if (!id && !idCard) return {}
      try {
        return { answers: (await queryKnownHealth({ id, idCard })) ?? [] }
      } catch (error) {
        if (error instanceof UnknownAddress) return {}
        if (isRefused(error, FORBIDDEN)) return { refusal: error.message }
        throw error
      }
    },
    { report: false },
  )
  watch(
    () => {
      const human = whom()
      return human && `${human.id} ${human.idCard}`
    },
    () => {
      // Nobody reads of a patient what is known of another.
      list.data = seen = undefined
      told = []
      void list.reload()
    },
    { immediate: true },
  )
  const see = () => void (seen = list.data)
  // Whoever opens the page finds it there.
  watch(
    () => list.data,
    () => seen?.answers || see(),
    { flush: 'sync' },
  )
  useNews('CMD_HEALTH', list.reload)
  // A covered page hears nothing: what was told while the user looked for drugs above it is read now.
  onShow(() => list.data && void list.reload())

  /** Why nothing can be ordered now. */
  const obstacle = computed(() => {
    if (list.error) return '未能读取患者的健康信息，请重试'
    return list.data ? list.data.refusal : '正在读取患者的健康信息，请稍候'
  })

  /** How often something new has held an order back: KnownHealth then brings the list into sight. */
  const held = ref(0)

  return {
    list,
    whom,
    /** Whoever shows the list says so when all of it is in sight. */
    see,
    held,
    /**
     * Goes along with what is ordered for the patient: by the list as it is now, of which nothing is new to whoever saw it as `shown`, and
     * tells `own` in the order.
     */
    async read(shown = seen, own?: Health) {
      if (own) told.push(...everything.map(question => ({ question, ...own[question] })))
      // What is told while it is read counts, too.
      if (shown?.answers)
        do await list.reload()
        while (list.busy)
      if (obstacle.value) throw new UserError(obstacle.value)
      if (list.data?.answers?.some(isNewTo([...(shown?.answers ?? []), ...told]))) {
        see()
        held.value++
        throw new UserError('患者的健康信息有更新，请查看后再提交')
      }
      return {} as HealthRead
    },
  }
}
export type KnownList = ReturnType<typeof useKnownHealth>
