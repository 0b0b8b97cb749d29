/*
 * Ties the account requests of the app to the engines that carry them out, and answers a few
 * counts and sums about the caller. Handlers get their checked fields, the caller and, where they
 * need it, the session. Refusals come before any change, so a request that is turned down leaves
 * the account untouched. Feedback is the only state held here; the handler that takes it and the
 * developer section that shows it share one list.
 */
import { sumOf } from '@/common/money'
import * as api from '@/features/account/api'
import { isRegistered } from '@/features/account/records'
import { scences } from '@/features/signin/api'
import { advisedDrugs } from '../engines/advisedDrugs'
import { soldBy } from '../engines/consultations/orders'
import { changePassword, knowsPassword, useCode } from '../engines/credentials'
import { endAccount } from '../engines/ends'
import { layOut } from '../engines/pages'
import { endDuties } from '../engines/tasks/steps'
import * as content from '../tables/pages'
import { everybody, personOf } from '../tables/people'
import { answer, answerAnyone, refuse } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { filled, idCard, oneOf, optional, text } from '../wiring/fields'

// A phone whose session has ended already may log out too.
answerAnyone(api.outlogin, (_, caller, session) => {
  // Duties need the caller's id, so they end only where there is a caller; the session is ended in
  // either case.
  if (caller) endDuties(caller.id, session.phone)
  session.end()
})

answer(api.setUserDefaultRoleByObject, { roleId: text }, ({ roleId }, caller, session) => {
  // A role that isn't among the caller's own is refused before the assignment happens, so the
  // default role, the session and the duties all stay as they were.
  caller.defaultRole = caller.roles.find(({ id }) => id === roleId)?.id ?? refuse('您没有该角色')
  session.actAs(caller.defaultRole)
  endDuties(caller.id, session.phone)
})

answer(
  api.modifyLoginPwd,
  { mobilePhone: text, smsCheckCode: text, oldLoginPwd: text, loginPwd: filled },
  ({ mobilePhone, smsCheckCode, oldLoginPwd, loginPwd }, caller, session) => {
    if (mobilePhone !== caller.mobilePhone) refuse('请输入本账号的手机号')
    if (!knowsPassword(caller, oldLoginPwd)) refuse('旧密码错误')
    // Both checks stand before this, so a wrong phone number or old password is refused without
    // useCode being called.
    useCode(caller.mobilePhone, scences.password, smsCheckCode)
    changePassword(caller, loginPwd)
    session.end(caller.id)
  },
)

answer(api.destroyAccount, { smsCheckCode: text }, ({ smsCheckCode }, caller) => {
  useCode(caller.mobilePhone, scences.destroyAccount, smsCheckCode)
  endAccount(caller)
})

answer(api.modifyUserInfo, { userName: optional(text), nickName: optional(text), idCard: optional(idCard), sex: optional(oneOf('1', '2')) }, (change, caller) => {
  // Holds back the whole request: a new nickName sent together with a userName is refused too.
  // Sent without name or identity number, nickName and sex remain open to registered staff.
  if ((change.userName || change.idCard) && isRegistered(caller.roles)) refuse('您的姓名和身份证号由所在机构登记，不能自行修改')
  Object.assign(caller, change)
})

/**
 * Lives in memory only, newest first, and is empty again after a restart.
 */
const feedbacks: { userId: string; text: string }[] = []
devSection('意见反馈', () => feedbacks.map(({ userId, text }) => ({ text: `${personOf(userId)?.userName ?? userId}：${text}` })))

// The void keeps the new length of the list, which unshift returns, out of the answer.
answer(api.addUserFeedBack, { feedbackContent: text }, ({ feedbackContent }, { id }) => void feedbacks.unshift({ userId: id, text: feedbackContent }))

answer(api.getDoctorPersonalStatistics, (_, { id }) => ({ groupUserNum: everybody().filter(({ assistantOf }) => assistantOf?.includes(id)).length }))

answer(api.queryIhospOrderAmount, (_, { id }) => sumOf(...soldBy(id).map(({ realPayMoney }) => realPayMoney)))
// The caller's orders aren't narrowed to one part played in them, so the filter keeps those where
// the caller is the doctor.
answer(api.getDiagDrugTotalPresc, (_, caller) => advisedDrugs.of(caller).filter(({ doctorId }) => doctorId === caller.id).length)

// Items are functions, so the content is read when they are called and not while this module
// loads.
layOut('NORMAL_CENTER', [
  { viewKey: 'NORMAL_CENTER_HEAD', items: () => content.ownRecords },
  { viewKey: 'NORMAL_CENTER_CARDS' },
  { viewKey: 'NORMAL_CENTER_BANNER', items: () => content.banners },
  { viewKey: 'NORMAL_CENTER_TOOLS', items: () => content.tools },
  { viewKey: 'NORMAL_CENTER_RECMEND', items: () => content.strips },
])
