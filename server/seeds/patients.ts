import { keepPatient, listPatient } from '../engines/patients'
import { everybody, personOf } from '../tables/people'
import './people'

// Whom doctors, shops and representatives look after. Orders of several kinds are about the same persons.

const numbers = {
  钱福生: '320101196005180017',
  王秀兰: '11010119680412002X',
  蒋文斌: '320101197902260038',
  冯桂英: '320101195511030041',
  沈玉梅: '320101198708070067',
  李建国: '320101198509300034',
  韩美玲: '320101197203140088',
  陶志强: '320101195806210015',
}
type Name = keyof typeof numbers
const names = Object.keys(numbers) as Name[]

/** Those who have an account use its telephone. */
export const patientNamed = (userName: Name) => ({
  userName,
  idCard: numbers[userName],
  mobilePhone: everybody().find(person => person.userName === userName)?.mobilePhone ?? `1390000${1000 + names.indexOf(userName)}`,
})

/** Puts somebody on the list of an account; answers the record. */
export function patientOf(keeperId: string, userName: Name) {
  const keeper = personOf(keeperId)!
  const patient = keepPatient(keeper, patientNamed(userName))
  listPatient(keeper, patient.id, true)
  return patient
}
