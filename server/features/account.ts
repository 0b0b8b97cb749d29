import * as api from '@/features/account/api'
import { scences } from '@/features/signin/api'
import { answer, answerAnyone, refuse } from '../answer'
import { devSection } from '../dev'
import { everybody, hashPassword, isPassword, personOf, removePerson } from '../people'
import { shops } from '../seeds/shops'
import { endSession } from '../sessions'
import { goOffDuty } from '../tasks'
import { useCode } from './signin'

// A phone whose session has ended already may log out too.
answerAnyone(api.outlogin, (_, caller, { headers }) => {
  if (caller) Object.assign(headers, endSession(caller.id))
  return null
})

answer(api.setUserDefaultRoleByObject, ({ roleId }, caller) => {
  caller.defaultRole = caller.roles.find(({ id }) => id === roleId)?.id ?? refuse('您没有该角色')
  return null
})

answer(api.modifyLoginPwd, ({ mobilePhone, smsCheckCode, oldLoginPwd = '', loginPwd }, caller, { headers }) => {
  if (mobilePhone !== caller.mobilePhone) refuse('请输入本账号的手机号')
  if (!isPassword(caller, oldLoginPwd)) refuse('旧密码错误')
  useCode(caller.mobilePhone, scences.password, smsCheckCode)
  caller.passwordHash = hashPassword(loginPwd || refuse('请输入新密码'))
  Object.assign(headers, endSession(caller.id))
  return null
})

answer(api.destroyAccount, ({ smsCheckCode }, { id, mobilePhone }, { headers }) => {
  useCode(mobilePhone, scences.destroyAccount, smsCheckCode)
  for (const duty of ['DOCTOR', 'PHARMACIST'] as const) goOffDuty(duty, id)
  removePerson(id)
  Object.assign(headers, endSession(id))
  return null
})

answer(api.modifyUserInfo, ({ userName, idCard, sex }, caller) => {
  Object.assign(caller, userName && { userName }, idCard && { idCard }, sex && { sex })
  return null
})

answer(api.editPatientInfo, (_, { id }) => `p${id}`)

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
