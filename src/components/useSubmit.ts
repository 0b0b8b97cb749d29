import { hasInjectionContext, inject, ref } from 'vue'
import { isMobile } from '@/common/identity'
import { messageOf } from '@/common/request'
import { loading, $simpleToast } from '@/platform/notices'
import { onUserBack, pageKey } from '@/platform/page'

/** A condition that must not hold, and what to tell the user when it does. */
export type Check = [bad: unknown, text: string]

/** Whether the fields of the page, or of the sheet above it, could read what is written in them; the first that couldn't says so. */
function areRead() {
  const sheets = [...document.querySelectorAll('[aria-modal=true]')].filter(sheet => sheet.getClientRects().length)
  const fields = (sheets.at(-1) ?? document).querySelectorAll('input')
  return [...fields].every(field => field.validity.valid || field.closest('[inert]') || field.reportValidity())
}

/** Whether all is well; the first check that fails is shown. */
export function passes(checks: Check[]) {
  if (!areRead()) return false
  const failure = checks.find(([bad]) => bad)?.[1]
  if (failure) $simpleToast(failure)
  return !failure
}

/** For pages that choose for another: what stands there is handed back also when the user just goes back, once each field could be read. */
export const handBackOnBack = (handBack: () => unknown) =>
  onUserBack(async () => {
    // A count that is still being typed counts once its field is left.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    if (passes([])) await handBack()
    return false
  })

/** What every form asks of a mobile number. */
export const phoneChecks = (mobilePhone: string): Check[] => [
  [!mobilePhone, '请输入手机号'],
  [!isMobile(mobilePhone), '请输入正确的手机号'],
]

interface Options {
  /** Read in their order; the first that fails is shown and nothing is sent. */
  checks?: () => Check[]
  /** The indicator's text; an empty one works without an indicator. */
  busyText?: string
  success?: string
}

/**
 * A button's action: the checks, the request, its outcome in words. A second tap while it runs does nothing, nor does one on a
 * page that is leaving. Answers whether it was done.
 */
export function useSubmit<A extends unknown[]>(action: (...args: A) => unknown, { checks, busyText = '请稍候', success }: Options = {}) {
  const busy = ref(false)
  const page = hasInjectionContext() ? inject(pageKey, undefined) : undefined

  async function submit(...args: A) {
    if (busy.value || page?.closed || (checks && !passes(checks()))) return false
    busy.value = true
    const done = busyText ? loading(busyText) : undefined
    try {
      await action(...args)
      if (success) $simpleToast(success)
      return true
    } catch (error) {
      $simpleToast(messageOf(error))
      return false
    } finally {
      done?.()
      busy.value = false
    }
  }

  return Object.assign(submit, { busy })
}
