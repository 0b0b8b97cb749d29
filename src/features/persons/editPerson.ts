import { $navigateTo } from '@/common/ui'
import type { UserPatient } from './records'

/** Opens the form of a visiting person whom the user keeps. */
export const editPerson = ({ id }: UserPatient) => $navigateTo('/pages/patientIM/IM/patient/info', { id, type: 'editor' })
