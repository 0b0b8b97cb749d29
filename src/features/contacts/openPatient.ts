import { $navigateTo } from '@/common/ui'
import { useUser } from '@/store/user'
import type { BoundPatient } from './records'

/** Opens somebody's page: a patient's for a doctor, a customer's for a pharmacist. */
export const openPatient = ({ cloudUserId: id, doctorId }: Pick<BoundPatient, 'cloudUserId' | 'doctorId'>) =>
  $navigateTo(useUser().isPharmacist ? '/pages/doctorIM/me/patient/phDetail' : '/pages/doctorIM/me/patient/detail', { id, doctorId })
