import * as api from '@/features/doctors/api'
import type { ConsultDoctor } from '@/features/doctors/records'
import { boardsOfAssistant } from '../engines/boards'
import { follow, follows, ownDoctors, seenBy } from '../engines/doctors'
import { consultDoctorOf, consultDoctors, departments, doctorBanners, expertTeams, partnerDoctors, recordOf, workPlans } from '../tables/doctors'
import { personOf } from '../tables/people'
import { answer, answerAnyone, pageOf, refuse } from '../wiring/answer'
import { flag, paging, text } from '../wiring/fields'
import { escape, site } from '../wiring/sites'

answer(api.getIhospDoctorByDocId, { doctorId: text, doctorUserId: text }, ({ doctorId, doctorUserId }, caller) => {
  const doctor = personOf(doctorUserId || doctorId)
  return doctor?.ihospDoctorId ? seenBy(caller.id, recordOf(doctor)) : refuse('没有找到该医生')
})

answerAnyone(api.getIhospDoctorById, { ihospDoctorId: text, doctorUserId: text }, ({ ihospDoctorId, doctorUserId }, caller) => {
  const doctor = consultDoctors().find(({ id, cloudUserId }) => (doctorUserId ? cloudUserId === doctorUserId : id === ihospDoctorId)) ?? refuse('没有找到该医生')
  return seenBy(caller?.id, doctor)
})

answer(api.getIhospDoctorListByAssId, paging, (query, caller) => {
  const unread = (doctorId: string) => boardsOfAssistant(caller, doctorId).reduce((sum, { unReadCnt }) => sum + unReadCnt, 0)
  const served = consultDoctors().filter(({ cloudUserId }) => caller.assistantOf?.includes(cloudUserId))
  return pageOf(served, query, doctor => ({ ...doctor, unReadCnt: unread(doctor.cloudUserId) }))
})

// --- finding doctors --------------------------------------------------------------------------------

/** Whether a word names the doctor, the department, the hospital or what the doctor is good at. */
const isMeant = ({ doctorName, hospitalDeptName, hospitalName, advantage }: ConsultDoctor, keyword: string) =>
  [doctorName, hospitalDeptName, hospitalName, advantage].some(words => words?.includes(keyword.trim()))

answer(api.getPatientDoctorListByParam, { queryFlag: text, keyword: text, ...paging }, ({ queryFlag, keyword, ...query }, caller) => {
  const doctors = queryFlag === api.queryFlags.own ? ownDoctors(caller) : consultDoctors()
  const found = doctors.filter(doctor => (queryFlag !== api.queryFlags.followed || follows(caller.id, doctor.cloudUserId)) && isMeant(doctor, keyword))
  return pageOf(found, query, doctor => seenBy(caller.id, doctor))
})

const filters = { baseDeptId: text, hospitalGrade: text, professionalTitle: text, keyword: text, recommendFlag: text }
answerAnyone(api.queryIhospDoctorListByParam, { ...filters, ...paging }, ({ baseDeptId, hospitalGrade, professionalTitle, keyword, recommendFlag, ...query }, caller) => {
  const department = departments.find(({ id }) => id === baseDeptId)?.tagName
  const found = (recommendFlag === '1' ? consultDoctors() : [...consultDoctors(), ...partnerDoctors]).filter(
    doctor =>
      (!baseDeptId || doctor.hospitalDeptName === department) &&
      (!hospitalGrade || doctor.hospitalGrade === hospitalGrade) &&
      (!professionalTitle || doctor.professionalTitle === professionalTitle) &&
      isMeant(doctor, keyword),
  )
  return pageOf(found, query, doctor => seenBy(caller?.id, doctor))
})
answerAnyone(api.queryDoctorTagList, paging, query => pageOf(departments, query))
answerAnyone(api.queryBannerListByAppAndRoleAndType, () => doctorBanners)

answer(api.saveDoctorUserAccessLog, () => null)
const PARTNER = '/partner/doctor'
answer(api.queryDoctorDetailPageUrl, { doctorId: text }, ({ doctorId }) => `${PARTNER}?id=${encodeURIComponent(doctorId)}`)
site(PARTNER, ({ searchParams }) => {
  const doctor = partnerDoctors.find(({ doctorId }) => doctorId === searchParams.get('id'))
  return { title: doctor?.doctorName ?? '没有找到该医生', body: doctor ? `<p class="card">${escape(`${doctor.hospitalName}　${doctor.hospitalDeptName}`)}</p><p>擅长：${escape(doctor.advantage ?? '')}</p>` : '' }
})

// --- one doctor -------------------------------------------------------------------------------------

answer(api.userInterestEdit, { toUserId: text, interestFlag: flag }, ({ toUserId, interestFlag }, caller) => follow(caller, toUserId, interestFlag === '1'))
answerAnyone(api.queryDoctorWorkPlanList, { doctorId: text }, ({ doctorId }) => workPlans.get(doctorId) ?? [])

// --- expert teams -----------------------------------------------------------------------------------

const teamOf = (id: string) => expertTeams.find(team => team.id === id) ?? refuse('没有找到该团队')
answerAnyone(api.queryIhospTeamPageList, paging, query => pageOf(expertTeams, query, ({ members: _, ...team }) => team))
answerAnyone(api.getIhospTeamById, { id: text }, ({ id }) => {
  const { members: _, ...team } = teamOf(id)
  return team
})
answerAnyone(api.queryAppIhospTeamDoctorList, { id: text }, ({ id }, caller) =>
  teamOf(id).members.map(userId => {
    const { id: ihospDoctorId, cloudUserId: _, ...doctor } = seenBy(caller?.id, consultDoctorOf(userId)!)
    return { ...doctor, ihospDoctorId }
  }),
)
