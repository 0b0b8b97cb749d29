/*
 * Answers the calls a shop makes around a remote consultation: finding and entering patients,
 * listing doctors and pharmacists, and sending the request itself. Fields are checked by the
 * parsers named beside each endpoint before its handler gets them. A request is put together from
 * those fields, from what identityOf may tell of the patient and from the wanted drugs, and goes
 * to the requests engine, which hands back a task. The client gets that task's id and uses it in
 * the later calls for the queue, the reading, the cancelling and the rating, which look the task
 * up together with the caller. Written consultations go to consultPartner instead, after the drug
 * names have been tested.
 */
import { taskHealth } from '@/common/health'
import { $getIdCardInfo, ageToTell } from '@/common/identity'
import { flagOf } from '@/common/records'
import { isExactly } from '@/common/search'
import { thirdLoinPath } from '@/common/settings'
import * as api from '@/features/counter/api'
import type { OnlineDoctor, ShopDisease } from '@/features/counter/records'
import { queryHospitalDoctorList } from '@/features/desk/api'
import type { WantedDrugLine } from '@/features/prescription/records'
import { formerHealth, knownBy } from '../engines/health'
import { consultPartner } from '../engines/partnerWritten'
import { learnNumber, recognisePerson } from '../engines/persons'
import { mayLookFor, taskAsRead, visitFor } from '../engines/prescRecords'
import { checkSigns } from '../engines/prescriptionPdf'
import { wantedDrugs, wantedLines } from '../engines/shopDrugs'
import * as requests from '../engines/tasks/requests'
import * as tasks from '../engines/tasks/steps'
import { labelOf } from '../tables/dictionaries'
import { consultDoctorOf, consultDoctors, recordOf } from '../tables/doctors'
import { newId } from '../tables/ids'
import { everybody, isPharmacist, personByPhone, personOf, type Person } from '../tables/people'
import { counterPatients } from '../tables/persons'
import { shops } from '../tables/shops'
import { answer, answerAnyone, gone, pageOf, refuse } from '../wiring/answer'
import { filled, idCard, mobile, oneOf, optional, paging, text } from '../wiring/fields'
import { filePath, filePaths } from '../wiring/files'

// The shop's side of a consultation: what it needs before it asks, and the request itself.

// Patients.

answer(api.queryPatientInfoExactList, { keyword: filled, ...paging }, ({ keyword, ...query }, caller) => {
  // The keyword is put to mayLookFor as a phone number, even when it is a name or an identity
  // number. So the search is judged by what was typed, before a single record is looked at.
  if (!mayLookFor(caller, { mobilePhone: keyword })) refuse('您只能查看自己的就诊人')
  const found = counterPatients.filter(({ userName, mobilePhone, idCard }) => isExactly(keyword, userName, mobilePhone, idCard))
  // The health part is read for this caller, so two callers may get the same patient with
  // different health details.
  return pageOf(found, query, patient => ({ ...patient, ...taskHealth.write(knownBy(caller.id, patient)) }))
})

// One identity number may stand in several records, one for each phone that entered it, but under
// one name as far as the caller can see. Say it is held as A under phone 1. Entering B under phone
// 2 with formerName A renames the old record and adds a second one; entering B without formerName
// is refused and changes nothing.
answer(
  api.createPatientInfo,
  { patientName: filled, patientPhone: mobile, patientIdcard: idCard, formerName: text },
  ({ patientName, patientPhone, patientIdcard, formerName }, caller) => {
    if (!mayLookFor(caller, { mobilePhone: patientPhone })) refuse('只能添加到自己的手机号下')
    // Nobody becomes another by an entry: a child is easily written down under its mother's number.
    const holders = counterPatients.filter(patient => patient.idCard === patientIdcard && mayLookFor(caller, patient))
    // Holders are already limited to what the caller may look up, so a clash with a record out of
    // their reach isn't reported.
    const other = holders.find(({ userName }) => userName !== patientName)
    // A new name is accepted only from someone who quotes the registered one, which shows that the
    // change is meant.
    if (other && other.userName !== formerName) refuse(`该身份证号已登记为${other.userName}，请核对`)
    // Each holder is renamed, not just the one that differed, so that the records of one identity
    // number don't drift apart. This has to come before the next line, which may end the handler.
    if (other) for (const holder of holders) requests.rename(holder, patientName)
    // With the phone already on record there is nothing to add. After a rename that is a success
    // and the handler ends quietly; without one the entry is a plain duplicate.
    if (holders.some(({ mobilePhone }) => mobilePhone === patientPhone)) return other ? undefined : refuse('该就诊人已存在')
    // Sex and birthday are read from the identity number and not asked for, so they can't
    // contradict it.
    const { sex, birthday } = $getIdCardInfo(patientIdcard)
    counterPatients.push({ id: `cp${newId()}`, userName: patientName, mobilePhone: patientPhone, idCard: patientIdcard, sex, birthday })
    // What users have told of somebody in their family counts for a consultation in a shop, too.
    const [user, patient] = [personByPhone(patientPhone), { userName: patientName, idCard: patientIdcard }]
    // A caller without a shop enters somebody for themselves. For a caller with a shop, the entry
    // is passed on to the user who owns the phone; if no user has that number, the record above is
    // all that is kept.
    if (!caller.shopId) learnNumber(caller, undefined, patient)
    else if (user) recognisePerson(user, patient)
  },
)

