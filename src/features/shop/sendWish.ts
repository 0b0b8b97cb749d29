import { isUnanswered } from '@/common/request'
import { askForPharmacist } from '@/features/links/serviceLinks'
import { addLeaveMsg } from '@/store/boardApi'
import { useUser } from '@/store/user'
import { submitRequireOrderByPatient, type NewWish } from './api'
import type { SentWish } from './records'

const UNHEARD = '愿望单已提交，但消息未送达，请留言告诉药师'
const ofApp = { dataBelong: 'ZTQ', reqFromRole: 'NORMAL', sourceFrom: 'APP' } as const

/**
 * Registers a wish, and shows it to the user's own pharmacist; a user without one is answered by another. Answers who that is,
 * and how it went in words.
 */
export async function sendWish(wish: Omit<NewWish, keyof typeof ofApp | 'cloudUserId'>, card: Omit<SentWish, 'dataId'>) {
  const { userId } = useUser()
  const dataId = await submitRequireOrderByPatient({ ...ofApp, ...wish, cloudUserId: userId })
  let pharmacist
  try {
    pharmacist = await askForPharmacist()
  } catch (error) {
    // Who has none is answered by whoever finds the wish.
    return { outcome: isUnanswered(error) ? UNHEARD : '提交成功' }
  }
  const { doctorUserId } = pharmacist
  const msgJson = JSON.stringify({ ...card, type: 'order', dataId })
  const outcome = await addLeaveMsg({
    fromUserId: userId,
    toUserId: doctorUserId,
    doctorId: doctorUserId,
    serviceType: 'DRUGSE',
    msgType: 'DRUG_SEARCH_ONLINE_REQUEST',
    msgJson,
  }).then(
    () => '提交成功',
    () => UNHEARD,
  )
  return { pharmacist, outcome }
}
