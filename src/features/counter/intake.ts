import { defineStore } from 'pinia'
import { now } from '@/common/clock'
import { type Health, taskHealth } from '@/common/health'
import { joined } from '@/common/joined'
import type { UploadedFile } from '@/common/records'
import { messageOf } from '@/common/request'
import { isClosed, isDone, isWaiting, type WantedDrugLine } from '@/features/prescription/records'
import { UserError } from '@/platform/userError'
import { dropDrafts } from '@/store/drafts'
import { taskOf, UNKNOWN_TASK } from './api'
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
  /** The last request that was made of it. */
  taskId?: string
}

const keyOf = (shopId: string, patientId = '') => `${shopId} ${patientId}`

/** Whether anything came of a request. The shop may have left before, or another phone may have gone on with it. */
async function isServed({ taskId }: Intake) {
  if (!taskId) return false
  try {
    const { connectState, prescId, communicationType } = await taskOf(taskId)
    if (isWaiting(connectState) || isClosed(connectState)) return false
    // What was asked in writing goes on in its chat, a call that broke off is asked for again.
    return isDone(connectState) || !!prescId || communicationType === 'RICHTEXT'
  } catch (error) {
    if (messageOf(error) === UNKNOWN_TASK) return false
    throw error
  }
}

/** What the shop has gathered for each patient. It outlives back steps, reloads and a doctor who cancels, and ends with its request. */
export const useIntakes = defineStore('intakes', {
  of: 'person',
  kept: true,
  state: () => ({ open: {} as Record<string, Intake> }),
  actions: {
    of({ shopId, patient }: TaskDraft) {
      const [time, told] = [now().getTime(), taskHealth.read(patient ?? {})]
      for (const [key, { lastSeen }] of Object.entries(this.open)) if (time - lastSeen > KEPT_FOR) this.end(key)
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
    /** A patient is chosen: what was gathered for a consultation that is done is no part of the next one. */
    async settle(shopId: string, patientId: string) {
      const intake = this.open[keyOf(shopId, patientId)]
      if (intake && (await isServed(intake))) this.close(shopId, patientId)
    },
    /** Makes the request of an intake. */
    async request(intake: Intake, send: () => Promise<string | false>) {
      if (await isServed(intake)) throw new UserError('该患者的上一次问诊已有结果，请返回后重新发起')
      const taskId = await send()
      if (taskId) intake.taskId = taskId
      return taskId
    },
    /** Another task has taken the place of a request. */
    follow(former: string, taskId: string) {
      for (const intake of Object.values(this.open)) if (intake.taskId === former) intake.taskId = taskId
    },
    /** The patient has been seen. */
    close(shopId: string, patientId?: string) {
      this.end(keyOf(shopId, patientId))
    },
    end(key: string) {
      if (this.open[key]) dropDrafts(this.open[key].id)
      delete this.open[key]
    },
  },
})
