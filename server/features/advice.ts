/*
 * Takes the requests around drug advice: doctors look up medicines, issue advice and keep
 * often-used advices as templates, and patients ask for drugs. Handlers check the shape of the
 * fields, rename the app's dtList to the engines' lines and pass the caller on, so that the
 * engines can decide on rights. Lists are narrowed first and cut into pages last. The field sets
 * for drug queries, usage and advice are shared by several requests, so a change to one of them
 * reaches all its users.
 */
import { flagOf } from '@/common/records'
import * as api from '@/features/advice/api'
import * as orders from '@/features/advisedDrugs/api'
import { editOrderSvcDiagDrug } from '@/features/consultations/api'
import { doctorDrug, medicinesNamed } from '../engines/advice/drugs'
import { changeTemplate, namesOf, oftenAdvised, removeName, removeTemplate, sameDiagnosis, saveName, saveTemplate, templateFor, templatesOf } from '../engines/advice/templates'
import { adviseInConsultation, advisePatient, askForDrugs, drugAdviceBy, drugAdviceOf, drugSheetFor, renewAdvice, toldOf } from '../engines/advice/sheets'
import { actsFor } from '../engines/consultations/orders'
import { advisablePatients } from '../engines/persons'
import { answer, forbid, pageOf } from '../wiring/answer'
import { amount, filled, flag, listOf, money, oneOf, optional, paging, quantity, record, text, usageRecord } from '../wiring/fields'

// --- drug advice ------------------------------------------------------------------------------------

answer(api.queryOrderSvcDiagDrugByOrderId, { id: text, ...paging }, ({ id, ...query }, caller) => pageOf(drugAdviceOf(caller, id), query, toldOf))
answer(api.queryPatientSvcDiagDrugByDoctorId, { doctorId: text, ...paging }, ({ doctorId, ...query }, caller) => pageOf(drugAdviceBy(caller, doctorId), query, toldOf))
answer(api.getOrderSvcDiagDrugById, { id: text }, ({ id }, caller) => toldOf(drugSheetFor(caller, id)))

answer(api.queryDiagDrugUserPatientList, { docUserId: text, keyword: text, ...paging }, ({ docUserId, keyword, ...query }, caller) =>
  pageOf(advisablePatients(caller, docUserId, keyword), query),
)

/**
 * Shared by three lists. Only the one of often-used drugs reads doctorId; in the other two it
 * stays unused in the query that goes to pageOf.
 */
const drugQuery = { doctorId: text, drugName: text, ...paging }
answer(api.queryDoctorDrugList, drugQuery, ({ drugName, ...query }) => pageOf(medicinesNamed(drugName), query, doctorDrug))
answer(api.queryDoctorCommonlyDrugList, drugQuery, ({ doctorId, drugName, ...query }, caller) => {
  // Rights are settled before the search: whoever doesn't act for this doctor is turned away. The
  // result is then asked for each medicine's id, and the filter runs before paging, so pages are
  // cut from matching medicines only.
  const often = actsFor(caller, doctorId) ? oftenAdvised(doctorId) : forbid('您无权查看该医生的常用药品')
  return pageOf(
    medicinesNamed(drugName).filter(({ id }) => often.has(id)),
    query,
    doctorDrug,
  )
})

const usage = { drugId: text, drugMethod: text, dosage: optional(amount), dosageUnit: text, frequency: text, firstDoubleFlag: flag, freqDetail: text }
/**
 * What advice needs when it is issued: a filled diagnosis, a fee and lines checked by usageRecord.
 * The patient's own request further down is looser, with a diagnosis that may be empty and lines
 * checked by a plain record.
 */
const advised = { diagnosisName: filled, normalSvcDiagDrugId: optional(text), svcFee: money, dtList: listOf(usageRecord({ ...usage, drugNum: quantity })) }

