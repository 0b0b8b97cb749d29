import { $navigateTo } from '@/common/ui'
import type { DrugStock } from './records'

/** Shows what a shop has of a drug, batch by batch. */
export const openBatches = ({ dimDrugId: id, drugName, spec, factoryName, price, shopId, shopName, shopDrugDetailList: values }: DrugStock) =>
  $navigateTo('/pages/inventory/detailList', { id, drugName, spec, factoryName, price, values, shopId, shopName })
