import * as api from '@/features/advice/api'
import * as orders from '@/features/advisedDrugs/api'
import * as consultationsApi from '@/features/consultations/api'
import { orderChecks, sheetFor, sheetsOf } from '../engines/advice/checks'
import { doctorDrug, medicinesNamed } from '../engines/advice/drugs'
import { changePlan, namesOf, oftenAdvised, planFor, plansOf, removeName, removePlan, sameDiagnosis, saveName, savePlan } from '../engines/advice/plans'
import { adviseInConsultation, advisePatient, askForDrugs, drugAdviceBy, drugAdviceOf, drugSheetFor, renewAdvice } from '../engines/advice/sheets'
import { actsFor } from '../engines/consultations/orders'
import { advisablePatients } from '../engines/persons'
import { bodyParts, checkItems, checkMethods } from '../tables/checks'
import { answer, pageOf, refuse } from '../wiring/answer'
import { amount, filled, flag, listOf, oneOf, optional, paging, quantity, record, text } from '../wiring/fields'

// --- what can be ordered ----------------------------------------------------------------------------

answer(consultationsApi.queryCheckItemSelList, { checkType: oneOf('1', '2') }, ({ checkType }) => checkItems[checkType])
answer(consultationsApi.queryCheckBodyPartSelList, () => bodyParts)
answer(consultationsApi.queryCheckMethodList, () => checkMethods)

// --- orders -----------------------------------------------------------------------------------------

/** An entry of a catalogue; nothing where none is named. */
function entryOf<T extends { id: string }>(catalogue: T[], id: string) {
  const found = catalogue.find(entry => entry.id === id)
  return found || !id ? found : refuse('所选项目不存在，请重新选择')
}
const itemOf = (type: keyof typeof checkItems, id: string) => entryOf(checkItems[type], id) ?? refuse('请选择项目')

const checks = listOf(record({ checkItemId: text, subCheckItemId: text, checkMethodId: text, remarks: text }))
answer(consultationsApi.saveOrderSvcDiagCheck, { orderId: text, itemList: checks }, ({ orderId, itemList }, caller) => {
  const lines = itemList.map(({ checkItemId, subCheckItemId, checkMethodId, remarks }) => ({
    checkItemName: itemOf('2', checkItemId).checkName,
    subCheckItemName: entryOf(bodyParts, subCheckItemId)?.partName,
    checkMethodName: entryOf(checkMethods, checkMethodId)?.methodName,
    remarks,
  }))
  orderChecks(caller, orderId, 'check', lines)
})

const tests = listOf(record({ checkItemId: text, subCheckItemIds: text }))
answer(consultationsApi.saveOrderSvcDiagExam, { orderId: text, itemList: tests }, ({ orderId, itemList }, caller) => {
  const lines = itemList.map(({ checkItemId, subCheckItemIds }) => {
    const { checkName, children = [] } = itemOf('1', checkItemId)
    const parts = subCheckItemIds.split(',').map(id => entryOf(children, id)?.checkName)
    return { checkItemName: checkName, subCheckItemName: parts.filter(Boolean).join('、') }
  })
  orderChecks(caller, orderId, 'test', lines)
})

answer(consultationsApi.queryOrderCheckList, { id: text }, ({ id }, caller) => sheetsOf(caller, id, 'check'))
answer(consultationsApi.queryOrderExamList, { id: text }, ({ id }, caller) => sheetsOf(caller, id, 'test'))
answer(consultationsApi.getOrderSvcDiagCheckById, { id: text }, ({ id }, caller) => sheetFor(caller, id, 'check'))
answer(api.queryOrderSvcDiagDrugByOrderId, { id: text, ...paging }, ({ id, ...query }, caller) => pageOf(drugAdviceOf(caller, id), query))
answer(api.queryPatientSvcDiagDrugByDoctorId, { doctorId: text, ...paging }, ({ doctorId, ...query }, caller) => pageOf(drugAdviceBy(caller, doctorId), query))
answer(api.getOrderSvcDiagDrugById, { id: text }, ({ id }, caller) => drugSheetFor(caller, id))
answer(consultationsApi.getOrderSvcDiagExamById, { id: text }, ({ id }, caller) => sheetFor(caller, id, 'test'))

// --- drug advice ------------------------------------------------------------------------------------

answer(api.queryDiagDrugUserPatientList, { docUserId: text, keyword: text, ...paging }, ({ docUserId, keyword, ...query }, caller) => pageOf(advisablePatients(caller, docUserId, keyword), query))