answer(editOrderSvcDiagDrug, { orderId: text, ...advised }, ({ orderId, dtList: lines, ...advice }, caller) => adviseInConsultation(caller, orderId, { ...advice, lines }))
answer(api.saveDiagDrugOrder, { doctorId: text, ihospUserPatientId: text, ...advised }, ({ doctorId, ihospUserPatientId, dtList: lines, ...advice }, caller) =>
  advisePatient(caller, doctorId, ihospUserPatientId, { ...advice, lines }),
)
// Takes the lines of advised but not its normalSvcDiagDrugId, so renewed advice doesn't name a
// template.
answer(api.modifyAndConfirmBuyDrugService, { id: text, diagnosisName: filled, svcFee: money, dtList: advised.dtList }, ({ id, dtList: lines, ...advice }, caller) =>
  renewAdvice(caller, id, { ...advice, lines }),
)

answer(orders.queryPatientBuyDoctorDrugList, drugQuery, ({ drugName, ...query }) => pageOf(medicinesNamed(drugName), query, doctorDrug))
// A patient's request, not advice yet. The result of askForDrugs is wrapped, since the app reads
// it as groupId.
answer(
  orders.submitBuyDrugService,
  { doctorId: text, ihospUserPatientId: text, diagnosisName: text, svcFee: money, dtList: listOf(record({ ...usage, drugNum: quantity })) },
  ({ doctorId, ihospUserPatientId, dtList: lines, ...wanted }, caller) => ({ groupId: askForDrugs(caller, doctorId, ihospUserPatientId, { ...wanted, lines }) }),
)

// --- often-used advices -----------------------------------------------------------------------------

answer(api.queryNormalSvcDiagDrugNameList, { doctorId: text }, ({ doctorId }, caller) => namesOf(caller, doctorId))
answer(api.saveNormalSvcDiagDrugName, { doctorId: text, showName: filled }, ({ doctorId, showName }, caller) => saveName(caller, doctorId, showName))
answer(api.deleteNormalSvcDiagDrugName, { id: text }, ({ id }, caller) => removeName(caller, id))

// An empty name id or a missing showFlag lets every template pass that condition. The request's
// flag is the number 1 and the stored one the text '1', hence the two different tests: with
// showFlag 1, a template whose flag isn't '1' drops out. As 1 is the only value accepted, nobody
// can ask for just the hidden ones.
answer(
  api.queryNormalSvcDiagDrugList,
  { doctorId: text, diagDrugNameId: text, showFlag: optional(oneOf(1)), ...paging },
  ({ doctorId, diagDrugNameId, showFlag, ...query }, caller) =>
    pageOf(
      templatesOf(caller, doctorId).filter(template => (!diagDrugNameId || template.diagDrugNameId === diagDrugNameId) && (!showFlag || template.showFlag === '1')),
      query,
    ),
)
answer(api.getNormalSvcDiagDrugById, { id: text }, ({ id }, caller) => templateFor(caller, id))

/** The app sends these as numbers. */
const bit = oneOf(0, 1)
/**
 * The same fields describe a template when one is sought and when one is saved.
 */
const template = { diagDrugNameId: text, diagnosisName: text, svcFee: money, hasSvcFeeFlag: bit }
// Answers the id of a template that sameDiagnosis finds, or null where there is none.
answer(api.judgeNormalSvcDiagDrugByName, template, (sought, caller) => sameDiagnosis(caller, sought)?.id ?? null)
// The app's 0 or 1 becomes false or true before flagOf turns it into the stored form; spreading
// the number along with the content would store it in the wrong type.
answer(api.saveNormalSvcDiagDrug, { id: text, oldId: text, readVersion: text, ...template, dtList: advised.dtList }, ({ dtList: lines, hasSvcFeeFlag, ...content }, caller) =>
  saveTemplate(caller, { ...content, hasSvcFeeFlag: flagOf(!!hasSvcFeeFlag), lines }),
)
answer(api.deleteNormalSvcDiagDrug, { id: text }, ({ id }, caller) => removeTemplate(caller, id))
// Hands over only the field that changes. This flag arrives as a number and is converted;
// orderAuditFlag below is read as a flag already and goes through as it is.
answer(api.updateNormalSvcDiagDrugShowFlag, { id: text, showFlag: bit }, ({ id, showFlag }, caller) => changeTemplate(caller, id, { showFlag: flagOf(!!showFlag) }))
answer(api.updateNormalOrderAuditFlag, { id: text, orderAuditFlag: flag }, ({ id, orderAuditFlag }, caller) => changeTemplate(caller, id, { orderAuditFlag }))
