import { defineStore } from 'pinia'
import { now } from '@/common/clock'
import { type Health, taskHealth } from '@/common/health'
import { joined } from '@/common/joined'
import type { UploadedFile } from '@/common/records'
import type { WantedDrugLine } from '@/features/prescription/records'
import type { ConsultPatient, TaskDraft } from './records'

/** How long a patient may take to come back, in ms. Who comes later tells anew, and consents anew. */
const KEPT_FOR = 60 * 60_000

/** What ails the patient, as the shop describes it. It starts from what their record knows. */
const describe = (patient: Partial<ConsultPatient> = {}) => ({
  patientSaid: patient.patientSaid ?? '',
  diagnosisName: patient.diagnosisName ?? '',
  ...taskHealth.read(patient),
  /** The names of the chosen suggestions. */
  diagnoses: [] as string[],
  /** The earlier visit that belongs to the request. */
  historyId: '',
  proofs: [] as UploadedFile[],
})
export type Description = ReturnType<typeof describe>

export interface Intake {
  id: string
  lastSeen: number
  consented: boolean
  drugs: WantedDrugLine[]
  /** As it was sent last. */
  description: Description
  /** What the user had told of the patient's health by then. */
  told: Health
}

const keyOf = (shopId: string, patientId = '') => `${shopId} ${patientId}`

/** What the shop has gathered for each patient. It outlives back steps, reloads and a doctor who cancels. */
export const useIntakes = defineStore('intakes', {
  of: 'person',
  kept: true,
  state: () => ({ open: {} as Record<string, Intake> }),
  actions: {
    of({ shopId, patient }: TaskDraft) {
      const [time, told] = [now().getTime(), taskHealth.read(patient ?? {})]
      for (const [key, { lastSeen }] of Object.entries(this.open)) if (time - lastSeen > KEPT_FOR) delete this.open[key]
      const key = keyOf(shopId, patient?.id)
      this.open[key] ??= { id: crypto.randomUUID(), lastSeen: time, consented: false, drugs: [], description: describe(patient), told }
      const intake = this.open[key]
      intake.lastSeen = time
      this.hear(intake, told)
      return intake
    },
    /** The user may have told more meanwhile, elsewhere. */
    hear(intake: Intake, told: Health) {
      const { description } = intake
      intake.description = joined(description, { ...description, ...told }, { ...description, ...intake.told })
      intake.told = told
    },
    /** The patient has been seen. */
    close(shopId: string, patientId?: string) {
      delete this.open[keyOf(shopId, patientId)]
    },
  },
})
