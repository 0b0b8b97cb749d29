/*
 * Sets up two written consultations in the stage waiting, both from the same shop user to the same
 * doctor. Each row is completed with the patient's details and one wanted drug, recalled as a
 * task, and followed by the shop's messages.
 */
import { timeStamp } from '@/common/dates'
import { $getIdCardInfo } from '@/common/identity'
import { writeLine } from '../engines/tasks/lines'
import { recall } from '../engines/tasks/steps'
import { drugs } from '../tables/drugs'
import { shops } from '../tables/shops'
import { patientNamed } from './patients'

// Two patients for whom a shop has written to a doctor, who is still to answer.

const wanted = (place: number) => {
  const { id: drugId, drugName, spec, factoryName, packageUnit, price } = drugs[place]
  return { drugId, dimDrugId: drugId, drugName, spec, factoryName, packageUnit, price, drugNum: 2 }
}

/**
 * as const keeps the names as literal types instead of string, so they can be checked against what
 * patientNamed accepts.
 */
const asked = [
  ['冯桂英', '高血压', '血压控制平稳，复诊续方', 6, ['患者昨天自测血压 132/84。', '之前的处方已经上传，麻烦医生看一下。']],
  ['沈玉梅', '2型糖尿病', '空腹血糖 7.2，想继续用原来的药', 0, ['您好，患者在店里等候，想续开两盒。']],
] as const
for (const [index, [name, diagnosisName, patientSaid, place, lines]] of asked.entries()) {
  const { userName: patientName, idCard: patientIdcard, mobilePhone: patientPhone } = patientNamed(name)
  const { sex: patientSex, age: patientAge } = $getIdCardInfo(patientIdcard)
  // Only the first task, with index 0, has earlier prescriptions: two pictures in one string,
  // parted by a comma.
  const task = {
    id: `written${index + 1}`,
    patientId: `cp-written${index + 1}`,
    patientName,
    patientIdcard,
    patientPhone,
    patientSex,
    patientAge,
    patientSaid,
    diagnosisName,
    patientAllergy: '',
    medicalHistory: diagnosisName,
    familyHistory: '',
    liverStatus: '',
    kidneyStatus: '',
    wantDrugList: [wanted(place)],
    historyPrescUrl: index ? undefined : '/static/seed/presc-01.png,/static/seed/presc-02.png',
    shopId: 's1',
    shopName: shops[0].shopName,
    shopUserId: '3001',
    requestCloudUserId: '3001',
    doctorId: '2005',
    createDate: timeStamp(),
  }
  // The task is recalled before its lines are written, and the lines keep the order of the row.
  recall({ ...task, kind: 'written', stage: 'waiting', reviews: [], files: [], ratings: {} })
  for (const msgContent of lines) writeLine(task, '3001', { msgType: 'txt', msgContent })
}
