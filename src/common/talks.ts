import type { ConsultOrder } from '@/features/consultations/records'
import type { TempSession } from '@/features/contacts/records'

// Which order and which temporary session belongs to which talk. Server and app both ask here: who may write follows from it.

/** Two persons alone, or a group. Who joined the two knows their talk by the id of a group as well. */
export interface Talk {
  pair?: [one: string, other: string]
  groupId?: string
}

const talkIn = (groupId: string | undefined, patientId: string, staffId: string): Talk => (groupId ? { groupId } : { pair: [patientId, staffId] })

/**
 * Where an order is spoken of. A team's has no talk before its group meets: what patient and doctor tell each other alone is none
 * of the team's business.
 */
export function talkOfOrder({ orderSvcDetail, ...order }: ConsultOrder): Talk | undefined {
  const { doctorId = '', groupId, memberList } = orderSvcDetail ?? order
  return memberList?.length && !groupId ? undefined : talkIn(groupId, order.buyerUserId, doctorId)
}

/** Whoever has begun a temporary session. */
export const speakerIn = ({ assistantUserId, doctorUserId }: TempSession) => assistantUserId ?? doctorUserId

/** Where a temporary session lets its members write: alone with the patient, or in its group. */
export const talkOfSession = (session: TempSession) => talkIn(session.groupId, session.cloudUserId, speakerIn(session))

export const isSameTalk = (one: Talk | undefined, other: Talk) => !!one && (one.pair ? one.pair.every(id => other.pair?.includes(id)) : one.groupId === other.groupId)

/** What somebody calls a talk: by the other person, or by the group's id. */
export const nameOfTalk = ({ pair, groupId = '' }: Talk, userId: string) => (pair?.includes(userId) ? pair.find(id => id !== userId)! : groupId)
