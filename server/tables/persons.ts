import type { ConsultPatient } from '@/features/counter/records'
import type { PatientInfo, UserPatient } from '@/features/persons/records'

/** The visiting persons that users keep. */
export const userPatients: UserPatient[] = []
/** Persons whom their users made patients of a doctor, without an order. */
export const patientsOfDoctors: { doctorId: string; personId: string; docBindTime: string }[] = []
/** Who has stood at a shop's counter. */
export const counterPatients: ConsultPatient[] = []
/** Whom somebody looks after at home, and at work: a clerk's customers are none of her family. */
export type PatientList = 'family' | 'work'
/** The persons whom accounts look after. One that was taken off the lists stays for the orders that name it. */
export const patients: (PatientInfo & { keeperId: string; lists: Set<PatientList> })[] = []
