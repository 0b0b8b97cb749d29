/*
 * Signs people in, registers them, resets passwords and hands out user records. A code is sent for
 * a phone number and a scence, and the handler that later redeems it must give useCode the same
 * pair before it does anything else. Both ways of signing in meet in signIn, which moves the
 * session from its former user to the new one. The calls that must work before signing in are
 * bound with answerAnyone, the others with answer, whose handlers receive the caller.
 */
import { randomInt } from 'node:crypto'
import { ageToTell } from '@/common/identity'
import * as api from '@/features/signin/api'
import { getDoctorAssistantByUserId, getTencentImSig, getTerminalId, userRecordLoaders } from '@/store/api'
import type { LoginInfo } from '@/store/records'
import { changePassword, knowsPassword, sendCode, useCode } from '../engines/credentials'
import { looksAfter, objectionTo } from '../engines/customers'
import { addPatient, isPharmacist, personByPhone, publicRecord, type Person, personOf } from '../tables/people'
import { ownPatient } from '../engines/patients'
import { endDuties } from '../engines/tasks/steps'
import { answer, answerAnyone, refuse } from '../wiring/answer'
import { filled, mobile, oneOf, text } from '../wiring/fields'
import { signatureFor } from '../wiring/push'
import type { Session } from '../wiring/sessions'

answerAnyone(api.getSmsCheckCode, { mobilePhone: mobile, scence: oneOf(...Object.values(api.scences)) }, ({ mobilePhone, scence }) => {
  // Registering needs a number nobody has; the other scences need a known one. Both checks stand
  // before sendCode, so a refused request sends no message.
  if (scence === api.scences.register && personByPhone(mobilePhone)) refuse('该手机号已注册')
  if (scence !== api.scences.register && !personByPhone(mobilePhone)) refuse('该手机号未注册')
  sendCode(mobilePhone, scence)
})

/**
 * Takes undefined for a failed sign-in, so that an unknown number and a wrong password get the
 * same message.
 */
function signIn(person: Person | undefined, session: Session) {
  if (!person) return refuse('账号或密码错误')
  // Ends the duties of whoever the session belonged to. This has to happen before session.open,
  // while the session still holds the former user's id.
  if (session.userId) endDuties(session.userId, session.phone)
  session.open(person.id, person.defaultRole)
  // defaultRole is stored on the person as an id but sent as the whole role, found in the person's
  // own roles; it is undefined if the id is not among them.
  return {
    userId: person.id,
    mobilePhone: person.mobilePhone,
    defaultRole: person.roles.find(({ id }) => id === person.defaultRole),
    roleList: person.roles,
    isShopManager: person.isShopManager,
  } as LoginInfo
}

answerAnyone(api.loginByLoginPwd, { mobilePhone: text, loginPwd: text }, ({ mobilePhone, loginPwd }, _, session) => {
  const person = personByPhone(mobilePhone)
  return signIn(person && knowsPassword(person, loginPwd) ? person : undefined, session)
})

answerAnyone(api.loginBySmsCheckCode, { mobilePhone: text, smsCheckCode: text }, ({ mobilePhone, smsCheckCode }, _, session) => {
  // The result is not looked at, so a wrong code stops the sign-in by throwing. The same holds for
  // register and resetLoginPwd.
  useCode(mobilePhone, api.scences.login, smsCheckCode)
  return signIn(personByPhone(mobilePhone), session)
})

answerAnyone(api.register, { mobilePhone: mobile, userName: filled, loginPwd: filled, smsCheckCode: text }, ({ mobilePhone, userName, loginPwd, smsCheckCode }) => {
  useCode(mobilePhone, api.scences.register, smsCheckCode)
  // Creates the account without opening a session; the new user still has to sign in.
  addPatient(userName, mobilePhone, loginPwd)
})

answerAnyone(api.resetLoginPwd, { mobilePhone: text, loginPwd: filled, smsCheckCode: text }, ({ mobilePhone, loginPwd, smsCheckCode }) => {
  useCode(mobilePhone, api.scences.password, smsCheckCode)
  changePassword(personByPhone(mobilePhone) ?? refuse('该手机号未注册'), loginPwd)
})

answer(api.getPatientInfoByUserId, (_, caller) => ownPatient(caller))
answer(api.editCid, () => null)

/** Everybody reads their own record; a pharmacist also how to reach the customers for whom they may order. */
function recordFor(caller: Person, id: string) {
  // An empty id means the caller. Anyone but a pharmacist gets their own record whatever id they
  // send, not a refusal.
  if (!id || id === caller.id || !isPharmacist(caller)) return publicRecord(caller)
  const objection = objectionTo(caller, id)
  if (objection) refuse(objection)
  const customer = personOf(id)!
  const { userName, mobilePhone, headImgUrl, sex } = customer
  // Name and phone go to a pharmacist who may order for the customer; picture, sex and age are
  // added if looksAfter holds. When it is false, spreading false adds no keys.
  return { id, userName, mobilePhone, ...(looksAfter(caller, id) && { headImgUrl, sex, age: ageToTell(customer) }) }
}
for (const load of Object.values(userRecordLoaders)) answer(load, { id: text }, ({ id }, caller) => recordFor(caller, id))

// The upper bound is exclusive, so the number has exactly ten digits, from T1000000000 to
// T9999999999.
answerAnyone(getTerminalId, () => `T${randomInt(1e9, 1e10)}`)
answer(getTencentImSig, (_, { id }) => ({ sdkappid: 1, userId: id, sig: signatureFor(id) }))
answer(getDoctorAssistantByUserId, (_, { assistantOf }) => ({ assistantRoleFlag: assistantOf ? '1' : '0' }))