// Shops.

const shopOf = (id: string) => shops.find(shop => shop.id === id) ?? gone('门店不存在')
/**
 * 30 days in minutes, 43,200. The code's expTime adds this times 60,000 milliseconds to the
 * present moment.
 */
const CODE_MINUTES = 30 * 24 * 60

answer(api.getLeaderDefaultShop, (_, { shopId = '' }) => shopId)
answer(api.createQRCode, { id: text }, ({ id }) => {
  // The shop is looked up first, so an unknown id ends in a refusal and not in a code that leads
  // nowhere.
  const payload = { shopId: shopOf(id).id, expTime: Date.now() + CODE_MINUTES * 60_000 }
  return `${thirdLoinPath}/pages/remotePresc/doctor?qrcode=${Buffer.from(JSON.stringify(payload)).toString('base64')}`
})
answer(api.getShopCanPrescInfo, { id: text }, ({ id }) => {
  // Called only for its refusal of an unknown shop. The switches below are the same for each shop
  // that exists.
  shopOf(id)
  return { disablePrescFlag: '0', richtextDiagnoseFlag: '1', canRichtextPresc: '1', canVideoPresc: '1', remoteOpdFlag: '1', canRemoteOpdPresc: '1' } as const
})
answerAnyone(api.getMvrxShop, { id: text }, ({ id }) => {
  const { shopName, workTime, telephone, address } = shopOf(id)
  return { clientDrugFlag: '1' as const, shopName, workTime, telephone, address }
})

// Doctors, by the diseases that they treat.

const diseases: (ShopDisease & { depts: RegExp })[] = [
  { id: 'ds1', diseasesName: '常见慢病', depts: /内分泌|心血管|神经/ },
  { id: 'ds2', diseasesName: '感冒发热', depts: /呼吸|儿科/ },
  { id: 'ds3', diseasesName: '皮肤过敏', depts: /皮肤/ },
  { id: 'ds4', diseasesName: '妇科用药', depts: /妇科/ },
  { id: 'ds5', diseasesName: '骨关节痛', depts: /骨科/ },
]

// The pattern stays behind: only this server uses it, and a RegExp would turn into an empty object
// in JSON.
answer(api.queryShopDiseasesList, () => diseases.map(({ id, diseasesName }) => ({ id, diseasesName })))

/**
 * Builds the card of a doctor, a pharmacist or a registration clerk from a user id. The role
 * decides twice: which table the record comes from, and whether the pharmacist's or the doctor's
 * queue and duty are read. A clerk who registers patients has a record like a pharmacist's, but
 * counts as a doctor for queue and duty.
 */
