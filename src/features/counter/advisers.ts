import { MessageType } from '@/common/push'
import { rowsOf } from '@/common/records'
import { queryDictList } from '@/store/api'
import { queryDocListForOnlinePresc, queryPharmacistByShop, queryShopDiseasesList } from './api'

// Whom a shop may ask: doctors by the diseases that they treat, pharmacists by the kinds of prescriptions that they review.

export const advisers = {
  doctor: {
    kinds: async () => rowsOf(await queryShopDiseasesList({})).map(({ id, diseasesName: label }) => ({ id, label })),
    query: (shopId: string, diseasesId: string) => queryDocListForOnlinePresc({ diseasesId, shopId }),
    /** Somebody went on or off duty. */
    news: MessageType.doctorListChange,
    wording: 'doctor',
  },
  ph: {
    kinds: async () => rowsOf(await queryDictList.mvrx({ type: 'cloud_doctor_lty_type' })).map(({ value: id, label }) => ({ id, label })),
    query: async (shopId: string, ltyType: string) => (await queryPharmacistByShop({ ltyType, id: shopId })) ?? [],
    news: MessageType.pharmacistListChange,
    wording: 'pharmacist',
  },
} as const
export type AdviserKind = keyof typeof advisers
