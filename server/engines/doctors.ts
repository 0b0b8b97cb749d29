import { isSold } from '@/features/consultations/records'
import type { ConsultDoctor } from '@/features/doctors/records'
import { bindContact, unbindFollower } from '../tables/contacts'
import { colleaguesOf, consultDoctorOf, doctorProfiles, expertTeams } from '../tables/doctors'
import { personOf, type Person } from '../tables/people'
import { gone, refuse } from '../wiring/answer'
import { boardsOf } from './boards'
import { conversationsOf } from './chats'
import { consultations, soldBy } from './consultations/orders'

// Which doctors a patient has: by a scanned code, by a consultation, by following them. All ids are user ids.

/** The newest first. */
const bound = new Map<string, string[]>()
export const boundDoctorsOf = (patientId: string) => bound.get(patientId) ?? []

export function bindDoctor(patientId: string, doctorId: string) {
  if (!consultDoctorOf(doctorId)) gone('没有找到该医生')
  bound.set(patientId, [doctorId, ...boundDoctorsOf(patientId)])
  bindContact(doctorId, patientId, 'SCAN')
}

/** The followers of each doctor, beside those from before. */
const followers = new Map<string, Set<string>>()
const idsOfFollowers = (doctorId: string) => followers.get(doctorId) ?? new Set<string>()
/** The last who came stands first. */
export const followersOf = (doctorId: string) => [...idsOfFollowers(doctorId)].reverse().flatMap(id => personOf(id) ?? [])
export const follows = (patientId: string | undefined, doctorId: string) => !!patientId && idsOfFollowers(doctorId).has(patientId)

export function follow(patient: Pick<Person, 'id'>, doctorId: string, wanted: boolean) {
  if (!consultDoctorOf(doctorId)) gone('没有找到该医生')
  if (doctorId === patient.id) refuse('不能关注自己')
  const known = idsOfFollowers(doctorId)
  if (wanted) known.add(patient.id)
  else known.delete(patient.id)
  followers.set(doctorId, known)
  if (wanted) bindContact(doctorId, patient.id, 'INTEREST')
  else unbindFollower(doctorId, patient.id)
}

/** Patients find a doctor no longer who has left, neither among their own nor in a team; and nobody is followed by who has left. */
export function leaveDoctors({ id }: Person) {
  const isOther = (other: string) => other !== id
  for (const [patientId, doctorIds] of bound) bound.set(patientId, doctorIds.filter(isOther))
  for (const fans of followers.values()) fans.delete(id)
  for (const team of expertTeams) team.members = team.members.filter(isOther)
  for (const { members } of colleaguesOf.values()) for (const initial in members) members[initial] = members[initial].filter(isOther)
  doctorProfiles.delete(id)
}

/** A doctor as a patient sees them. */
export function seenBy(patientId: string | undefined, doctor: ConsultDoctor): ConsultDoctor {
  const { fansCnt = 0, svcUsedNum = 0, cloudUserId } = doctor
  return {
    ...doctor,
    fansCnt: fansCnt + idsOfFollowers(cloudUserId).size,
    svcUsedNum: svcUsedNum + soldBy(cloudUserId).length,
    interestFlag: follows(patientId, cloudUserId) ? '1' : '0',
  }
}

/** The doctors whom a patient knows from a code or a consultation, with how many of their messages are unread. */
export function ownDoctors(patient: Person): ConsultDoctor[] {
  const consulted = consultations.of(patient, 'patient').filter(order => order.payDate || isSold(order))
  const ids = new Set([...boundDoctorsOf(patient.id), ...consulted.map(({ orderSvcDetail }) => orderSvcDetail.doctorId)])
  const chats = new Map(conversationsOf(patient.id, 'NORMAL').map(({ userID, unreadCount }) => [userID, unreadCount]))
  const boards = new Map(boardsOf(patient, { cloudUserId: patient.id, serviceType: 'IHOSP' }, 'NORMAL').map(({ doctorUserId, unReadCnt }) => [doctorUserId, unReadCnt]))
  return [...ids].flatMap(id => {
    const doctor = consultDoctorOf(id)
    return doctor ? [{ ...doctor, unReadCnt: (chats.get(id) ?? 0) + (boards.get(id) ?? 0) }] : []
  })
}
