import { useLoad } from '@/components/useLoad'
import { contactService } from './contactService'

/** The patients of the signed-in doctor or pharmacist, or of a served doctor, by initials: for PeopleList. */
export const usePeople = (doctorId?: string) => useLoad(() => contactService(doctorId).people())
