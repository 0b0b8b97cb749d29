import { existing } from '@/common/request'
import { useLoad } from '@/components/useLoad'
import { getDrugInfoDetailShowByDrugId } from './api'
import type { DrugDetail } from './records'

/** The drug that the user wants: at once as its own page showed it, and renewed with what it costs now. */
export function useChosenDrug(id: string, shown?: DrugDetail) {
  const drug = useLoad(async (): Promise<DrugDetail> => {
    const found = existing(await getDrugInfoDetailShowByDrugId({ id }))
    // Its own page had these from another server, perhaps from that one alone.
    return { ...found, packageUnit: shown?.packageUnit || found.packageUnit, productImgUrl: shown?.productImgUrl }
  })
  drug.data = shown
  void drug.reload()
  return drug
}
