import { $navigateTo } from '@/common/ui'
import type { DoctorService } from './records'

/** Asks for whom a service is bought: the choice places the order. `scene` tells where the purchase began. */
export const buyService = ({ id, doctorId, serviceType }: DoctorService, scene = 'UNKNOWN') =>
  $navigateTo('/pages/patientIM/IM/patient/list', { doctorId, serviceType, doctorSrvId: id, scene })
