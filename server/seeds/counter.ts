/*
 * Copies the accounts that have an identity card into the counter's patient list, adds two walk-in
 * customers and writes health notes for one of them under task 't0'.
 */
import { taskHealth } from '@/common/health'
import { $getIdCardInfo } from '@/common/identity'
import { write } from '../engines/health'
import { everybody } from '../tables/people'
import { counterPatients } from '../tables/persons'
import './people'

// Whom the shops know: everybody whose identity is known, and two who come to the counter alone.

for (const { id, userName, idCard, mobilePhone } of everybody()) {
  // Sex and birthday are read from the card number, as the doctors' accounts carry no birthday.
  if (!idCard) continue
  const { sex, birthday } = $getIdCardInfo(idCard)
  counterPatients.push({ id: `cp${id}`, userName, idCard, mobilePhone, sex, birthday })
}

const known = { id: 'cp1', userName: '张桂芳', idCard: '110105195503122348', mobilePhone: '13800000031', sex: '2', birthday: '1955-03-12' } as const
counterPatients.push(known, { id: 'cp2', userName: '周德全', idCard: '110101194811050411', mobilePhone: '13800000031', sex: '1', birthday: '1948-11-05' })
write('t0', known, taskHealth.read({ patientAllergy: '磺胺类药物过敏', medicalHistory: '高血压' }))
