import { randomInt } from 'node:crypto'
import type { Scence } from '@/features/signin/api'
import { hashPassword, isPassword, type Person } from '../tables/people'
import { devSection } from '../wiring/dev'
import { refuse } from '../wiring/refusal'
import { signOutEverywhere } from '../wiring/sockets'
import { endDuties } from './tasks/steps'

// How people prove who they are: by a code that is sent to their phone, or by their password.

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

const codeKey = (mobilePhone: string, scence: Scence) => `${mobilePhone} ${scence}`

/** A code serves once, for the purpose that it was sent for. */
export function useCode(mobilePhone: string, scence: Scence, code?: string) {
  const sent = codes.get(codeKey(mobilePhone, scence))
  if (!code || !sent || ++sent.tries > TRIES || sent.code !== code || sent.sentAt + CODE_LASTS < Date.now()) refuse('验证码错误或已过期')
  codes.delete(codeKey(mobilePhone, scence))
}

/** Sends a new code, unless one is on its way. */
export function sendCode(mobilePhone: string, scence: Scence) {
  const key = codeKey(mobilePhone, scence)
  const { sentAt = 0, tries = 0 } = codes.get(key) ?? {}
  if (Date.now() >= sentAt + NEXT_CODE_AFTER) codes.set(key, { code: String(randomInt(100_000, 1_000_000)), sentAt: Date.now(), tries: 0 })
  // The one on its way counts.
  else if (tries >= TRIES) refuse('验证码输错次数过多，请1分钟后重新获取')
}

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
