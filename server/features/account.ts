import * as api from '@/features/account/api'
import { scences } from '@/features/signin/api'
import { consultOrders } from '../engines/consultOrders'
import { layOut } from '../engines/pages'
import { goOffDuty } from '../engines/tasks'
import * as seeds from '../seeds/pages'
import { answer, answerAnyone, refuse } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { changePassword, closeAccount, everybody, isPassword, personOf } from '../wiring/people'
import { endSession } from '../wiring/sessions'
import { disconnect } from '../wiring/sockets'
import { releaseNumber } from './counter'
import { useCode } from './signin'

function endDuties(userId: string) {
  for (const duty of ['DOCTOR', 'PHARMACIST'] as const) goOffDuty(duty, userId)
}

// A phone whose session has ended already may log out too.
answerAnyone(api.outlogin, (_, caller, { headers }) => {
  if (!caller) return
  endDuties(caller.id)
  Object.assign(headers, endSession(caller.id))
})

answer(api.setUserDefaultRoleByObject, ({ roleId }, caller) => {
  caller.defaultRole = caller.roles.find(({ id }) => id === roleId)?.id ?? refuse('您没有该角色')
})

answer(api.modifyLoginPwd, ({ mobilePhone, smsCheckCode, oldLoginPwd = '', loginPwd }, caller, { headers }) => {
  if (mobilePhone !== caller.mobilePhone) refuse('请输入本账号的手机号')
  if (!isPassword(caller, oldLoginPwd)) refuse('旧密码错误')
  useCode(caller.mobilePhone, scences.password, smsCheckCode)
  changePassword(caller, loginPwd || refuse('请输入新密码'))
  disconnect(caller.id)
  Object.assign(headers, endSession(caller.id))
})

answer(api.destroyAccount, ({ smsCheckCode }, caller, { headers }) => {
  useCode(caller.mobilePhone, scences.destroyAccount, smsCheckCode)
  endDuties(caller.id)
  releaseNumber(caller.mobilePhone)
  closeAccount(caller)
  disconnect(caller.id)
  Object.assign(headers, endSession(caller.id))
})

answer(api.modifyUserInfo, ({ userName, idCard, sex }, caller) => {
  Object.assign(caller, userName && { userName }, idCard && { idCard }, sex && { sex })
})

answer(api.editPatientInfo, (_, { id }) => `p${id}`)

const feedbacks: { userId: string; text: string }[] = []
devSection('意见反馈', () => feedbacks.map(({ userId, text }) => ({ text: `${personOf(userId)?.userName ?? userId}：${text}` })))

answer(api.addUserFeedBack, ({ feedbackContent: text = '' }, { id }) => {
  feedbacks.unshift({ userId: id, text })
})

answer(api.getDoctorPersonalStatistics, (_, { id }) => ({ groupUserNum: everybody().filter(({ assistantOf }) => assistantOf?.includes(id)).length }))

answer(api.queryIhospOrderAmount, (_, { id }) => {
  const paid = consultOrders.filter(({ orderStatus, orderSvcDetail }) => orderSvcDetail.doctorId === id && !['ORDER_SUBMIT', 'ORDER_CLOSE'].includes(orderStatus))
  const cents = paid.reduce((sum, { realPayMoney = 0 }) => sum + Math.round(realPayMoney * 100), 0)
  return cents / 100
})
// Doctors can't write advice sheets yet.
answer(api.getDiagDrugTotalPresc, () => 0)

layOut('NORMAL_CENTER', [
  { viewKey: 'NORMAL_CENTER_HEAD', items: () => seeds.ownRecords },
  { viewKey: 'NORMAL_CENTER_CARDS' },
  { viewKey: 'NORMAL_CENTER_BANNER', items: () => seeds.banners },
  { viewKey: 'NORMAL_CENTER_TOOLS', items: () => seeds.tools },
  { viewKey: 'NORMAL_CENTER_RECMEND', items: () => seeds.strips },
])
