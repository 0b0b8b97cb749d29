/*
 * Recalls seven past consultations into the task engine, then adds three prescriptions from a
 * partner hospital and one earlier visit to their tables. The rows are short: a name is looked up
 * for the personal details, and each number in places becomes a prescription line through lineOf.
 * Dates count back from the load, so the records keep the same age whenever the server starts.
 */
import { addDays, formatDate, timeStamp } from '@/common/dates'
import { $getIdCardInfo } from '@/common/identity'
import type { Stage } from '../engines/tasks/kinds'
import { recall } from '../engines/tasks/steps'
import { drugs } from '../tables/drugs'
import { partnerPrescs, pastVisits } from '../tables/prescRecords'
import { shops } from '../tables/shops'
import { patientNamed } from './patients'

// Several months of remote consultations, in every state.

const lineOf = (place: number) => {
  // place is an index into drugs, counted from 0. The price becomes a string here, while amount
  // and usage are the same for each line.
  const { id: dimDrugId, drugName, spec: drugSpec, factoryName: drugFactory, packageUnit: packageUnits, price } = drugs[place]
  return {
    dimDrugId,
    drugName,
    drugSpec,
    drugFactory,
    packageUnits,
    price: String(price),
    drugNum: 2,
    drugMethod: '饭后口服',
    frequency: '每日两次',
    dosage: '1',
    dosageUnit: '片',
    firstDoubleFlag: '0' as const,
  }
}
type Name = Parameters<typeof patientNamed>[0]
const personOf = (name: Name) => {
  const { userName: patientName, idCard: patientIdcard, mobilePhone: patientPhone } = patientNamed(name)
  // Sex and age are derived from the id card rather than listed, so the two can't disagree.
  const { sex: patientSex, age: patientAge } = $getIdCardInfo(patientIdcard)
  return { patientName, patientIdcard, patientPhone, patientSex, patientAge }
}

/**
 * An empty places means that no prescription was written, as in the declined and withdrawn rows.
 * Such a task gets no review, no prescId and no presc.
 */
const rows: [name: Name, daysAgo: number, doctorId: string, stage: Stage, diagnosisName: string, places: number[]][] = [
  ['王秀兰', 6, '2001', 'passed', '2型糖尿病', [0, 3]],
  ['钱福生', 9, '2001', 'declined', '高血压', []],
  ['蒋文斌', 17, '2001', 'rejected', '高脂血症', [9]],
  ['冯桂英', 31, '2005', 'passed', '高血压', [6]],
  ['沈玉梅', 45, '2001', 'withdrawn', '上呼吸道感染', []],
  ['王秀兰', 64, '2001', 'passed', '2型糖尿病', [0]],
  ['陶志强', 88, '2005', 'passed', '偏头痛', [12]],
]
for (const [index, [name, daysAgo, doctorId, stage, diagnosisName, places]] of rows.entries()) {
  const createDate = timeStamp(addDays(new Date(), -daysAgo))
  const id = `old${index + 1}`
  const person = personOf(name)
  const place = { patientId: `cp-${id}`, shopId: 's1', shopUserId: '3001' }
  const isReviewed = places.length > 0
  const prescId = `p${id}`
  // Of the reviewed rows, only the stage passed gives a passed review, and only rejected adds a
  // remark. The prescCode is the day as eight digits, then 9000 and the row's index, so the third
  // row's ends in 90002. person and place go into both the task and its presc, which keeps them
  // alike.
  recall({
    id,
    kind: 'video',
    stage,
    ...person,
    ...place,
    doctorId,
    createDate,
    diagnosisName,
    patientSaid: '复诊配药',
    wantDrugList: [],
    shopName: shops[0].shopName,
    requestCloudUserId: '3001',
    files: [],
    ratings: { DOCTOR: 5 },
    reviews: isReviewed ? [{ pharmacistId: '2101', passed: stage === 'passed', at: createDate }] : [],
    prescId: isReviewed ? prescId : undefined,
    presc: isReviewed
      ? {
          id: prescId,
          taskId: id,
          ...person,
          ...place,
          doctorId,
          diagnosisName,
          dtlList: places.map(lineOf),
          prescCode: `${formatDate(addDays(new Date(), -daysAgo), 'yyyyMMdd')}9000${index}`,
          prescDate: createDate,
          pharmacistAuthStatus: '',
          pharmacistAuthRemarks: stage === 'rejected' ? '用量与说明书不符' : '',
        }
      : undefined,
  })
}

const partners: [name: Name, daysAgo: number, diagnosisName: string, places: number[]][] = [
  ['韩美玲', 0, '高血压', [8]],
  ['钱福生', 1, '2型糖尿病', [3, 0]],
  ['陶志强', 3, '高脂血症', [9]],
]
for (const [index, [name, daysAgo, diagnosisName, places]] of partners.entries()) {
  const prescDate = timeStamp(addDays(new Date(), -daysAgo))
  // slice keeps the day of the stamp and replaceAll drops its dashes, which leaves eight digits
  // between HX and the row's number.
  partnerPrescs.push({
    id: `tp${index + 1}`,
    shopId: 's1',
    ...personOf(name),
    diagnosisName,
    dtlList: places.map(lineOf),
    prescCode: `HX${prescDate.slice(0, 10).replaceAll('-', '')}${index + 1}`,
    prescDate,
    patientSaid: '规律服药，来院续方',
    doctorName: '沈立新',
    hospitalName: '和兴社区医院',
    deptName: '全科',
  })
}

pastVisits.push({
  id: 'ch1',
  patientId: 'cp1',
  dataSource: 'OUT',
  owner: 's1',
  chDate: timeStamp(addDays(new Date(), -70)),
  hospitalName: '澄江市人民医院',
  diagnosisName: '高血压',
  dtlList: [{ chType: 'CH', fileUrl: '/static/seed/presc-03.png' }],
})
