/*
 * Registers the answers about doctors: looking one up, searching and filtering, expert teams, the
 * services on offer, and the colleagues and assistants beside them. Handlers read the shared
 * tables, end early through gone, refuse or forbid, and let pageOf cut the longer lists. Records
 * of consulting doctors pass through seenBy with the reader's id before they leave, while actsFor
 * decides who gets what is meant for the doctor's own side. Handlers registered with answerAnyone
 * also run without a signed-in caller, which is why they read caller?.id.
 */
import { toDataURL } from 'qrcode'
import { finds } from '@/common/search'
import { weixinQrPrefix } from '@/common/settings'
import * as api from '@/features/doctors/api'
import type { AssistantInfo, ConsultDoctor, DoctorService, TeamDoctor } from '@/features/doctors/records'
import { getIhospAssistantByUserId } from '@/store/api'
import { boardsOfAssistant } from '../engines/boards'
import { actsFor, isFirstOrder, serviceOf } from '../engines/consultations/orders'
import { contactsFor } from '../engines/contacts'
import { follow, followersOf, follows, ownDoctors, seenBy } from '../engines/doctors'
import { colleaguesOf, consultDoctorOf, consultDoctors, departments, doctorBanners, expertTeams, partnerDoctors, recordOf, workPlans } from '../tables/doctors'
import { everybody, personOf, publicRecord, type Person } from '../tables/people'
import { sharePictures } from '../tables/finder'
import { doctorServices } from '../tables/services'
import { answer, answerAnyone, forbid, gone, pageOf, refuse } from '../wiring/answer'
import { flag, paging, text } from '../wiring/fields'
import { escape, site } from '../wiring/sites'

/** A code that patients scan; see `getSceneByQrCodeUrl`. */
const codeOf = (scene: string) => toDataURL(`${weixinQrPrefix}q/${scene}`, { width: 480, margin: 2 })

answer(api.getIhospDoctorByDocId, { doctorId: text, doctorUserId: text }, async ({ doctorId, doctorUserId }, caller) => {
  // A filled doctorUserId wins and an empty one falls back to doctorId, so here both are taken as
  // ids of persons.
  const doctor = personOf(doctorUserId || doctorId)
  // A person without an ihospDoctorId gets the same reply as an unknown id, so this answer does
  // not tell which other people exist.
  if (!doctor?.ihospDoctorId) return gone('没有找到该医生')
  const record = seenBy(caller.id, recordOf(doctor))
  // The code is drawn only for callers who act for the doctor; others get the record without it.
  // For the person 2002 its text ends in "doctor/2002", and getSceneByQrCodeUrl compares that last
  // part with cloudUserId, so the person's id has to go in here, not the id of the doctor record.
  return actsFor(caller, doctor.id) ? { ...record, sceneCodeQueryResp: { sceneQrcodeImgUrl: await codeOf(`doctor/${doctor.id}`) } } : record
})

/** Who follows a doctor, for the doctor. */
answer(api.getMyPatientUserInterest, { doctorUserId: text, keyword: text, ...paging }, ({ doctorUserId, keyword, ...query }, caller) => {
  if (!actsFor(caller, doctorUserId)) forbid('您无权查看该医生的粉丝')
  // The keyword is applied before paging, so pages are cut from the matches and not from all
  // followers.
  const followers = followersOf(doctorUserId).filter(({ userName }) => finds(keyword, userName))
  // Three fields are copied by name, so nothing else from a follower's record reaches the doctor.
  return pageOf(followers, query, ({ id, userName, headImgUrl }) => ({ id, userName, headImgUrl }))
})

// The two parameters are different keys: doctorUserId is compared with cloudUserId, ihospDoctorId
// with the record's own id. A filled doctorUserId decides alone; if it matches nobody, the other
// one is not tried.
answerAnyone(api.getIhospDoctorById, { ihospDoctorId: text, doctorUserId: text }, ({ ihospDoctorId, doctorUserId }, caller) => {
  const doctor = consultDoctors().find(({ id, cloudUserId }) => (doctorUserId ? cloudUserId === doctorUserId : id === ihospDoctorId)) ?? gone('没有找到该医生')
  return seenBy(caller?.id, doctor)
})

