import { ref } from 'vue'
import { messageOf } from '@/common/request'
import { loading, toast } from '@/platform/notices'

/** A condition that must not hold, and what to tell the user when it does. */
export type Check = [bad: unknown, text: string]

export const firstFailure = (checks: Check[]) => checks.find(([bad]) => bad)?.[1]

interface Options {
  /** Read in their order; the first that fails is shown and nothing is sent. */
  checks?: () => Check[]
  /** The indicator's text; an empty one works without an indicator. */
  busyText?: string
  success?: string
}

/**
 * A button's action: the checks, the request, its outcome in words. A second tap while it runs does nothing. Answers
 * whether it was done.
 */
export function useSubmit<A extends unknown[]>(action: (...args: A) => unknown, { checks, busyText = '请稍候', success }: Options = {}) {
  const busy = ref(false)

  async function submit(...args: A) {
    if (busy.value) return false
    const failure = checks && firstFailure(checks())
    if (failure) {
      toast(failure)
      return false
    }
    busy.value = true
    const done = busyText ? loading(busyText) : undefined
    try {
      await action(...args)
      if (success) toast(success)
      return true
    } catch (error) {
      toast(messageOf(error))
      return false
    } finally {
      done?.()
      busy.value = false
    }
  }

  return Object.assign(submit, { busy })
}
