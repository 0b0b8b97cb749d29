import { formatDate, timeStamp } from '@/common/dates'
import { prescHealth } from '@/common/health'
import { createPdfByPresc } from '@/features/desk/api'
import { queryDrugInstructions, queryShopdrugList } from '@/features/prescription/api'
import type { DrugLeaflet, PrescDrugLine, RemotePresc, ShopDrug } from '@/features/prescription/records'
import { medicinesNamed } from '../engines/advice/drugs'
import { doctorOf, isPartners } from '../engines/prescRecords'
import { checkSigns, prescriptionPdf } from '../engines/prescriptionPdf'
import { checkPresc, healthOnPaper, prescribeByPartner } from '../engines/tasks/prescriptions'
import { taskInHand, type Task } from '../engines/tasks/steps'
import { drugsById, type ShelfDrug } from '../tables/drugs'
import { answer, pageOf } from '../wiring/answer'
import { amount, filled, flag, listOf, optional, paging, quantity, text, usageRecord } from '../wiring/fields'

const approvalNumber = ({ id, factoryName }: ShelfDrug) => `国药准字${factoryName.includes('中药') ? 'Z' : 'H'}20${id.slice(1)}3${id.slice(1)}6`

const shopDrug = (drug: ShelfDrug): ShopDrug => ({
  dimDrugId: drug.id,
  drugName: drug.drugName,
  spec: drug.spec,
  factoryName: drug.factoryName,
  packageUnit: drug.packageUnit,
  price: drug.price,
  approvalNumber: approvalNumber(drug),
  ybgjGoodsCode: drug.otcType === 'Rx' ? `YB${drug.id.slice(1).padStart(6, '0')}` : undefined,
})

function medicineOf(id: string) {
  const drug = drugsById.get(id)
  return drug?.otcType === 'OTHER' ? undefined : drug
}

export function shopDrugOf(id: string) {
  const drug = medicineOf(id)
  return drug && shopDrug(drug)
}

const leaflet = (drug: ShelfDrug): DrugLeaflet => ({
  ibVersion: '2024年修订版',
  spec: drug.spec,
  genericName: drug.commonName,
  factoryName: drug.factoryName,
  approvalNumber: approvalNumber(drug),
  extValues: [
    { name: drug.factoryName.includes('中药') ? '功能主治' : '适应症', value: drug.indication },
    { name: '用法用量', value: drug.otcType === 'Rx' ? '请遵医嘱使用，不得自行增减剂量。' : '请按包装所示剂量使用；症状未缓解时请咨询医师或药师。' },
    { name: '禁忌', value: '对本品任何成份过敏者禁用。' },
    { name: '注意事项', value: '孕妇及哺乳期妇女、儿童、肝肾功能不全者应在医师指导下使用。正在使用其他药品时，请先咨询医师或药师。' },
    { name: '贮藏', value: '密封，置阴凉干燥处，放在儿童不能接触的地方。' },
  ],
})

answer(queryShopdrugList, { drugName: text, ...paging }, ({ drugName, ...page }) => pageOf(medicinesNamed(drugName), page, shopDrug))
answer(queryDrugInstructions, { drugId: text }, ({ drugId }) => {
  const drug = medicineOf(drugId)
  return drug ? leaflet(drug) : null
})

type PrescContent = Pick<RemotePresc, 'diagnosisName' | 'medicalHistory' | 'patientAllergy' | 'dtlList' | 'totalPrice'>

let written = 0

/** What a doctor writes for a consultation. */
export const prescFields = {
  taskId: text,
  diagnosisName: filled,
  medicalHistory: text,
  patientAllergy: text,
  patientSaid: text,
  totalPrice: optional(amount),
  dtlList: listOf(
    usageRecord({
      dimDrugId: text,
      drugName: text,
      drugSpec: text,
      drugFactory: text,
      drugNum: quantity,
      packageUnits: text,
      price: text,
      hisDrugCode: text,
      ybgjGoodsCode: text,
      dosage: text,
      dosageUnit: text,
      drugMethod: text,
      frequency: text,
      firstDoubleFlag: flag,
    }),
  ),
}

/** Numbers a prescription and draws it, before anybody has sealed it. */
async function drawPresc(task: Task, { diagnosisName, medicalHistory, patientAllergy, dtlList = [], totalPrice }: PrescContent) {
  const now = new Date()
  const prescCode = `${formatDate(now, 'yyyyMMdd')}${String(++written).padStart(6, '0')}`
  const prescDate = timeStamp(now)
  const pdf = await prescriptionPdf({
    ...task,
    ...doctorOf(task),
    isPartners: isPartners(task),
    prescCode,
    prescDate,
    diagnosisName,
    ...prescHealth.write(healthOnPaper(task, prescHealth.read({ medicalHistory, patientAllergy }))),
    drugs: dtlList,
    totalPrice,
  })
  return { base64: Buffer.from(pdf).toString('base64'), prescCode, prescDate }
}

answer(createPdfByPresc, prescFields, ({ taskId, ...content }, doctor) => {
  const task = taskInHand(doctor, taskId)
  // Who was registered comes with texts that the doctor can't change.
  if (!task.registerRequestId) checkSigns(content)
  checkPresc(task, content)
  return drawPresc(task, content)
})

/** A doctor of the partner hospital prescribes what the patient asked for in writing. */
export async function prescribeWanted(task: Task) {
  const { id: taskId, patientSaid, patientAllergy, medicalHistory, diagnosisName = '', wantDrugList } = task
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
  const { base64, prescCode, prescDate } = await drawPresc(task, content)
  prescribeByPartner(task, { ...content, taskId, patientSaid, prescCode, prescDate, dataList: [{ base64, fileType: 'DOCTOR_SUBMIT_PRESC' }] })
}
