import { ref, watch } from 'vue'
import { newest } from '@/common/newest'
import { MessageType } from '@/common/push'
import { isSet, rowsOf } from '@/common/records'
import { usePush } from '@/components/usePush'
import { queryPharmacistByShop } from './api'

/** Whether no pharmacist is on duty while a shop's prescription waits for one. What the server doesn't tell isn't said. */
export function useReviewers(shopInReview: () => string | undefined) {
  const absent = ref(false)
  const ask = newest()

  async function look() {
    const id = shopInReview()
    const isNews = ask()
    const pharmacists = id ? rowsOf(await queryPharmacistByShop({ ltyType: '', id }).catch(() => null)) : []
    if (isNews()) absent.value = pharmacists.length > 0 && !pharmacists.some(({ isOnline }) => isSet(isOnline))
  }

  usePush({ [MessageType.pharmacistListChange]: () => shopInReview() && look() }, { onRestored: look })
  watch(shopInReview, look, { immediate: true })
  return absent
}