function onlineDoctor(userId: string): OnlineDoctor {
  const person = personOf(userId)
  const reviews = isPharmacist(person)
  const record = reviews || person?.registersPatients ? recordOf(person!) : consultDoctorOf(userId)
  // Without a record there is no card: gone ends the request. A missing svcUsedNum counts as 0,
  // which keeps the evaluation count below from becoming NaN.
  const { doctorName, headImgUrl, professionalTitle, deptName, hospitalName, advantage, description, svcUsedNum = 0 } = record ?? gone('医生不存在')
  // The count of good evaluations is derived, not stored: nine tenths of the uses, rounded, so 127
  // uses give 114.3 and then 114.
  return {
    id: userId,
    doctorName,
    headImgUrl,
    deptName,
    hospitalName,
    advantage,
    description,
    professionalTitleLabel: labelOf('dtp_doctor_title', professionalTitle),
    goodEvaluationCnt: Math.round(svcUsedNum * 0.9),
    waitCnt: (reviews ? tasks.waitingForPharmacist : tasks.waitingForDoctor)(userId).length,
    isOnline: tasks.isOnDuty(reviews ? 'PHARMACIST' : 'DOCTOR', userId) ? '1' : '0',
    certificateImgUrl: personOf(userId)?.sealImgUrl && '/static/imgs/idCard.png',
  }
}

/** Those on duty first. */
const doctorsOf = (depts = /./) =>
  consultDoctors()
    .filter(({ deptName = '' }) => depts.test(deptName))
    .map(({ cloudUserId }) => onlineDoctor(cloudUserId))
    .sort((one, other) => Number(other.isOnline) - Number(one.isOnline))

answer(api.queryDocListForOnlinePresc, { diseasesId: text, shopId: text, isOnline: text }, ({ diseasesId, shopId, isOnline }) => {
  shopOf(shopId)
  // An unknown or empty disease finds no pattern, and the undefined makes doctorsOf fall back on
  // its default, which takes any department that has a name. An empty isOnline keeps both those on
  // duty and those off.
  return doctorsOf(diseases.find(({ id }) => id === diseasesId)?.depts).filter(doctor => !isOnline || doctor.isOnline === isOnline)
})
/** All of them review prescriptions of every kind. */
answer(api.queryPharmacistByShop, { id: text }, ({ id }) => {
  shopOf(id)
  return everybody()
    .filter(isPharmacist)
    .map(({ id }) => onlineDoctor(id))
    .sort((one, other) => Number(other.isOnline) - Number(one.isOnline))
})
answer(api.queryHospitalRegDoctorList, { shopId: text }, ({ shopId }) => {
  shopOf(shopId)
  // The list is cut to eight only after it was sorted with those on duty first. So if anybody is
  // on duty, one of them is among the eight, and the flag below can be told from the short list
  // alone.
  const opdDoctorList = doctorsOf()
    .slice(0, 8)
    .map(({ id, headImgUrl, doctorName, deptName, isOnline }) => ({ id, headImgUrl, doctorName, deptName, isOnline }))
  // Each registration clerk carries the same list of doctors; the flag says whether at least one
  // of these is on duty, not whether the clerk is.
  return everybody()
    .filter(({ registersPatients }) => registersPatients)
    .map(({ id }) => ({ ...onlineDoctor(id), opdDoctorOnlineFlag: opdDoctorList.some(({ isOnline }) => isOnline === '1') ? ('1' as const) : ('0' as const), opdDoctorList }))
})
answer(queryHospitalDoctorList, { shopId: text }, ({ shopId }) => {
  shopOf(shopId)
  return doctorsOf()
})
answer(api.getDoctorInfo, { id: text }, ({ id }) => onlineDoctor(id))

// Diagnoses that fit the wanted drugs. Some drugs suggest none.

const suggestions: [drug: RegExp, diagnoses: [icdcode: string, diseaseName: string][]][] = [
  [
    /二甲双胍|格列|阿卡波糖|胰岛素|西格列汀/,
    [
      ['E11.900', '2型糖尿病'],
      ['E14.900', '糖尿病'],
      ['R73.901', '血糖升高'],
    ],
  ],
  [
    /地平|沙坦|普利|洛尔|氢氯噻嗪/,
    [
      ['I10.x00', '高血压病'],
      ['I11.900', '高血压性心脏病'],
      ['R42.x00', '头晕'],
    ],
  ],
  [
    /他汀/,
    [
      ['E78.500', '高脂血症'],
      ['I25.103', '冠状动脉粥样硬化性心脏病'],
    ],
  ],
  [
    /西林|头孢|阿奇霉素|罗红霉素/,
    [
      ['J06.900', '急性上呼吸道感染'],
      ['J02.900', '急性咽炎'],
      ['J20.900', '急性支气管炎'],
    ],
  ],
  [
    /布洛芬|对乙酰氨基酚|感冒|连花/,
    [
      ['J00.x00', '急性鼻咽炎（感冒）'],
      ['R50.900', '发热'],
      ['R51.x00', '头痛'],
    ],
  ],
  [
    /氯雷他定|西替利嗪|依巴斯汀/,
    [
      ['L50.900', '荨麻疹'],
      ['J30.400', '过敏性鼻炎'],
    ],
  ],
  [
    /奥美拉唑|雷贝拉唑|铝碳酸镁|多潘立酮/,
    [
      ['K29.500', '慢性胃炎'],
      ['K21.900', '胃食管反流病'],
    ],
  ],
]

