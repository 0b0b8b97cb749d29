import { $navigateTo } from '@/common/ui'
import type { DoctorService } from '@/features/doctors/records'
import type { ServiceOrder } from './api'

/** Asks for whom a service is bought: the choice places the order. `scene` tells where the purchase began. */
export const buyService = ({ id, doctorId }: DoctorService, scene: ServiceOrder['saleSourceFrom'] = 'UNKNOWN') =>
  $navigateTo('/pages/patientIM/IM/patient/list', { doctorId, doctorSrvId: id, scene })
