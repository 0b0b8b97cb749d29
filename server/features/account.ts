import * as api from '@/features/account/api'
import { answer, answerAnyone, refuse } from '../answer'
import { devSection } from '../dev'
import { everybody, personOf } from '../people'
import { shops } from '../seeds/shops'
import { endSession } from '../sessions'

// A phone whose session has ended already may log out too.
answerAnyone(api.outlogin, (_, caller, { headers }) => {
  if (caller) Object.assign(headers, endSession(caller.id))
  return null
})

answer(api.setUserDefaultRoleByObject, ({ roleId }, caller) => {
  caller.defaultRole = caller.roles.find(({ id }) => id === roleId)?.id ?? refuse('您没有该角色')
  return null
})

const feedbacks: { userId: string; text: string }[] = []
devSection('意见反馈', () => feedbacks.map(({ userId, text }) => ({ text: `${personOf(userId)?.userName ?? userId}：${text}` })))

answer(api.addUserFeedBack, ({ feedbackContent: text = '' }, { id }) => {
  feedbacks.unshift({ userId: id, text })
  return null
})

answer(api.getDoctorPersonalStatistics, (_, { id }) => ({ groupUserNum: everybody().filter(({ assistantOf }) => assistantOf?.includes(id)).length }))

// The records behind these figures are still to come: no advice, no paid consultation, no stocking or delivery order exists.
answer(api.getDiagDrugTotalPresc, () => 0)
answer(api.queryIhospOrderAmount, () => 0)
answer(api.getPickingSumBySender, () => ({ myPickingSum: 0 }))
answer(api.getSenderOrderSumByUserId, () => ({ senderOrderSum: 0 }))
answer(api.getSellerShopAndDrugNumber, () => ({ drugNumber: 0, shopNumber: shops.length }))
