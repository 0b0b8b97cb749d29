import { $navigateTo } from '@/common/ui'
import { toDrug, type CatalogDrug } from './records'

/** Leads from a list to a drug's own page, which shows at once what the list knew of it. */
export const openDrug = (known: CatalogDrug) => $navigateTo('/pages/online-shop/patient/product/detail', { id: toDrug(known).id, known })

/** The same in the drug finder; a pharmacy's own drugs are shown without other pharmacies. */
export const openFoundDrug = (known: CatalogDrug, showShopFlag = true) => $navigateTo('/pages/online-medicine/drug/detail', { id: toDrug(known).id, known, showShopFlag })
