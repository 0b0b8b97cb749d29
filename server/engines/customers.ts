import { finds } from '@/common/search'
import { everybody, isPharmacist, personOf, type Person } from '../tables/people'
import { sendCommandTo } from '../wiring/push'
import { lastPartnerOf } from './boards'

// Customers of the online shop, and the pharmacists who look after them.

const isThere = (pharmacist?: Person): pharmacist is Person => isPharmacist(pharmacist) && !pharmacist?.isClosed

/** The customer's own pharmacist, unless that has left. */
export function pharmacistOf(customerId?: string) {
  const own = personOf(personOf(customerId)?.pharmacistId)
  return isThere(own) ? own : undefined
}

/** Whether somebody is the pharmacist of a customer. */
export const looksAfter = (person: Person, customerId?: string) => pharmacistOf(customerId) === person

/** All who may answer a customer, or will once a pharmacist has left: their own pharmacist, and for those who have none every other. Nobody answers himself. */
export function answerersOf(customerId: string, leaver?: Person) {
  const own = pharmacistOf(customerId)
  if (own && own.id !== customerId && own !== leaver) return [own]
  return everybody().filter(person => isPharmacist(person) && person.id !== customerId && person !== leaver)
}

/** Whoever dealt with an order or a wish, or whoever may answer its customer once that has left. */
export function inPlaceOf(pharmacistId: string, customerId: string) {
  const pharmacist = personOf(pharmacistId)
  return isThere(pharmacist) ? [pharmacist] : answerersOf(customerId)
}

/** Whether a pharmacist looks after what a customer has ordered or wished for: one rule for the lists, the pages and each step. Nobody does for himself. */
export const isInCharge = (person: Person, customerId: string, pharmacistId?: string) =>
  person.id !== customerId && (looksAfter(person, customerId) || (!!pharmacistId && inPlaceOf(pharmacistId, customerId).includes(person)))

/** To whose board a customer is led: of several pharmacists, to the one who wrote there last. */
export function answersTo(customerId: string): Person | undefined {
  const answerers = answerersOf(customerId)
  return lastPartnerOf(customerId, answerers) ?? answerers[0]
}

/** The customers of a pharmacist who has left turn to the others. */
export function leaveCustomers({ id }: Person) {
  for (const customer of everybody().filter(({ pharmacistId }) => pharmacistId === id)) {
    customer.pharmacistId = undefined
    tellOfShop(customer.id)
  }
}

/** Why a pharmacist may not order for somebody; nothing when that is fine. */
export function objectionTo(pharmacist: Person, customerId: string) {
  if (!isPharmacist(pharmacist)) return '只有药师可以代客下单'
  const customer = personOf(customerId)
  if (customer === pharmacist) return '不能为自己代客下单'
  if (!customer?.roles.some(({ id }) => id === 'NORMAL')) return '没有找到该用户'
  if (customer.isClosed) return '该用户已注销账号'
  const other = pharmacistOf(customerId)
  return other && other !== pharmacist ? `该用户已绑定药师${other.userName}` : ''
}

export const customersByPhone = (phone: string) => everybody().filter(({ roles, mobilePhone }) => roles.some(({ id }) => id === 'NORMAL') && finds(phone, mobilePhone))

/** Lets the phones of those whom an order or wish concerns read it again. */
export function tellOfShop(customerId: string, ...pharmacistIds: (string | undefined)[]) {
  const dealing = pharmacistIds.flatMap(id => (id ? inPlaceOf(id, customerId) : []))
  sendCommandTo([customerId, personOf(customerId)?.pharmacistId, ...dealing.map(({ id }) => id)], 'CMD_ONLINE_SHOP')
}
