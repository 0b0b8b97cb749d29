/*
 * Sends a doctor's prescription and a pharmacist's approval straight to the server through a
 * signed-in page, without touching the desks' screens. submitPresc comes first and passPresc after
 * it, both with the same taskId.
 */
import type { Page } from 'playwright-core'
import { doctorSubmitPresc, getPharmacistTaskIdForId, pharmacistSubmitForDoctorReduce } from '@/features/desk/api'
import type { PrescFile, RemotePresc } from '@/features/prescription/records'
import { ask } from './app'

// What doctors and pharmacists do at their desks, for tests that look at somebody else meanwhile.

const sealed = (fileType: PrescFile['fileType']) => [{ base64: Buffer.from('%PDF-1.7').toString('base64'), fileType }]
const line = { dimDrugId: 'g01', drugName: '二甲双胍片', drugNum: 1, drugMethod: '口服', dosage: '1', dosageUnit: '片', frequency: '每日两次' }

export const submitPresc = (doctor: Page, taskId: string) =>
  ask(doctor, doctorSubmitPresc, { taskId, diagnosisName: '糖尿病', dtlList: [line], prescCode: 'C1', dataList: sealed('DOCTOR_SUBMIT_PRESC') } as unknown as RemotePresc)

export async function passPresc(pharmacist: Page, taskId: string) {
  // The pharmacist's task is asked for before the verdict is sent. The prescription's id is made
  // from the task's: task 12 gives p12.
  await ask(pharmacist, getPharmacistTaskIdForId, { id: taskId })
  await ask(pharmacist, pharmacistSubmitForDoctorReduce, { taskId, prescId: `p${taskId}`, pharmacistAuthStatus: '1', dataList: sealed('PHARMACIST_SUBMIT_PRESC') })
}
