/*
 * Turns the content of a prescription into a numbered, dated PDF, and lets a partner doctor
 * prescribe straight from what a task asks for. prescribeWanted builds the drug lines, has
 * drawPresc draw them, and hands the result to prescribeByPartner.
 */
import { formatDate, timeStamp } from '@/common/dates'
import { prescHealth } from '@/common/health'
import type { PrescDrugLine, RemotePresc } from '@/features/prescription/records'
import { drawn } from './prescRecords'
import { healthOnPaper, prescribeByPartner } from './tasks/prescriptions'
import type { Task } from './tasks/steps'

// A prescription before anybody has sealed it.

let written = 0

type PrescContent = Pick<RemotePresc, 'diagnosisName' | 'medicalHistory' | 'patientAllergy' | 'dtlList' | 'totalPrice'>

/** Numbers a prescription, and draws it. */
export async function drawPresc(task: Task, content: PrescContent) {
  const now = new Date()
  // Shares its moment with prescDate, so the two can't fall on different days around midnight. The
  // seventh since the server started ends in 000007; the counter doesn't begin again with a new
  // day.
  const prescCode = `${formatDate(now, 'yyyyMMdd')}${String(++written).padStart(6, '0')}`
  const prescDate = timeStamp(now)
  // The health part is read out of the content, passed through healthOnPaper and spread over it,
  // so its words replace the content's in the drawing, but not in what is returned.
  const pdf = await drawn(task, { ...content, ...prescHealth.write(healthOnPaper(task, prescHealth.read(content))), prescCode, prescDate })
  return { base64: Buffer.from(pdf).toString('base64'), prescCode, prescDate }
}

/** A doctor of the partner hospital prescribes what the patient asked for in writing. */
export async function prescribeWanted(task: Task) {
  const { id: taskId, patientSaid, patientAllergy, medicalHistory, diagnosisName = '', wantDrugList } = task
  // A name with 注射 gets 10 IU under the skin once a day; anything else, even a line without a
  // name, gets one tablet twice a day after meals.
  const dtlList = wantDrugList.map(({ drugId, drugName, spec, factoryName, packageUnit, drugNum }): PrescDrugLine => ({
    dimDrugId: drugId,
    drugName,
    drugSpec: spec,
    drugFactory: factoryName,
    packageUnits: packageUnit,
    drugNum,
    price: '',
    ...(drugName?.includes('注射')
      ? { drugMethod: '皮下注射', frequency: '每日一次', dosage: '10', dosageUnit: 'IU' }
      : { drugMethod: '饭后口服', frequency: '每日两次', dosage: '1', dosageUnit: '片' }),
    firstDoubleFlag: '0',
  }))
  const content = { diagnosisName, medicalHistory, patientAllergy, dtlList }
  // Waits for the drawing: if it fails, nothing is prescribed.
  const { base64, prescCode, prescDate } = await drawPresc(task, content)
  prescribeByPartner(task, { ...content, taskId, patientSaid, prescCode, prescDate, dataList: [{ base64, fileType: 'DOCTOR_SUBMIT_PRESC' }] })
}
