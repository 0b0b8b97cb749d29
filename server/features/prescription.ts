/*
 * Serves the drug search and the drug leaflets of the prescription pages, with no regard to who is
 * asking.
 */
import { queryDrugInstructions, queryShopdrugList } from '@/features/prescription/api'
import { medicinesNamed } from '../engines/advice/drugs'
import { leafletOf, medicineOf, shopDrug } from '../engines/shopDrugs'
import { answer, pageOf } from '../wiring/answer'
import { paging, text } from '../wiring/fields'

answer(queryShopdrugList, { drugName: text, ...paging }, ({ drugName, ...page }) => pageOf(medicinesNamed(drugName), page, shopDrug))
answer(queryDrugInstructions, { drugId: text }, ({ drugId }) => {
  const drug = medicineOf(drugId)
  // An unknown drug gives null and no refusal, so the client has to cope without a leaflet.
  return drug ? leafletOf(drug) : null
})