answer(api.getIhospDoctorListByAssId, paging, (query, caller) => {
  // Adds up the unread counts of the boards this assistant has with one doctor. Boards with 2, 0
  // and 3 unread give 5, and no boards give 0.
  const unread = (doctorId: string) => boardsOfAssistant(caller, doctorId).reduce((sum, { unReadCnt }) => sum + unReadCnt, 0)
  // assistantOf may be absent; the optional call then yields undefined, which filters out every
  // doctor, so a caller who assists nobody gets an empty list.
  const served = consultDoctors().filter(({ cloudUserId }) => caller.assistantOf?.includes(cloudUserId))
  return pageOf(served, query, doctor => ({ ...doctor, unReadCnt: unread(doctor.cloudUserId), bindCnt: contactsFor(caller, doctor.cloudUserId).length }))
})

// --- finding doctors --------------------------------------------------------------------------------

/** Whether a word names the doctor, the department, the hospital or what the doctor is good at. */
const isMeant = ({ doctorName, hospitalDeptName, hospitalName, advantage }: ConsultDoctor, keyword: string) => finds(keyword, doctorName, hospitalDeptName, hospitalName, advantage)

answer(api.getPatientDoctorListByParam, { queryFlag: text, keyword: text, ...paging }, ({ queryFlag, keyword, ...query }, caller) => {
  // Only the flag for own doctors narrows the starting list. Any other value, the one for followed
  // doctors included, starts from all consulting doctors.
  const doctors = queryFlag === api.queryFlags.own ? ownDoctors(caller) : consultDoctors()
  // The follow test counts only under its own flag; under other flags the first half is true and
  // the keyword alone decides.
  const found = doctors.filter(doctor => (queryFlag !== api.queryFlags.followed || follows(caller.id, doctor.cloudUserId)) && isMeant(doctor, keyword))
  return pageOf(found, query, doctor => seenBy(caller.id, doctor))
})

