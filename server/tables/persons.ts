import type { ConsultPatient } from '@/features/counter/records'
import type { UserPatient } from '@/features/persons/records'

/** The visiting persons that users keep. */
export const userPatients: UserPatient[] = []
/** Persons whom their users made patients of a doctor, without an order. */
export const patientsOfDoctors: { doctorId: string; personId: string; docBindTime: string }[] = []
/** Who has stood at a shop's counter. */
export const counterPatients: ConsultPatient[] = []