// A name may fit several groups and then gets the diagnoses of them all, in the order of the
// table: 氨氯地平阿托伐他汀 fits 地平 and 他汀 and gets three and two, five in all. A name that fits none gets
// an empty list.
answer(api.baseQueryDivuduDiagnoseList, { genericName: text }, ({ genericName }) =>
  suggestions.filter(([drug]) => drug.test(genericName)).flatMap(([, diagnoses]) => diagnoses.map(([icdcode, diseaseName]) => ({ icdcode, diseaseName }))),
)

// The request, and the call that follows.

const description = {
  shopId: text,
  patientId: text,
  patientName: filled,
  patientPhone: text,
  patientIdcard: optional(idCard),
  patientSaid: text,
  diagnosisName: text,
  familyHistory: text,
  medicalHistory: text,
  patientAllergy: text,
  liverStatus: text,
  kidneyStatus: text,
  wantDrugList: wantedDrugs,
  patientCashHistoryId: text,
  historyPrescUrl: filePaths(3),
  formerHealth,
}

/** Whom a request names without an identity number is known by the record, to those who may look it up. For others the record is nobody's: no word of theirs gets into it. */
function identityOf(caller: Person, { patientId, patientIdcard }: { patientId: string; patientIdcard?: string }) {
  // Both conditions sit in one search, so a record that the caller may not look up ends the same
  // way as an id that doesn't exist: no person, and an empty patientId in the result.
  const person = counterPatients.find(patient => patient.id === patientId && mayLookFor(caller, patient))
  // A number given in the request goes before the recorded one, and sex and age then follow from
  // it. The recorded birthday and sex serve where neither gives a number.
  const idCard = patientIdcard || person?.idCard
  return {
    patientId: person?.id ?? '',
    patientIdcard: idCard,
    patientSex: idCard ? $getIdCardInfo(idCard).sex : person?.sex,
    patientAge: ageToTell({ idCard, birthday: person?.birthday }),
  }
}

