/*
 * Prepares what doctors need for advising drugs: patients bound to doctor 2001, and templates of
 * advice filed under short names. Persons are added first and then bound by id with a date counted
 * back from now. The templates stand in one nested table, which the loops at the end turn into
 * calls of addName and addTemplate.
 */
import { addDays, timeStamp } from '@/common/dates'
import type { UserPatient } from '@/features/persons/records'
import { addName, addTemplate } from '../engines/advice/templates'
import type { AdvisedDrug } from '../engines/advisedDrugs'
import { patientsOfDoctors, userPatients } from '../tables/persons'
import './doctors'
import './persons'

// What a doctor finds who advises drugs: patients who scanned the doctor's code, and advices that were kept.

const person = (id: string, cloudUserId: string, userName: string, sex: UserPatient['sex'], age: string, contactPhone: string, patientRelation: string): UserPatient => ({
  id,
  cloudUserId,
  enterpriseId: '1',
  userName,
  sex,
  age,
  contactPhone,
  patientRelation: `PATIENT_RELATION_${patientRelation}`,
  liverFun: '1',
  kidneyFun: '1',
})

// One account may hold several persons: up3, up4 and up5 all belong to 3001 and share its phone
// number. The last argument becomes the end of the relation's code, 01 giving PATIENT_RELATION_01.
userPatients.push(
  person('up3', '3001', '刘芳', '2', '34', '13800000031', '01'),
  person('up4', '3001', '刘德海', '1', '63', '13800000031', '03'),
  person('up5', '3001', '孙梅', '2', '61', '13800000031', '03'),
  person('up6', '2010', '唐雨桐', '2', '38', '13800000056', '01'),
  person('up7', '2010', '唐建业', '1', '66', '13800000056', '03'),
)
/**
 * Days since each patient was bound, from today up to more than a year ago. up2 is not among the
 * persons added above, so it has to come from elsewhere.
 */
const scanned = { up2: 0, up3: 0, up4: 9, up5: 30, up6: 41, up7: 400 }
for (const [personId, daysAgo] of Object.entries(scanned)) patientsOfDoctors.push({ doctorId: '2001', personId, docBindTime: timeStamp(addDays(new Date(), -daysAgo)) })

const line = (drugId: string, drugNum: number, drugMethod: string, dosage: number, dosageUnit: string, frequency: string, freqDetail = ''): AdvisedDrug => ({
  drugId,
  drugNum,
  drugMethod,
  dosage,
  dosageUnit,
  frequency,
  freqDetail,
  firstDoubleFlag: '0',
})
/**
 * Both templates under 糖尿病 hold this same object.
 */
const metformin = line('g01', 2, '饭后口服', 1, '片', '每日两次')

/**
 * Doctor's id, then shown name, then templates; each is a diagnosis, a fee and as many drugs as
 * follow.
 */
const kept: Record<string, Record<string, [diagnosisName: string, svcFee: number, ...AdvisedDrug[]][]>> = {
  2001: {
    糖尿病: [
      ['2型糖尿病', 0, metformin, line('g02', 1, '嚼服', 1, '片', '每日三次', '与第一口饭同服')],
      ['2型糖尿病伴高血压', 10, metformin, line('g07', 1, '口服', 1, '片', '每日一次')],
    ],
    甲状腺: [['甲状腺功能减退症', 0, line('g06', 1, '饭前口服', 1, '片', '每日一次', '早餐前半小时')]],
    感冒咳嗽: [['急性支气管炎', 5, line('g21', 1, '口服', 10, 'ml', '每日三次'), line('g44', 1, '口服', 3, '片', '每日三次')]],
  },
  2002: {
    心血管: [
      ['原发性高血压', 0, line('g07', 2, '口服', 1, '片', '每日一次')],
      ['高脂血症', 0, line('g11', 2, '口服', 1, '片', '每晚一次')],
    ],
  },
}
// The numeric keys come back from Object.entries as strings, as ids are elsewhere.
for (const [doctorId, names] of Object.entries(kept)) {
  for (const [showName, templates] of Object.entries(names)) {
    // The name comes first, since its templates refer to it by the id returned here.
    const diagDrugNameId = addName(doctorId, showName)
    // The flag follows from the fee: 10 gives 1, and 0 gives 0.
    for (const [diagnosisName, svcFee, ...lines] of templates) addTemplate({ doctorId, diagDrugNameId, diagnosisName, svcFee, hasSvcFeeFlag: svcFee ? '1' : '0', lines })
  }
}
