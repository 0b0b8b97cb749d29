import { $navigateTo } from '@/common/ui'
import type { DrugStock } from './records'

/** Shows what is left of a drug by batches, in one shop or in all. */
export const openBatches = ({ dimDrugId: id, drugName, spec, factoryName, price, shopId, shopDrugDetailList: values }: DrugStock, ofShop = false) =>
  $navigateTo('/pages/inventory/detailList', { id, drugName, spec, factoryName, price, values, ...(ofShop && { shopId }) })