const drugQuery = { doctorId: text, drugName: text, ...paging }
answer(api.queryDoctorDrugList, drugQuery, ({ drugName, ...query }) => pageOf(medicinesNamed(drugName), query, doctorDrug))
answer(api.queryDoctorCommonlyDrugList, drugQuery, ({ doctorId, drugName, ...query }, caller) => {
  const often = actsFor(caller, doctorId) ? oftenAdvised(doctorId) : refuse('您无权查看该医生的常用药品')
  return pageOf(medicinesNamed(drugName).filter(({ id }) => often.has(id)), query, doctorDrug)
})

const usage = { drugId: text, drugMethod: text, dosage: optional(amount), dosageUnit: text, frequency: text, firstDoubleFlag: flag, freqDetail: text }
const advised = { diagnosisName: filled, normalSvcDiagDrugId: optional(text), svcFee: amount, dtList: listOf(record({ ...usage, drugNum: quantity })) }

answer(consultationsApi.editOrderSvcDiagDrug, { orderId: text, ...advised }, ({ orderId, dtList: lines, ...advice }, caller) => adviseInConsultation(caller, orderId, { ...advice, lines }))
answer(api.saveDiagDrugOrder, { doctorId: text, ihospUserPatientId: text, ...advised }, ({ doctorId, ihospUserPatientId, dtList: lines, ...advice }, caller) =>
  advisePatient(caller, doctorId, ihospUserPatientId, { ...advice, lines }),
)
answer(api.modifyAndConfirmBuyDrugService, { id: text, diagnosisName: filled, svcFee: amount, dtList: advised.dtList }, ({ id, dtList: lines, ...advice }, caller) => renewAdvice(caller, id, { ...advice, lines }))

answer(orders.queryPatientBuyDoctorDrugList, drugQuery, ({ drugName, ...query }) => pageOf(medicinesNamed(drugName), query, doctorDrug))
answer(
  orders.submitBuyDrugService,
  { doctorId: text, ihospUserPatientId: text, diagnosisName: text, dtList: listOf(record({ drugId: text, drugNum: quantity })) },
  ({ doctorId, ihospUserPatientId, diagnosisName, dtList: lines }, caller) => ({ groupId: askForDrugs(caller, doctorId, ihospUserPatientId, { diagnosisName, lines }) }),
)

// --- often-used advices -----------------------------------------------------------------------------

answer(api.queryNormalSvcDiagDrugNameList, { doctorId: text }, ({ doctorId }, caller) => namesOf(caller, doctorId))
answer(api.saveNormalSvcDiagDrugName, { doctorId: text, showName: filled }, ({ doctorId, showName }, caller) => saveName(caller, doctorId, showName))
answer(api.deleteNormalSvcDiagDrugName, { id: text }, ({ id }, caller) => removeName(caller, id))

answer(api.queryNormalSvcDiagDrugList, { doctorId: text, diagDrugNameId: text, showFlag: optional(oneOf(1)), ...paging }, ({ doctorId, diagDrugNameId, showFlag, ...query }, caller) =>
  pageOf(plansOf(caller, doctorId).filter(plan => (!diagDrugNameId || plan.diagDrugNameId === diagDrugNameId) && (!showFlag || plan.showFlag)), query),
)
answer(api.getNormalSvcDiagDrugById, { id: text }, ({ id }, caller) => planFor(caller, id))

const plan = { diagDrugNameId: text, diagnosisName: text, svcFee: amount, hasSvcFeeFlag: oneOf(0, 1) }
answer(api.judgeNormalSvcDiagDrugByName, plan, (sought, caller) => sameDiagnosis(caller, sought)?.id ?? null)
answer(api.saveNormalSvcDiagDrug, { id: text, oldId: text, ...plan, dtList: advised.dtList }, ({ dtList: lines, ...content }, caller) => savePlan(caller, { ...content, lines }))
answer(api.deleteNormalSvcDiagDrug, { id: text }, ({ id }, caller) => removePlan(caller, id))
answer(api.updateNormalSvcDiagDrugShowFlag, { id: text, showFlag: oneOf(0, 1) }, ({ id, showFlag }, caller) => changePlan(caller, id, { showFlag }))
answer(api.updateNormalOrderAuditFlag, { id: text, orderAuditFlag: flag }, ({ id, orderAuditFlag }, caller) => changePlan(caller, id, { orderAuditFlag }))
