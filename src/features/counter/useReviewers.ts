import { ref, watch } from 'vue'
import { newest } from '@/common/newest'
import { MessageType } from '@/common/push'
import { isSet, rowsOf } from '@/common/records'
import { renewal } from '@/common/renewal'
import { usePush } from '@/components/usePush'
import { useSeen } from '@/platform/page'
import { queryPharmacistByShop } from './api'

/** Whether no pharmacist is on duty while a shop's prescription waits for one. What the server doesn't tell isn't said. */
export function useReviewers(shopInReview: () => string | undefined) {
  const absent = ref(false)
  const ask = newest()

  const look = renewal(async () => {
    const id = shopInReview()
    const isNews = ask()
    const pharmacists = id ? rowsOf(await queryPharmacistByShop({ ltyType: '', id })) : []
    if (isNews()) absent.value = pharmacists.length > 0 && !pharmacists.some(({ isOnline }) => isSet(isOnline))
  }, useSeen())

  usePush({ [MessageType.pharmacistListChange]: () => shopInReview() && look() }, { onRestored: look })
  watch(shopInReview, () => void look(), { immediate: true })
  return absent
}
