import type { MailAddress } from '@/features/addresses/records'
import { newId } from '../tables/ids'
import type { Person } from '../tables/people'
import { gone } from '../wiring/answer'
import { addNew } from '../wiring/once'
import { checkVersion, rewrite } from '../wiring/versions'

// The users' address books. Each has one default address at most.

const addresses: MailAddress[] = []

const defaultFirst = (one: MailAddress, other: MailAddress) => Number(other.defaultFlag ?? 0) - Number(one.defaultFlag ?? 0)
export const addressesOf = ({ id }: Pick<Person, 'id'>) => addresses.filter(({ cloudUserId }) => cloudUserId === id).sort(defaultFirst)
export const ownAddress = (caller: Person, id: string) => addressesOf(caller).find(address => address.id === id) ?? gone('收货地址不存在')

/** Where an order is to go, unless another phone has changed the address since its buyer read it there. */
export function addressFor(buyer: Person, id: string, readVersion?: string) {
  const address = ownAddress(buyer, id)
  checkVersion(address, readVersion, '收货地址', '提交')
  return address
}

export function saveAddress(caller: Pick<Person, 'id'>, { id, ...content }: MailAddress, readVersion?: string) {
  if (id) rewrite(addressesOf(caller).find(address => address.id === id) ?? gone('收货地址不存在'), content, readVersion)
  else addNew(addresses, { ...content, id: `addr${newId()}`, cloudUserId: caller.id })
  const saved = id || addresses[0].id
  // Who has one of the others open, as the default that it was, hears of it.
  if (content.defaultFlag === '1') for (const address of addressesOf(caller)) if (address.id !== saved) rewrite(address, { defaultFlag: '0' })
  return saved
}

export const deleteAddress = (caller: Person, id: string) => void addresses.splice(addresses.indexOf(ownAddress(caller, id)), 1)

/** Parcels within the chain's own region travel free; others cost a flat sum, in yuan. */
export const freightTo = ({ provinceName }: MailAddress) => (provinceName === '江苏省' ? 0 : 8)
