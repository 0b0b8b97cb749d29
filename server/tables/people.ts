import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import type { Role, UserInfo } from '@/store/records'
import { newId } from './ids'

export type ServerRole = Role | 'PHARMACIST'

/** One person, with one id in every role. */
export interface Person extends UserInfo {
  roles: { id: ServerRole; name: string; orgId?: string }[]
  /** The role in which the next log-in begins. */
  defaultRole: ServerRole
  passwordHash: string
  isShopManager?: string
  isClosed?: boolean
  /** The name of a doctor or pharmacist who has left, on what they signed before. */
  signedAs?: string
  /** The doctors whom an assistant serves. */
  assistantOf?: string[]
  /** The registration clerk of remote outpatient visits. */
  registersPatients?: boolean
  /** The doctor's seal picture; without one no prescription can be sealed. */
  sealImgUrl?: string
  /** The customer's own pharmacist. */
  pharmacistId?: string
}

export function hashPassword(password: string, salt = randomBytes(8).toString('hex')) {
  return `${salt}:${scryptSync(password, salt, 32, { N: 1024 }).toString('hex')}`
}

export const isPassword = (person: Person, password: string) =>
  timingSafeEqual(Buffer.from(hashPassword(password, person.passwordHash.split(':')[0])), Buffer.from(person.passwordHash))

const roleNames: Record<ServerRole, string> = { NORMAL: '普通用户', DOCTOR: '医生', PHARMACIST: '药师', SENDER: '门店人员', SELLER: '厂家代表' }

const people = new Map<string, Person>()

/** A person, and the roles that the account has; the first is the usual one. */
type NewPerson = Omit<Person, 'roles' | 'defaultRole'> & { as: ServerRole[] }

export function addPerson({ as, ...person }: NewPerson) {
  const added = { ...person, roles: as.map(id => ({ id, name: roleNames[id] })), defaultRole: as[0] }
  people.set(person.id, added)
  return added
}

export const addPatient = (userName: string, mobilePhone: string, password: string) =>
  addPerson({ id: String(newId()), userName, mobilePhone, as: ['NORMAL'], passwordHash: hashPassword(password) })

/** Who has an account. What somebody has left behind still leads to them by their id. */
export const everybody = () => [...people.values()].filter(({ isClosed }) => !isClosed)
export const personOf = (id?: string) => (id ? people.get(id) : undefined)
export const personByPhone = (mobilePhone: string) => everybody().find(person => person.mobilePhone === mobilePhone)
export const isPharmacist = (person?: Person) => person?.doctorServiceType === 'PHARMACIST'
export const signatureOf = (id?: string) => personOf(id)?.signedAs ?? personOf(id)?.userName ?? ''

/** Ends an account for good: its number may register anew. What others keep names a former user, and a doctor or pharmacist still by the name. */
export function closeAccount(person: Person) {
  const signedAs = person.ihospDoctorId && person.userName
  Object.assign(person, { signedAs, userName: signedAs ? `${signedAs}（已注销）` : '已注销用户', mobilePhone: '', headImgUrl: undefined, idCard: undefined, isClosed: true })
}

/** What an app may know of its user. */
export function publicRecord({ passwordHash, roles, defaultRole, isClosed, signedAs, isShopManager, assistantOf, registersPatients, sealImgUrl, pharmacistId, ...record }: Person) {
  return record
}
