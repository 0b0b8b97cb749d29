import { rowsOf } from '@/common/records'
import { contactService } from '@/features/contacts/contactService'
import { UserError } from '@/platform/userError'
import type { Recipient, RecipientGroup, Scope } from './records'

/** Whom a doctor's message or post reaches; each has its own, in its form's words. */
export interface Recipients {
  /** Nothing until the user has chosen. */
  scope?: Scope
  people: Recipient[]
  groups: RecipientGroup[]
}

/** A new message or post is for nobody until somebody is chosen, whoever got the last one. */
export const nobody = (): Recipients => ({ people: [], groups: [] })

/** The doctor's groups that have members, or some of them. */
export async function groupsOf(doctorId: string, ids?: string[]): Promise<RecipientGroup[]> {
  const service = contactService(doctorId)
  const named = rowsOf(await service.groups()).filter(({ id }) => (ids ? ids.includes(id) : String(id) !== '0'))
  const found = named.map(async ({ id, groupName }) => ({
    id,
    groupName: groupName ?? '',
    users: (await service.members(id)).map(({ cloudUserId, userName }) => ({ cloudUserId, userName })),
  }))
  return (await Promise.all(found)).filter(({ users }) => users.length)
}

/** Who belongs to the chosen groups may have changed since they were chosen: ask before anything goes out to them. Always true. */
export async function renewGroups(recipients: Recipients, doctorId: string) {
  if (!recipients.groups.length) return true
  recipients.groups = await groupsOf(
    doctorId,
    recipients.groups.map(({ id }) => id),
  )
  if (isNobody(recipients)) throw new UserError('所选分组里已没有患者，请重新选择')
  return true
}

/** How many patients a doctor has. */
export async function countAll(doctorId: string) {
  const byInitial = (await contactService(doctorId).people()) ?? {}
  return new Set(Object.values(byInitial).flatMap(people => (people ?? []).map(({ cloudUserId }) => cloudUserId))).size
}

/** Those chosen by hand, then the members of the groups. */
export const chosenOf = ({ people, groups }: Recipients) => [...people, ...groups.flatMap(({ users }) => users)]
export const namesOf = (recipients: Recipient[]) => recipients.map(({ userName }) => userName).join('，')
/** How a scope is sent. */
export const idsOf = (recipients: Recipients) => (recipients.scope === 'ALL' ? [] : chosenOf(recipients).map(({ cloudUserId }) => cloudUserId))
/** How many people that are: some were chosen by hand and with a group. */
export const countOf = (recipients: Recipients) => new Set(idsOf(recipients)).size
export const isNobody = (recipients: Recipients) => recipients.scope !== 'ALL' && !chosenOf(recipients).length
