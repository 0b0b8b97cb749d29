import { timeStamp } from '@/common/dates'
import type { Versioned } from '@/common/agreed'
import type { Person } from './people'

// Who belongs to the doctors and pharmacists. All ids are user ids, but for those of the records.

/** How somebody came, a value of the dictionary of ways. */
type Way = 'SCAN' | 'INTEREST' | 'CONSULT' | 'INVITE'

/** A patient in a doctor's contacts, or a customer in a pharmacist's, with what they note of them. */
export interface Bond extends Versioned {
  id: string
  ownerId: string
  userId: string
  bindType: Way
  bindDate: string
  doctorRemark?: string
  remarks?: string
}

const bonds = new Map<string, Bond>()
const keyOf = (ownerId: string, userId: string) => `${ownerId}-${userId}`
export const bondsOf = (ownerId: string) => [...bonds.values()].filter(bond => bond.ownerId === ownerId)
export const bondById = (id: string) => bonds.get(id)
export const bondOf = (ownerId: string, userId: string) => bonds.get(keyOf(ownerId, userId))

/** Puts somebody into the contacts, once, and nobody into their own: a doctor may try out the own code. Who only followed the doctor may come closer. */
export function bindContact(ownerId: string, userId: string, bindType: Way, since = new Date()) {
  if (ownerId === userId) return
  const id = keyOf(ownerId, userId)
  const known = bonds.get(id)
  if (known?.bindType === 'INTEREST') known.bindType = bindType
  if (!known) bonds.set(id, { id, ownerId, userId, bindType, bindDate: timeStamp(since) })
}

/** Who follows a doctor no longer, and came by no other way, leaves the contacts. */
export function unbindFollower(ownerId: string, userId: string) {
  const id = keyOf(ownerId, userId)
  if (bonds.get(id)?.bindType === 'INTEREST') bonds.delete(id)
}

/** Takes somebody who has left out of everybody's contacts, and theirs with them. */
export function leaveContacts({ id: userId }: Pick<Person, 'id'>) {
  for (const [id, bond] of bonds) if ([bond.ownerId, bond.userId].includes(userId)) bonds.delete(id)
  for (const [id, group] of groups) {
    group.members.delete(userId)
    if (group.ownerId === userId) groups.delete(id)
  }
}

export interface Group extends Versioned {
  id: string
  ownerId: string
  groupName: string
  members: Set<string>
}
export const groups = new Map<string, Group>()
