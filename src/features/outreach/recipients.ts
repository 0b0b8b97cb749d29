import { rowsOf } from '@/common/records'
import { contactService } from '@/features/contacts/contactService'
import { getIhospDoctorByDocId } from '@/features/doctors/api'
import { useQuestions } from '@/platform/ownQuestions'
import { UserError } from '@/platform/userError'
import { useUser } from '@/store/user'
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

/** The patients of a doctor, by their user ids. */
async function patientsOf(doctorId: string) {
  const byInitial = (await contactService(doctorId).people()) ?? {}
  return new Set(Object.values(byInitial).flatMap(people => (people ?? []).map(({ cloudUserId }) => cloudUserId)))
}

/** Since they were chosen some may have left, and the groups may have got others: whom it reaches now, in words. */
async function renewed(recipients: Recipients, doctorId: string) {
  const patients = await patientsOf(doctorId)
  if (recipients.scope === 'ALL') return `通讯录中的所有患者（${patients.size}位）`
  const { people, groups } = recipients
  const ids = groups.map(({ id }) => id)
  recipients.groups = ids.length ? await groupsOf(doctorId, ids) : []
  recipients.people = people.filter(({ cloudUserId }) => patients.has(cloudUserId))
  if (isNobody(recipients)) throw new UserError('所选患者已不在通讯录中，请重新选择')
  return `${countOf(recipients)}位患者：${namesOf(chosenOf(recipients))}`
}

/** Asks before something reaches patients: how many they are, and in whose name an assistant writes to them. */
export function useReach(doctorId: string) {
  const { confirm } = useQuestions()
  const isOwn = doctorId === useUser().userId
  return async (recipients: Recipients, what: string, options: { title: string; confirmText: string }) => {
    const reached = await renewed(recipients, doctorId)
    const doctor = isOwn ? undefined : await getIhospDoctorByDocId({ doctorUserId: doctorId })
    return confirm(what + reached, { ...options, about: doctor && `以${doctor.doctorName}医生的名义`, cancelText: '再看看' })
  }
}

/** Those chosen by hand, then the members of the groups. */
const namedIn = ({ people, groups }: Recipients) => [...people, ...groups.flatMap(({ users }) => users)]
/** The same, each once: some were chosen by hand and with a group. */
export const chosenOf = (recipients: Recipients) => [...new Map(namedIn(recipients).map(person => [person.cloudUserId, person])).values()]
export const namesOf = (recipients: Recipient[]) => recipients.map(({ userName }) => userName).join('，')
/** How a scope is sent. */
export const idsOf = (recipients: Recipients) => (recipients.scope === 'ALL' ? [] : namedIn(recipients).map(({ cloudUserId }) => cloudUserId))
export const countOf = (recipients: Recipients) => chosenOf(recipients).length
export const isNobody = (recipients: Recipients) => recipients.scope !== 'ALL' && !namedIn(recipients).length
