/*
 * Lays out the home and shop pages and answers for what surrounds them: features by role, shops,
 * advisers, bound doctors and scanned codes. The layouts are registered at loading, while their
 * items come from functions. A scanned code is first resolved by getSceneByQrCodeUrl, whose
 * doctorId is the kind of id that addUserDoctorBind stores and queryPatientLeaveMsgPageList later
 * turns back into doctors.
 */
import * as api from '@/features/home/api'
import { bindDoctor, boundDoctorsOf } from '../engines/doctors'
import { layOut } from '../engines/pages'
import { broadcasts } from '../tables/articles'
import { consultDoctorOf, consultDoctors } from '../tables/doctors'
import * as content from '../tables/pages'
import { everybody } from '../tables/people'
import { shops } from '../tables/shops'
import { answer, answerAnyone, pageOf, refuse } from '../wiring/answer'
import { keyOf, oneOf, paging, text } from '../wiring/fields'

// The order here is the order given to layOut. Items are passed as functions, so tables are read
// when a function runs and not at loading; content.experts is such a function already. The two
// entries without items bring only a key and a title.
layOut('NORMAL_HOME_PAGE', [
  { viewKey: 'NORMAL_HOME_PAGE_HEAD', items: () => content.services },
  { viewKey: 'BANNER', items: () => content.banners },
  { viewKey: 'NORMAL_HOME_PAGE_DOCTOR', moduleName: '我的医生' },
  { viewKey: 'HOT_MEDICAL_SERVICE', moduleName: '在线咨询', moduleSubTitle: '足不出户，名医问诊', items: () => content.consultations },
  { viewKey: 'EXPERT_SUGGEST', moduleName: '专家推荐', items: content.experts },
  { viewKey: 'BUY_DRUG', moduleName: '便捷购药', moduleSubTitle: '正品保障，药师把关', items: () => content.waysToBuy },
  { viewKey: 'HOT_DRUG', moduleName: '热销药品', items: () => content.hotDrugs },
  { viewKey: 'IMAGE', items: () => content.strips },
  { viewKey: 'MY_STORE', moduleName: '推荐药房', items: () => shops.slice(0, 3) },
  { viewKey: 'LIVE', moduleName: '名医直播', items: () => broadcasts.slice(0, 2) },
  { viewKey: 'MY_ARTICLE', moduleName: '热门资讯' },
])
layOut('NORMAL_SHOP_PAGE', [{ viewKey: 'IMAGE', items: () => content.posters }])

// Doctors get the features for their doctorServiceType ahead of those for the role; other roles
// get the role's alone. A type without an entry adds nothing.
answer(api.getSubApplyListByRole, { roleId: keyOf(content.featuresOf) }, ({ roleId }, { doctorServiceType = '' }) => [
  ...((roleId === 'DOCTOR' && content.featuresOfDoctors[doctorServiceType]) || []),
  ...content.featuresOf[roleId],
])
answerAnyone(api.queryAllShopList, paging, query => pageOf(shops, query))
answer(api.queryDoctorInfoList, { doctorServiceType: oneOf('DOCTOR', 'PHARMACIST'), ...paging }, ({ doctorServiceType, ...query }) => {
  const advisers = everybody().filter(person => person.doctorServiceType === doctorServiceType)
  return pageOf(advisers, query, ({ id, userName }) => {
    // Advisers without a doctor record, for whom consultDoctorOf finds nothing, fall back to their
    // own id and userName; picture and title stay undefined. For the others the id is that of the
    // doctor record, not the person's.
    const { id: doctorId = id, doctorName = userName, headImgUrl, professionalTitle } = consultDoctorOf(id) ?? {}
    return { id: doctorId, doctorName, headImgUrl, professionalTitle }
  })
})

answer(api.queryPatientLeaveMsgPageList, paging, (query, { id }) => {
  return pageOf(boundDoctorsOf(id), query, doctorUserId => {
    const { doctorName, id: ihospDoctorId, headImgUrl: doctorHeadUrl, professionalTitle, hospitalName } = consultDoctorOf(doctorUserId)!
    return { doctorUserId, doctorName, ihospDoctorId, doctorHeadUrl, professionalTitle, hospitalName }
  })
})

// The codes that doctors hand out: ".../doctor/2002" for the doctor, ".../service/52001-1" for one of the services.
answer(api.getSceneByQrCodeUrl, { id: text }, ({ id }) => {
  // ".../service/52001-1" gives the kind "service" and the code "52001-1". A text that does not
  // match leaves both undefined, so it passes the service branch, finds no doctor and is refused.
  const [, kind, code] = id.match(/\/(doctor|service)\/([\w-]+)$/) ?? []
  if (kind === 'service') return { sceneUseType: 'DOCTOR_SVC', refObjId: code, doctorId: '' }
  const doctor = consultDoctors().find(({ cloudUserId }) => cloudUserId === code) ?? refuse('二维码已失效')
  return { sceneUseType: 'DOCTOR', refObjId: doctor.id, doctorId: doctor.cloudUserId }
})
answer(api.saveDoctorSvcScanRecord, () => null)

answer(api.addUserDoctorBind, { doctorId: text, userName: text }, ({ doctorId, userName }, caller) => {
  // Has to come before bindDoctor. The number sent along lets the app tell this refusal from
  // others.
  if (boundDoctorsOf(caller.id).includes(doctorId)) refuse('您已绑定该医生', Number(api.ALREADY_BOUND))
  bindDoctor(caller.id, doctorId)
  // Fills in the name only where the account has none; an existing name is kept.
  caller.userName ||= userName
  return doctorId
})
