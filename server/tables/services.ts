import type { DoctorService } from '@/features/doctors/records'

/** What doctors offer. */
export const doctorServices: DoctorService[] = []
/** With every doctor a patient may ask for drugs, free of charge. No list of services names it. */
export const drugServices: DoctorService[] = []
/** The doctors of a team's service, by the service's id. */
export const serviceTeams = new Map<string, string[]>()
