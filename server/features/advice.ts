import * as api from '@/features/advice/api'
import { orderChecks, sheetFor, sheetsOf } from '../engines/checks'
import { drugAdviceBy, drugSheetFor } from '../engines/drugAdvice'
import { bodyParts, checkItems, checkMethods } from '../seeds/checks'
import { answer, pageOf, refuse } from '../wiring/answer'
import { listOf, oneOf, paging, record, text } from '../wiring/fields'

// --- what can be ordered ----------------------------------------------------------------------------

answer(api.queryCheckItemSelList, { checkType: oneOf('1', '2') }, ({ checkType }) => checkItems[checkType])
answer(api.queryCheckBodyPartSelList, () => bodyParts)
answer(api.queryCheckMethodList, () => checkMethods)

// --- orders -----------------------------------------------------------------------------------------

/** An entry of a catalogue; nothing where none is named. */
function entryOf<T extends { id: string }>(catalogue: T[], id: string) {
  const found = catalogue.find(entry => entry.id === id)
  return found || !id ? found : refuse('所选项目不存在，请重新选择')
}
const itemOf = (type: keyof typeof checkItems, id: string) => entryOf(checkItems[type], id) ?? refuse('请选择项目')

const checks = listOf(record({ checkItemId: text, subCheckItemId: text, checkMethodId: text, remarks: text }))
answer(api.saveOrderSvcDiagCheck, { orderId: text, itemList: checks }, ({ orderId, itemList }, caller) => {
  const lines = itemList.map(({ checkItemId, subCheckItemId, checkMethodId, remarks }) => ({
    checkItemName: itemOf('2', checkItemId).checkName,
    subCheckItemName: entryOf(bodyParts, subCheckItemId)?.partName,
    checkMethodName: entryOf(checkMethods, checkMethodId)?.methodName,
    remarks,
  }))
  orderChecks(caller, orderId, 'check', lines)
})

const tests = listOf(record({ checkItemId: text, subCheckItemIds: text }))
answer(api.saveOrderSvcDiagExam, { orderId: text, itemList: tests }, ({ orderId, itemList }, caller) => {
  const lines = itemList.map(({ checkItemId, subCheckItemIds }) => {
    const { checkName, children = [] } = itemOf('1', checkItemId)
    const parts = subCheckItemIds.split(',').map(id => entryOf(children, id)?.checkName)
    return { checkItemName: checkName, subCheckItemName: parts.filter(Boolean).join('、') }
  })
  orderChecks(caller, orderId, 'test', lines)
})

answer(api.queryOrderCheckList, { id: text }, ({ id }, caller) => sheetsOf(caller, id, 'check'))
answer(api.queryOrderExamList, { id: text }, ({ id }, caller) => sheetsOf(caller, id, 'test'))
answer(api.getOrderSvcDiagCheckById, { id: text }, ({ id }, caller) => sheetFor(caller, id, 'check'))
answer(api.queryPatientSvcDiagDrugByDoctorId, { doctorId: text, ...paging }, ({ doctorId, ...query }, caller) => pageOf(drugAdviceBy(caller, doctorId), query))
answer(api.getOrderSvcDiagDrugById, { id: text }, ({ id }, caller) => drugSheetFor(caller, id))
answer(api.getOrderSvcDiagExamById, { id: text }, ({ id }, caller) => sheetFor(caller, id, 'test'))
