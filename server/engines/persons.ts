import { userPatients } from '../seeds/patients'
import { refuse } from '../wiring/answer'
import type { Person } from '../wiring/people'

// The visiting persons that users keep: for whom they consult doctors and order drugs.

export const personsOf = (userId: string) => userPatients.filter(({ cloudUserId }) => cloudUserId === userId)

/** A visiting person, for the user who keeps the record. */
export const ownPerson = ({ id: userId }: Person, id: string) => personsOf(userId).find(person => person.id === id) ?? refuse('就诊人不存在')