const asking = [
  [api.txAddDoctorPrescApp, 'video'],
  [api.addDoctorMeetingPrescApp, 'video'],
  [api.txAddDoctorRegisterApp, 'registration'],
] as const
// One handler serves the three endpoints; kind is what sets them apart, both in the check of the
// signs and in the task that is made.
for (const [endpoint, kind] of asking) {
  answer(endpoint, { ...description, doctorId: text, clearFlag: text }, ({ clearFlag, wantDrugList, patientCashHistoryId, ...request }, caller) => {
    // A registration asks about nobody's health.
    checkSigns(kind === 'registration' ? { diagnosisName: request.diagnosisName } : request)
    // The order of the spreads matters. What identityOf found must come after the request, so that
    // it replaces the patientId and patientIdcard that the client sent.
    const task = {
      ...request,
      ...identityOf(caller, request),
      cashHistoryResp: visitFor(caller, request.patientId, patientCashHistoryId),
      wantDrugList: wantedLines(wantDrugList),
    }
    return requests.requestDoctor(caller, task, clearFlag === '1', kind).id
  })
}
for (const endpoint of [api.txAddPharmacistPrescApp, api.meetingAddPharmacistPrescApp]) {
  answer(
    endpoint,
    { shopId: text, patientId: text, patientName: filled, patientPhone: text, patientIdcard: optional(idCard), pharmacistId: filled, prescPhotoSrc: filePath, clearFlag: text },
    ({ prescPhotoSrc: url, clearFlag, ...request }, caller) => {
      // The photo takes the place of a drawn prescription. The pharmacist's desk reads it back as
      // the first entry of dataList.
      const presc = { dataList: [{ fileType: 'SHOP_SUBMIT_PRESC_NO_SIGNATURE_PHOTO' as const, url }] }
      // An empty clearFlag counts as yes here, where only '0' says no. For a doctor's request it
      // counts as no, since only '1' says yes there.
      return requests.requestReview(caller, 'photo', { ...request, ...identityOf(caller, request), presc }, clearFlag !== '0').id
    },
  )
}
answer(api.getWaitingInfo, { id: text }, ({ id }, caller) => {
  // A negative number means that the task stands in no queue and is refused with a message of its
  // own. Zero is a proper answer: nobody is before it.
  const waitCnt = tasks.queueBefore(tasks.taskFor(id, caller))
  return waitCnt < 0 ? refuse(api.NOT_QUEUED) : { waitCnt }
})
answer(api.getCommunicationById, { id: text }, ({ id }, caller) => {
  const task = tasks.taskFor(id, caller)
  // This read has an effect. It comes before taskAsRead so that what it changes in the task shows
  // in the same answer.
  requests.repeatRegistration(task)
  return taskAsRead(caller, task)
})
for (const cancel of [api.shopCancelInterrogation, api.shopCancelInterrogationConnected]) {
  answer(cancel, { id: text }, ({ id }, caller) => requests.cancelByShop(caller, id))
}
answer(api.changeCommunicationDoctor, { taskId: text, dealId: text }, ({ taskId, dealId }, caller) => requests.changeDoctor(caller, taskId, dealId).id)
answer(api.shopCallVideoLog, { id: text }, ({ id }, caller) => void tasks.taskFor(id, caller))
answer(api.getPrescRep, { id: text }, ({ id }, caller) => {
  // A task without a prescription, or one not reviewed yet, answers with empty strings, not with
  // missing fields.
  const { presc } = tasks.taskFor(id, caller)
  return { pharmacistAuthStatus: presc?.pharmacistAuthStatus ?? '', pharmacistAuthRemarks: presc?.pharmacistAuthRemarks ?? '' }
})
answer(api.editeDoctorAppraise, { taskId: text, doctorType: oneOf('DOCTOR', 'PHARMACIST'), appraise: oneOf(0, 3, 5) }, ({ taskId, doctorType, appraise }, caller) =>
  requests.rate(caller, taskId, doctorType, appraise),
)
answer(api.getTxSig, (_, { id }) => ({ user: id, sig: `room-${id}`, sdkappid: '1' }))

// The partner hospital, which answers written consultations.

const NEEDS_PROOF = /胰岛素/
const ONLY_BY_VIDEO = /阿莫西林/
const NEVER_ONLINE = /孟鲁司特/
/** What it finds out only once it is asked. */
const REFUSED_WHEN_ASKED = /格列美脲/

/**
 * The names are joined with commas, so one test of a pattern covers the whole list, and a single
 * matching drug is enough.
 */
const namesOf = (drugs: WantedDrugLine[]) => drugs.map(({ drugName }) => drugName).join()
/**
 * The check beforehand and the inquiry itself refuse with the same text and code, so a client can
 * treat both alike.
 */
const refuseDrugs = () => refuse('所选药品中含有互联网医院禁开药品', Number(api.FORBIDDEN_DRUGS))

answer(api.queryForbidAndProofDrug, { drugList: wantedDrugs, shopId: text }, ({ drugList, shopId }) => {
  shopOf(shopId)
  const names = namesOf(wantedLines(drugList))
  // This kind of drug ends the check for the whole list. The other two only raise flags, and both
  // flags can be set at once, as with 胰岛素 and 阿莫西林 together.
  if (NEVER_ONLINE.test(names)) refuseDrugs()
  return { proofPrescFlag: flagOf(NEEDS_PROOF.test(names)), forbidPrescFlag: flagOf(ONLY_BY_VIDEO.test(names)) }
})

answer(api.applyInquiry, description, (request, caller) => {
  const wantDrugList = wantedLines(request.wantDrugList)
  if (REFUSED_WHEN_ASKED.test(namesOf(wantDrugList))) refuseDrugs()
  checkSigns(request)
  // The partner is consulted last, so a refused drug or a failed check of the signs leaves no
  // consultation behind. The looked-up drug lines come last in the spread to replace the raw ones.
  return { auditFlag: '1' as const, mvrxCommunicationId: consultPartner(caller, { ...request, ...identityOf(caller, request), wantDrugList }).id }
})
