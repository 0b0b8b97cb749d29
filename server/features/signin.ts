import { randomInt } from 'node:crypto'
import { ageToTell } from '@/common/identity'
import * as api from '@/features/signin/api'
import { getDoctorAssistantByUserId, getTencentImSig, getTerminalId, userRecordLoaders } from '@/store/api'
import type { LoginInfo } from '@/store/records'
import { looksAfter, objectionTo } from '../engines/customers'
import { addPatient, hashPassword, isPassword, personByPhone, publicRecord, type Person, personOf } from '../tables/people'
import { ownPatient } from '../engines/patients'
import { endDuties } from '../engines/tasks/steps'
import { answer, answerAnyone, refuse } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { filled, mobile, oneOf, text } from '../wiring/fields'
import { signatureFor } from '../wiring/push'
import type { Session } from '../wiring/sessions'
import { signOutEverywhere } from '../wiring/sockets'

const CODE_LASTS = 5 * 60_000
/** So often may a wrong code be given; who tries on has to wait for a new one. */
const TRIES = 5
/** The app lets nobody ask again sooner, either. */
const NEXT_CODE_AFTER = 55_000
const codes = new Map<string, { code: string; sentAt: number; tries: number }>()

devSection('短信验证码', () =>
  [...codes].reverse().map(([key, { code }]) => {
    const [phone, scence] = key.split(' ')
    return { text: `${phone}　${{ 1: '注册', 2: '修改密码', 3: '登录', 4: '注销' }[scence]}　${code}` }
  }),
)

const codeKey = (mobilePhone: string, scence: api.Scence) => `${mobilePhone} ${scence}`

/** A code serves once, for the purpose that it was sent for. */
export function useCode(mobilePhone: string, scence: api.Scence, code?: string) {
  const sent = codes.get(codeKey(mobilePhone, scence))
  if (!code || !sent || ++sent.tries > TRIES || sent.code !== code || sent.sentAt + CODE_LASTS < Date.now()) refuse('验证码错误或已过期')
  codes.delete(codeKey(mobilePhone, scence))
}

answerAnyone(api.getSmsCheckCode, { mobilePhone: mobile, scence: oneOf(...Object.values(api.scences)) }, ({ mobilePhone, scence }) => {
  if (scence === api.scences.register && personByPhone(mobilePhone)) refuse('该手机号已注册')
  if (scence !== api.scences.register && !personByPhone(mobilePhone)) refuse('该手机号未注册')
  const key = codeKey(mobilePhone, scence)
  const { sentAt = 0, tries = 0 } = codes.get(key) ?? {}
  if (Date.now() >= sentAt + NEXT_CODE_AFTER) return void codes.set(key, { code: String(randomInt(100_000, 1_000_000)), sentAt: Date.now(), tries: 0 })
  // The one on its way counts.
  if (tries >= TRIES) refuse('验证码输错次数过多，请1分钟后重新获取')
})

/** So many wrong passwords a minute are mistakes; more of them are guesses. A code from the phone still signs its owner in. */
const WRONG_PASSWORDS = 10
const MINUTE = 60_000
/** When wrong ones were given, by account. */
const wrongPasswords = new Map<string, number[]>()

export function knowsPassword(person: Person, password: string) {
  const recent = (wrongPasswords.get(person.id) ?? []).filter(time => time > Date.now() - MINUTE)
  if (recent.length >= WRONG_PASSWORDS) refuse('密码输错次数过多，请1分钟后再试')
  const isRight = isPassword(person, password)
  wrongPasswords.set(person.id, isRight ? [] : [...recent, Date.now()])
  return isRight
}

/** Whoever signed in with the old password has to sign in again. */
export function changePassword(person: Person, password: string) {
  person.passwordHash = hashPassword(password)
  endDuties(person.id)
  signOutEverywhere(person.id)
}

function signIn(person: Person | undefined, session: Session) {
  if (!person) return refuse('账号或密码错误')
  if (session.userId) endDuties(session.userId, session.phone)
  session.open(person.id, person.defaultRole)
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
  useCode(mobilePhone, api.scences.login, smsCheckCode)
  return signIn(personByPhone(mobilePhone), session)
})

answerAnyone(api.register, { mobilePhone: mobile, userName: filled, loginPwd: filled, smsCheckCode: text }, ({ mobilePhone, userName, loginPwd, smsCheckCode }) => {
  useCode(mobilePhone, api.scences.register, smsCheckCode)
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
  if (!id || id === caller.id || caller.doctorServiceType !== 'PHARMACIST') return publicRecord(caller)
  const objection = objectionTo(caller, id)
  if (objection) refuse(objection)
  const customer = personOf(id)!
  const { userName, mobilePhone, headImgUrl, sex } = customer
  return { id, userName, mobilePhone, ...(looksAfter(caller, id) && { headImgUrl, sex, age: ageToTell(customer) }) }
}
for (const load of Object.values(userRecordLoaders)) answer(load, { id: text }, ({ id }, caller) => recordFor(caller, id))

answerAnyone(getTerminalId, () => `T${randomInt(1e9, 1e10)}`)
answer(getTencentImSig, (_, { id }) => ({ sdkappid: 1, userId: id, sig: signatureFor(id) }))
answer(getDoctorAssistantByUserId, (_, { assistantOf }) => ({ assistantRoleFlag: assistantOf ? '1' : '0' }))
