/*
 * Fills the patient table with two people of one account. Each row's health is read once, and that
 * one value is written back over the row's own fields and then told to the health engine.
 */
import { personHealth } from '@/common/health'
import type { UserPatient } from '@/features/persons/records'
import { recognise, tellHealth } from '../engines/health'
import { userPatients } from '../tables/persons'
import './people'

const persons: UserPatient[] = [
  {
    id: 'up1',
    cloudUserId: '1001',
    enterpriseId: '1',
    userName: '王秀兰',
    idCard: '11010119680412002X',
    contactPhone: '13800000001',
    sex: '2',
    age: '58',
    patientRelation: 'PATIENT_RELATION_01',
    tall: 160,
    weight: 58,
    liverFun: '1',
    kidneyFun: '1',
    patientAllergy: '青霉素过敏',
    medicalHistory: '2型糖尿病',
  },
  {
    id: 'up2',
    cloudUserId: '1001',
    enterpriseId: '1',
    userName: '王小明',
    contactPhone: '13800000001',
    sex: '1',
    age: '12',
    patientRelation: 'PATIENT_RELATION_04',
    tall: 150,
    weight: 42,
    liverFun: '1',
    kidneyFun: '1',
  },
]

for (const person of persons) {
  const health = personHealth.read(person)
  userPatients.push({ ...person, ...personHealth.write(health) })
  // Only a row with an idCard is passed to recognise; up2 has none and is skipped.
  if (person.idCard) recognise(person.id, person.idCard)
  tellHealth(person.cloudUserId, person, health)
}
