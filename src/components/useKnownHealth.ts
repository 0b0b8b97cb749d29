import { watch } from 'vue'
import type { Human } from '@/common/health'
import { UnknownAddress } from '@/common/request'
import { queryKnownHealth } from '@/store/healthApi'
import { useUser } from '@/store/user'
import { useLoad } from './useLoad'
import { useNews } from './useNews'
import type { Check } from './useSubmit'

/**
 * All that is known of a patient's health, for whoever treats them; KnownHealth shows it. Until it was read, also because nobody
 * knows yet who the patient is, nothing is advised, prescribed or passed: ask `check` before. A server that doesn't know the list leaves it at what the records say.
 */
export function useKnownHealth(whom: () => Human | undefined) {
  const list = useLoad(
    async () => {
      const human = whom()
      if (!human) return undefined
      const { id, idCard } = human
      if ((!id && !idCard) || useUser().role === 'NORMAL') return null
      return queryKnownHealth({ id, idCard }).catch(error => {
        if (error instanceof UnknownAddress) return null
        throw error
      })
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
      list.data = undefined
      void list.reload()
    },
    { immediate: true },
  )
  useNews('CMD_HEALTH', list.reload)

  return {
    list,
    whom,
    get check(): Check {
      return [list.data === undefined || list.error, list.error ? '未能读取患者的健康信息，请重试' : '正在读取患者的健康信息，请稍候']
    },
  }
}
export type KnownList = ReturnType<typeof useKnownHealth>
