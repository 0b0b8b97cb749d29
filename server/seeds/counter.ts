import { $getIdCardInfo } from '@/common/identity'
import { everybody } from '../tables/people'
import { counterPatients, userPatients } from '../tables/persons'
import './persons'

// Whom the shops know: everybody whose identity is known, and two who come to the counter alone.

for (const { id, userName, idCard, mobilePhone } of everybody()) {
  if (!idCard) continue
  const { sex, birthday } = $getIdCardInfo(idCard)
  const { patientAllergy, medicalHistory } = userPatients.find(person => person.idCard === idCard) ?? {}
  counterPatients.push({ id: `cp${id}`, userName, idCard, mobilePhone, sex, birthday, patientAllergy, medicalHistory })
}

counterPatients.push(
  {
    id: 'cp1',
    userName: '张桂芳',
    idCard: '110105195503122348',
    mobilePhone: '13800000031',
    sex: '2',
    birthday: '1955-03-12',
    patientAllergy: '磺胺类药物过敏',
    medicalHistory: '高血压',
  },
  { id: 'cp2', userName: '周德全', idCard: '110101194811050411', mobilePhone: '13800000031', sex: '1', birthday: '1948-11-05' },
)
