import { defineStore } from 'pinia'
import type { Recipient, RecipientGroup, Scope } from './records'

/** Whom a doctor's next message or post reaches. */
export interface Recipients {
  /** Nothing until the user has chosen. */
  scope?: Scope
  people: Recipient[]
  groups: RecipientGroup[]
}

/** What was chosen last for each doctor, by the user id: an assistant writes for several. */
const useChosen = defineStore('recipients', { kept: true, state: () => ({ of: {} as Record<string, Recipients> }) })

export function useRecipients(doctorId: string) {
  const { of } = useChosen()
  of[doctorId] ??= { people: [], groups: [] }
  return of[doctorId]
}

/** Those chosen by hand, then the members of the groups. */
export const chosenOf = ({ people, groups }: Recipients) => [...people, ...groups.flatMap(({ users }) => users)]
export const namesOf = (recipients: Recipient[]) => recipients.map(({ userName }) => userName).join('，')
/** How a scope is sent. */
export const idsOf = (recipients: Recipients) => (recipients.scope === 'ALL' ? [] : chosenOf(recipients).map(({ cloudUserId }) => cloudUserId))
export const isNobody = (recipients: Recipients) => recipients.scope !== 'ALL' && !chosenOf(recipients).length
