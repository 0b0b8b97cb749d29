import { useLoad } from '@/components/useLoad'
import { useOnlineShop } from '@/store/onlineShop'
import { getDrugInfoDetailShowByDrugId } from './api'

/** The drug that the user wants: at once as its own page showed it, and renewed with what it costs now. */
export function useChosenDrug(id: string) {
  const { chosenDrug } = useOnlineShop()
  const drug = useLoad(() => getDrugInfoDetailShowByDrugId({ id }))
  if (chosenDrug?.id === id) drug.data = chosenDrug
  void drug.reload()
  return drug
}
