/*
 * Answers the calls about a person's medication plans: saving, listing, pausing, resuming and
 * deleting them, the reminders drawn from them and the appraisals kept on them. A handler gets
 * fields its schema has already checked and hands the caller to the plans engine along with any
 * id. Appraisals sit in an array on the plan itself and are changed in place, so no save follows.
 */
import { timeStamp, toDate } from '@/common/dates'
import * as api from '@/features/plans/api'
import { pause, planFor, plansOf, recordOf, remindersOf, removePlan, resume, savePlan, take } from '../engines/plans'
import { newId } from '../tables/ids'
import { answer, gone } from '../wiring/answer'
import { filled, listOf, oneOf, optional, suited, text, usageRecord } from '../wiring/fields'
import { addNew } from '../wiring/once'

/**
 * A dose of 0, a negative one or plain words fail, as NaN > 0 is false too. Times need two-digit
 * hours on a 24-hour clock: 08:30 and 23:59 pass, 8:30 and 24:00 do not.
 */
const line = usageRecord({
  dosage: suited(filled, written => Number(written) > 0, '请填写用药剂量'),
  dosageUnit: suited(text, Boolean, '请先选择剂量单位'),
  notifyTimes: suited(filled, written => /^([01]\d|2[0-3]):[0-5]\d$/.test(written), '请选择用药时间'),
})
/**
 * The pattern settles the form and the date check the value, so well-formed text that toDate
 * cannot turn into a valid date is refused too.
 */
const moment = suited(filled, written => /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(written) && !Number.isNaN(toDate(written).getTime()), '请先填写用药周期')
const plan = {
  drugName: filled,
  factoryName: filled,
  spec: text,
  drugPatientId: filled,
  notifyLevel: oneOf('1', '0'),
  notifyCycle: oneOf('day', 'week', 'date'),
  cycleValues: text,
  notifyEffTime: moment,
  notifyExpTime: optional(moment),
  drugNotifySetDtlReqList: listOf(line, 10),
  drugMethod: text,
  drugMemo: text,
}
// void drops what savePlan returns, so the client gets no plan back.
answer(api.addUserSelfDrugNotifySet, plan, (told, caller) => void savePlan(caller, told))
// id and readVersion are taken out first, so that what reaches savePlan as the plan has the same
// fields as when adding one.
answer(api.modifyUserSelfDrugNotifySet, { id: filled, readVersion: text, ...plan }, ({ id, readVersion, ...told }, caller) => void savePlan(caller, told, id, readVersion))
answer(api.queryUserDrugNotifySetList, (_, caller) => plansOf(caller).map(plan => recordOf(caller, plan)))
answer(api.getUserSelfDrugNotifySet, { id: text }, ({ id }, caller) => recordOf(caller, planFor(caller, id)))
answer(api.enableUserSelfDrugNotifySet, { id: text }, ({ id }, caller) => resume(planFor(caller, id)))
answer(api.disableUserSelfDrugNotifySet, { id: text }, ({ id }, caller) => pause(planFor(caller, id)))
answer(api.deleteUserSelfDrugNotifySet, { id: text }, ({ id }, caller) => removePlan(caller, id))

answer(api.queryUserSelfDrugNotifyList, (_, caller) => remindersOf(plansOf(caller)).map(({ takenOn, ...reminder }) => reminder))
answer(api.comfirmDrugNotify, { id: text }, ({ id }, caller) => take(caller, id))

answer(api.queryNotifyAppraiseList, { id: text }, ({ id }, caller) => planFor(caller, id).appraisals)
// The name and time stand after the spread and come from the server, so the client cannot set
// them.
answer(api.editNotifyAppraise, { setingId: text, feel: text, explain: filled, ae: text }, ({ setingId, ...appraisal }, caller) =>
  addNew(planFor(caller, setingId).appraisals, { id: `eva${newId()}`, ...appraisal, updateUserName: caller.userName, updateDate: timeStamp() }),
)
// Only the appraisal's id is sent, so its plan is found by going through the caller's own plans.
// That search also guarantees that findIndex hits; a -1 would make splice remove the last
// appraisal.
answer(api.deleteNotifyAppraise, { id: text }, ({ id }, caller) => {
  const { appraisals } = plansOf(caller).find(({ appraisals }) => appraisals.some(appraisal => appraisal.id === id)) ?? gone('用药评价不存在')
  appraisals.splice(
    appraisals.findIndex(appraisal => appraisal.id === id),
    1,
  )
})
