import type { ConsultPatient } from '@/features/counter/records'
import type { PatientInfo, UserPatient } from '@/features/persons/records'

/** The visiting persons that users keep. */
export const userPatients: UserPatient[] = []
/** Persons whom their users made patients of a doctor, without an order. */
export const patientsOfDoctors: { doctorId: string; personId: string; docBindTime: string }[] = []
/** Who has stood at a shop's counter. */
export const counterPatients: ConsultPatient[] = []
/** The persons whom accounts look after. One that was taken off the list stays for the orders that name it. */
export const patients: (PatientInfo & { keeperId: string; isListed: boolean })[] = []
