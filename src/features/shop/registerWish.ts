import { askForPharmacist } from '@/features/links/serviceLinks'
import type { WishCard } from '@/platform/chat/records'
import { addLeaveMsg } from '@/store/imApi'
import { useUser } from '@/store/user'
import { submitRequireOrderByPatient, type NewWish } from './api'

const ofApp = { dataBelong: 'ZTQ', reqFromRole: 'NORMAL', sourceFrom: 'APP' } as const

/** Registers a wish of the user; answers its id. */
export const registerWish = (wish: Omit<NewWish, keyof typeof ofApp | 'cloudUserId'>) => submitRequireOrderByPatient({ ...ofApp, ...wish, cloudUserId: useUser().userId })

/** Shows a wish to the user's own pharmacist; answers whether there is one who heard of it. */
export async function tellPharmacist(wish: WishCard) {
  try {
    const { doctorUserId } = await askForPharmacist()
    const msgJson = JSON.stringify({ ...wish, type: 'order' })
    await addLeaveMsg({ fromUserId: useUser().userId, toUserId: doctorUserId, doctorId: doctorUserId, serviceType: 'DRUGSE', msgType: 'DRUG_SEARCH_ONLINE_REQUEST', msgJson })
    return true
  } catch {
    return false
  }
}
