import { watch } from 'vue'
import { IdentityCodeValid } from '@/common/identity'

/** Runs when somebody else is named as the one who takes the drugs: of them nobody has said anything yet. */
export function onOtherTaker(numberOf: () => string, forget: () => void) {
  let named = ''
  watch(
    numberOf,
    idCard => {
      if (!IdentityCodeValid(idCard)) return
      if (named && named !== idCard) forget()
      named = idCard
    },
    { immediate: true },
  )
}
