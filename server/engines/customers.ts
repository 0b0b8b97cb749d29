import { everybody, personOf, type Person } from '../tables/people'
import { sendCommand } from '../wiring/push'

// Customers of the online shop, and the pharmacists who look after them.

export const pharmacistOf = (customerId?: string) => personOf(personOf(customerId)?.pharmacistId)

/** Whether somebody is the pharmacist of a customer. */
export const looksAfter = (person: Person, customerId?: string) => pharmacistOf(customerId) === person

/** Who answers the wishes and questions of a customer: somebody stands in for those who have no pharmacist of their own. Nobody answers himself. */
export function answersTo(customerId: string) {
  const own = pharmacistOf(customerId)
  return own && own.id !== customerId ? own : everybody().find(({ id, doctorServiceType, isClosed }) => doctorServiceType === 'PHARMACIST' && !isClosed && id !== customerId)
}

/** Why a pharmacist may not order for somebody; nothing when that is fine. */
export function objectionTo(pharmacist: Person, customerId: string) {
  if (pharmacist.doctorServiceType !== 'PHARMACIST') return '只有药师可以代客下单'
  const customer = personOf(customerId)
  if (!customer?.roles.some(({ id }) => id === 'NORMAL')) return '没有找到该用户'
  const other = pharmacistOf(customerId)
  return other && other !== pharmacist ? `该用户已绑定药师${other.userName}` : ''
}

export const customersByPhone = (phone: string) =>
  everybody().filter(({ roles, mobilePhone, isClosed }) => !isClosed && roles.some(({ id }) => id === 'NORMAL') && mobilePhone.includes(phone))

/** Lets the phones of those whom an order or wish concerns read it again. */
export function tellOfShop(customerId: string, pharmacistId = personOf(customerId)?.pharmacistId) {
  for (const userId of new Set([customerId, pharmacistId])) if (userId) sendCommand(userId, 'CMD_ONLINE_SHOP')
}
