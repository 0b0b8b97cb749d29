/*
 * Submits a prescription and then the pharmacist's decision on it straight through the API, so a
 * test can watch another phone without driving these two screens. The attached files are stubs
 * that hold nothing but the signature of a PDF.
 */
import type { Page } from 'playwright-core'
import { doctorSubmitPresc, getPharmacistTaskIdForId, pharmacistSubmitForDoctorReduce } from '@/features/desk/api'
import type { PrescFile, RemotePresc } from '@/features/prescription/records'
import { ask, unread } from './app'

// What doctors and pharmacists do about a prescription, for tests that look at the others meanwhile.

const sealed = (fileType: PrescFile['fileType']) => [{ base64: Buffer.from('%PDF-1.7').toString('base64'), fileType }]

export const prescribe = (doctor: Page, taskId: string) =>
  ask(doctor, doctorSubmitPresc, {
    taskId,
    diagnosisName: '高血压病2级',
    dtlList: [{ dimDrugId: 'g01', drugNum: 2, drugMethod: '口服', dosage: '1', dosageUnit: '片', frequency: '每日两次' }],
    prescCode: 'C1',
    dataList: sealed('DOCTOR_SUBMIT_PRESC'),
  } as RemotePresc & typeof unread)

export async function passPresc(pharmacist: Page, taskId: string) {
  // Awaited first, so the two requests go out in this order. The prescription's id isn't looked up
  // but derived: task 7 gives p7.
  await ask(pharmacist, getPharmacistTaskIdForId, { id: taskId })
  await ask(pharmacist, pharmacistSubmitForDoctorReduce, {
    taskId,
    prescId: `p${taskId}`,
    pharmacistAuthStatus: '1',
    ...unread,
    dataList: sealed('PHARMACIST_SUBMIT_PRESC'),
  })
}
