import * as api from '@/features/doctors/api'
import type { ConsultDoctor } from '@/features/doctors/records'
import { boardsOfAssistant } from '../engines/boards'
import { consultDoctors, recordOf } from '../seeds/doctors'
import { answer, answerAnyone, pageOf, refuse } from '../wiring/answer'
import { paging, text } from '../wiring/fields'
import { personOf } from '../wiring/people'

/** The doctors whom patients follow, by user id. */
const follows = new Map([['1001', new Set(['2001', '2002', '2006'])]])

const isFollowed = (patientId: string, { cloudUserId }: ConsultDoctor) => !!follows.get(patientId)?.has(cloudUserId)

answer(api.getIhospDoctorByDocId, { doctorId: text, doctorUserId: text }, ({ doctorId, doctorUserId }) => {
  const doctor = personOf(doctorUserId || doctorId)
  return doctor?.ihospDoctorId ? recordOf(doctor) : refuse('没有找到该医生')
})

answerAnyone(api.getIhospDoctorById, { ihospDoctorId: text, doctorUserId: text }, ({ ihospDoctorId, doctorUserId }, caller) => {
  const doctor = consultDoctors.find(({ id, cloudUserId }) => (doctorUserId ? cloudUserId === doctorUserId : id === ihospDoctorId)) ?? refuse('没有找到该医生')
  return { ...doctor, interestFlag: caller && isFollowed(caller.id, doctor) ? '1' : '0' }
})

answer(api.getPatientDoctorListByParam, { queryFlag: text, keyword: text, ...paging }, ({ queryFlag, keyword, ...query }, { id }) => {
  const rows = consultDoctors
    .filter(doctor => (queryFlag === api.queryFlags.all ? doctor.doctorName.includes(keyword) : isFollowed(id, doctor)))
    .map(doctor => ({ ...doctor, interestFlag: isFollowed(id, doctor) ? '1' : '0' }))
  return pageOf(rows, query)
})

answer(api.getIhospDoctorListByAssId, paging, (query, caller) => {
  const unread = (doctorId: string) => boardsOfAssistant(caller, doctorId).reduce((sum, { unReadCnt }) => sum + unReadCnt, 0)
  const served = consultDoctors.filter(({ cloudUserId }) => caller.assistantOf?.includes(cloudUserId))
  return pageOf(served.map(doctor => ({ ...doctor, unReadCnt: unread(doctor.cloudUserId) })), query)
})
