import { randomInt } from 'node:crypto'
import * as api from '@/features/signin/api'
import { userRecordLoaders, getTerminalId } from '@/store/api'
import type { LoginInfo } from '@/store/user'
import { answer, answerAnyone, refuse, type Context } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { addPatient, changePassword, isPassword, personByPhone, publicRecord, type Person } from '../wiring/people'
import { openSession } from '../wiring/sessions'
import { disconnect } from '../wiring/sockets'

const CODE_MINUTES = 5
/** So often may a wrong code be given; who tries on has to ask for a new one. */
const TRIES = 5
const codes = new Map<string, { code: string; until: number; tries: number }>()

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
  if (!code || !sent || ++sent.tries > TRIES || sent.code !== code || sent.until < Date.now()) refuse('验证码错误或已过期')
  codes.delete(codeKey(mobilePhone, scence))
}

answerAnyone(api.getSmsCheckCode, ({ mobilePhone, scence }) => {
  if (scence === api.scences.register && personByPhone(mobilePhone)) refuse('该手机号已注册')
  if (scence !== api.scences.register && !personByPhone(mobilePhone)) refuse('该手机号未注册')
  codes.set(codeKey(mobilePhone, scence), { code: String(randomInt(100_000, 1_000_000)), until: Date.now() + CODE_MINUTES * 60_000, tries: 0 })
})

function signIn(person: Person | undefined, context: Context) {
  if (!person) return refuse('账号或密码错误')
  Object.assign(context.headers, openSession(person.id))
  return {
    userId: person.id,
    mobilePhone: person.mobilePhone,
    defaultRole: person.roles.find(({ id }) => id === person.defaultRole),
    roleList: person.roles,
    isShopManager: person.isShopManager,
  } as LoginInfo
}

answerAnyone(api.loginByLoginPwd, ({ mobilePhone, loginPwd }, _, context) => {
  const person = personByPhone(mobilePhone)
  return signIn(person && isPassword(person, loginPwd) ? person : undefined, context)
})

answerAnyone(api.loginBySmsCheckCode, ({ mobilePhone, smsCheckCode }, _, context) => {
  useCode(mobilePhone, api.scences.login, smsCheckCode)
  return signIn(personByPhone(mobilePhone), context)
})

answerAnyone(api.register, ({ mobilePhone, userName, loginPwd, smsCheckCode }) => {
  useCode(mobilePhone, api.scences.register, smsCheckCode)
  addPatient(userName, mobilePhone, loginPwd)
})

answerAnyone(api.resetLoginPwd, ({ mobilePhone, loginPwd, smsCheckCode }) => {
  useCode(mobilePhone, api.scences.password, smsCheckCode)
  const person = personByPhone(mobilePhone) ?? refuse('该手机号未注册')
  changePassword(person, loginPwd)
  disconnect(person.id)
})

answer(api.getPatientInfoByUserId, (_, { id, userName, mobilePhone, idCard, sex, birthday }) => ({ id: `p${id}`, userId: id, userName, mobilePhone, idCard, sex, birthday }))
answer(api.editCid, () => null)

for (const load of Object.values(userRecordLoaders)) answer(load, (_, caller) => publicRecord(caller))

answerAnyone(getTerminalId, () => `T${randomInt(1e9, 1e10)}`)