const filters = { baseDeptId: text, hospitalGrade: text, professionalTitle: text, keyword: text, recommendFlag: text }
answerAnyone(api.queryIhospDoctorListByParam, { ...filters, ...paging }, ({ baseDeptId, hospitalGrade, professionalTitle, keyword, recommendFlag, ...query }, caller) => {
  // The filter arrives as a department's id, but doctors carry the department's name, so the id is
  // translated once before filtering. An unknown id gives undefined, which equals no named
  // department.
  const department = departments.find(({ id }) => id === baseDeptId)?.tagName
  // With recommendFlag '1' partner doctors are left out; otherwise they follow after the
  // consulting doctors. An empty filter is passed over, and those that are filled must all hold
  // for a doctor to stay.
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
// Only 'app_drug_search' gets the share pictures; any other type, an empty one included, gets the
// doctors' banners.
answerAnyone(api.queryBannerListByAppAndRoleAndType, { bannerType: text }, ({ bannerType }) => (bannerType === 'app_drug_search' ? sharePictures : doctorBanners))

answer(api.saveDoctorUserAccessLog, () => null)
/**
 * The link handed out and the page registered below share this path, so they cannot drift apart.
 */
const PARTNER = '/partner/doctor'
answer(api.queryDoctorDetailPageUrl, { doctorId: text }, ({ doctorId }) => `${PARTNER}?id=${encodeURIComponent(doctorId)}`)
site(PARTNER, ({ searchParams }) => {
  // Without an id in the address get returns null, which matches no partner, so the page shows the
  // not-found title above an empty body.
  const doctor = partnerDoctors.find(({ doctorId }) => doctorId === searchParams.get('id'))
  return {
    title: doctor?.doctorName ?? '没有找到该医生',
    body: doctor ? `<p class="card">${escape(`${doctor.hospitalName}　${doctor.hospitalDeptName}`)}</p><p>擅长：${escape(doctor.advantage ?? '')}</p>` : '',
  }
})

// --- one doctor -------------------------------------------------------------------------------------

answer(api.userInterestEdit, { toUserId: text, interestFlag: flag }, ({ toUserId, interestFlag }, caller) => follow(caller, toUserId, interestFlag === '1'))
// A doctor without a plan gets an empty list, not an error.
answerAnyone(api.queryDoctorWorkPlanList, { doctorId: text }, ({ doctorId }) => workPlans.get(doctorId) ?? [])

// --- expert teams -----------------------------------------------------------------------------------

const teamOf = (id: string) => expertTeams.find(team => team.id === id) ?? gone('没有找到该团队')
// The members are raw user ids, so they are taken out here and in getIhospTeamById;
// queryAppIhospTeamDoctorList is where they leave, turned into doctors.
answerAnyone(api.queryIhospTeamPageList, paging, query => pageOf(expertTeams, query, ({ members: _, ...team }) => team))
answerAnyone(api.getIhospTeamById, { id: text }, ({ id }) => {
  const { members: _, ...team } = teamOf(id)
  return team
})
answerAnyone(api.queryAppIhospTeamDoctorList, { id: text }, ({ id }, caller) =>
  teamOf(id).members.map(userId => {
    // The record's id is renamed to ihospDoctorId and cloudUserId is dropped. The assertion rests
    // on the tables: each member of a team must also be found by consultDoctorOf, so add both
    // together.
    const { id: ihospDoctorId, cloudUserId: _, ...doctor } = seenBy(caller?.id, consultDoctorOf(userId)!)
    return { ...doctor, ihospDoctorId }
  }),
)

// --- what doctors offer -----------------------------------------------------------------------------

/** Whoever signed in learns whether the price of a first order is theirs. */
const offeredTo = (caller: Person | undefined, service: DoctorService): DoctorService =>
  caller ? { ...service, isUseFirstPreferential: isFirstOrder(service, caller.id) ? '1' : '0' } : service

// Services whose showFlag is not '1' stay out of the list, and an empty serviceType lets all kinds
// through. offeredTo then adds the mark about a first order, but only for a signed-in caller.
answerAnyone(api.getDoctorServiceList, { doctorId: text, serviceType: text }, ({ doctorId, serviceType }, caller) =>
  doctorServices
    .filter(service => service.doctorId === doctorId && service.showFlag === '1' && (!serviceType || service.serviceType === serviceType))
    .map(service => offeredTo(caller, service)),
)

/** One entry for each kind that patients find. */
answer(api.getDoctorServiceTypeList, { doctorId: text }, ({ doctorId }) => {
  const offered = doctorServices.filter(service => service.doctorId === doctorId && service.showFlag === '1')
  // The Map keeps one entry for each serviceType. A repeated key keeps the place of its first
  // service but takes the name of its last: services of kinds A, B, A give A, B, with A named as
  // in the third.
  return [...new Map(offered.map(({ serviceType, serviceTypeName }) => [serviceType, { serviceType, serviceTypeName }])).values()]
})

answerAnyone(api.getDoctorServiceById, { id: text }, ({ id }, caller) => offeredTo(caller, serviceOf(id)))

answerAnyone(api.getDoctorRelQuickPreDiagnosisSvc, { id: text }, ({ id }) => {
  // The id is that of the doctor record, while services refer to the doctor's cloudUserId, so the
  // doctor is looked up first. An unknown doctor leaves undefined to compare, no service fits, and
  // the caller gets the refusal below.
  const doctor = consultDoctors().find(doctor => doctor.id === id)
  return (
    doctorServices.find(({ doctorId, serviceType, showFlag }) => doctorId === doctor?.cloudUserId && serviceType === 'PRE_DIAGNOSIS' && showFlag === '1') ??
    refuse('该医生暂未开通诊前咨询')
  )
})
// The question is whether the first-order price has been used, so the result is turned round: true
// as soon as isFirstOrder says no.
answerAnyone(api.queryUseFirstPreferentialStatus, { doctorSvcId: text }, ({ doctorSvcId }, caller) => !isFirstOrder(serviceOf(doctorSvcId), caller?.id))

/**
 * Returns a copy with the code added, so the code is not stored on the service. For the service
 * 52001-1 the text ends in "service/52001-1", the form that getSceneByQrCodeUrl reads back.
 */
const withCode = async (service: DoctorService): Promise<DoctorService> => ({
  ...service,
  sceneCodeQueryResp: { sceneQrcodeImgUrl: await codeOf(`service/${service.id}`) },
})

// Unlike getDoctorServiceList, this list keeps services with any showFlag, so the doctor's side
// can find a hidden one and show it again.
answer(api.queryDoctorSvcList, { doctorId: text, ...paging }, async ({ doctorId, ...query }, caller) => {
  if (!actsFor(caller, doctorId)) forbid('您无权查看该医生的服务')
  // withCode is asynchronous, so pageOf returns a list of promises. It is split from the rest of
  // the page to be awaited below; sent as it is, the services would turn into empty objects.
  const { dataList, ...page } = pageOf(
    doctorServices.filter(service => service.doctorId === doctorId),
    query,
    withCode,
  )
  return { ...page, dataList: await Promise.all(dataList) }
})
answer(api.updateIhospDoctorSvcShowFlag, { id: text, showFlag: flag }, ({ id, showFlag }, caller) => {
  // The service comes first because only it tells which doctor the caller must act for. The right
  // is checked before showFlag is written into the record.
  const service = serviceOf(id)
  if (!actsFor(caller, service.doctorId)) refuse('您无权修改该服务')
  service.showFlag = showFlag
})

// --- who stands beside ------------------------------------------------------------------------------

/** What a pharmacist's card tells to customers. */
function pharmacistCard(id: string): api.DoctorInfo {
  const pharmacist = personOf(id)
  if (pharmacist?.doctorServiceType !== 'PHARMACIST') return gone('没有找到该药师')
  const { userName, headImgUrl } = pharmacist
  return { id, userName, doctorName: userName, headImgUrl, mobilePhone: '', weChat: `chenghe_${id}`, weChatQrcodeUrl: '/static/imgs/online-medicine/tengxunQRCode.png' }
}
// An empty id or the caller's own gives the caller's public record. Any other id goes to
// pharmacistCard, which answers for pharmacists alone and leaves the telephone number empty.
answer(api.getDoctorInfo, { id: text }, ({ id }, caller) => (id && id !== caller.id ? pharmacistCard(id) : publicRecord(caller)))

/**
 * The record gets an id of its own by a prefix: person 3001 becomes "a3001", while userId and
 * doctorId both keep the plain "3001".
 */
const assistantRecord = ({ id, userName, headImgUrl, mobilePhone, hospitalName, hospitalDeptName }: Person): AssistantInfo => ({
  id: `a${id}`,
  userId: id,
  doctorId: id,
  doctorName: userName,
  headImgUrl,
  mobilePhone,
  hospitalName,
  hospitalDeptName,
})
answer(getIhospAssistantByUserId, (_, caller) => assistantRecord(caller))

/**
 * Relies on consultDoctorOf knowing every id listed in colleaguesOf; an id without a doctor would
 * throw when taken apart.
 */
function colleague(userId: string, teamName: string): TeamDoctor {
  const { doctorName, headImgUrl, deptName, hospitalName } = consultDoctorOf(userId)!
  return { doctorId: userId, doctorName, headImgUrl, deptName, teamName, hospitalName }
}
answer(api.queryExpertTeamDoctorByDoctorList, { userId: text }, ({ userId }) => {
  // A doctor without an entry falls back to no members, and the answer is an empty object.
  // Otherwise the grouping by letter is kept and each id is replaced by a card with the shared
  // teamName.
  const { teamName = '', members = {} } = colleaguesOf.get(userId) ?? {}
  return Object.fromEntries(Object.entries(members).map(([letter, ids]) => [letter, ids.map(id => colleague(id, teamName))]))
})
/** With their telephone numbers, for those who work together. */
answer(api.queryIhospAssistantByDoctor, { doctorUserId: text }, ({ doctorUserId }, caller) =>
  actsFor(caller, doctorUserId)
    ? everybody()
        .filter(({ assistantOf }) => assistantOf?.includes(doctorUserId))
        .map(assistantRecord)
    : forbid('您无权查看该医生的助理'),
)
