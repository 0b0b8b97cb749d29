import { shallowRef } from 'vue'
import { isSet, rowsOf } from '@/common/records'
import { messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { useSubmit } from '@/components/useSubmit'
import { onShow, useDraft } from '@/platform/page'
import { CHOOSE_ANOTHER } from './api'
import type { OnlineDoctor } from './records'

interface Options {
  /** What they are, in the words for having none. */
  who: '医生' | '药师' | '挂号员'
  query: () => Promise<OnlineDoctor[] | null>
}

/**
 * Whoever is asked may have gone, before the request or while the patient waits. The shop then chooses another on the same page, where
 * all that it has told still stands.
 */
export function useOthers({ who, query }: Options) {
  /** Those on duty, while the shop chooses. */
  const others = shallowRef<OnlineDoctor[]>()
  /** A call was opened from here. One that is over leads further back, unless nobody was there to take it. */
  const isCalling = useDraft('isCalling', false)

  /** Answers whether there are any. */
  async function offer(except?: string) {
    const onDuty = rowsOf(await query()).filter(({ id, isOnline }) => isSet(isOnline) && id !== except)
    if (onDuty.length) others.value = onDuty
    return !!onDuty.length
  }
  async function offerAll() {
    if (!(await offer())) $simpleToast(`当前没有在线的${who}`)
  }

  const offerAgain = useSubmit(offerAll)
  onShow(() => {
    if (!isCalling.value) return
    isCalling.value = false
    void offerAgain()
  })

  return {
    others,
    isCalling,
    offerAll,
    /** Answers nothing where the shop is to choose another. */
    async orOthers<T>(id: string | undefined, request: Promise<T>): Promise<T | undefined> {
      try {
        return await request
      } catch (error) {
        const reason = messageOf(error)
        if (!reason.includes(CHOOSE_ANOTHER) || !(await offer(id))) throw error
        $simpleToast(reason)
        return undefined
      }
    },
  }
}
