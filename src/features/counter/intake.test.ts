/*
 * Checks when a patient's gathered intake survives a request and when it is dropped. `comesAgain`
 * plays one round: gather a drug, send a request, change the server's answer, settle, and count
 * the drugs left. A count of 1 means the old intake is still there, 0 that a new one was made.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { createApp, nextTick } from 'vue'
import { setTransport } from '@/common/api'
import type { WantedDrugLine } from '@/features/prescription/records'
import { pageKey } from '@/platform/page'
import type { Page } from '@/platform/stack'
import { unsentNames, useRecordDraft } from '@/store/drafts'
import { useIntakes } from './intake'
import type { ConsultPatient, RemoteConsultTask, TaskDraft } from './records'

const draft: TaskDraft = { type: 'doctor', shopId: 's1', patient: { id: 'p1', userName: '王秀兰' } as ConsultPatient }
let task: Partial<RemoteConsultTask> | null
setTransport(async () => task)

// Intakes stay in the store under shop and patient, so each test needs a store of its own.
beforeEach(() => setActivePinia(createPinia()))

/** A shop asks for a patient and leaves; answers what the intake holds when the patient comes again. */
async function comesAgain(now: typeof task) {
  const intakes = useIntakes()
  const intake = intakes.of(draft)
  intake.drugs = [{ drugId: 'd1', drugNum: 2 } as WantedDrugLine]
  // With no task id yet, the first request goes out without asking the server; it leaves t1 on the
  // intake for `settle` to ask about.
  await intakes.request(intake, async () => 't1')
  task = now
  await intakes.settle('s1', 'p1')
  return { drugs: intakes.of(draft).drugs.length, again: () => intakes.request(intake, async () => 't2') }
}

test.each<[string, typeof task, number]>([
  ['a doctor cancelled', { connectState: 'SERVICE_CANCEL', prescId: 'x1' }, 1],
  ['nobody has taken it', { connectState: 'WAIT_CONNECT' }, 1],
  ['the call broke off', { connectState: 'SUCCESS', communicationType: 'VIDEO' }, 1],
  ['the server knows of none', null, 1],
  ['its prescription is with the pharmacist', { connectState: 'SUCCESS', communicationType: 'VIDEO', prescId: 'x1' }, 0],
  ['its prescription has passed', { connectState: 'FINISH', prescId: 'x1' }, 0],
  ['the partner hospital has taken it', { connectState: 'SUCCESS', communicationType: 'RICHTEXT' }, 0],
])('a request comes back as long as nothing came of it: %s', async (_, now, drugs) => {
  expect((await comesAgain(now)).drugs).toBe(drugs)
})

test('a request that was answered while the next was written isn’t made twice', async () => {
  const { again } = await comesAgain({ connectState: 'WAIT_CONNECT' })
  task = { connectState: 'FINISH' }
  // The finished t1 is found before `send` is called, so t2 never comes about.
  await expect(again()).rejects.toThrow('已有结果')
})

test('what is half written of a patient goes with all that was gathered for them', async () => {
  const intakes = useIntakes()
  const { id } = intakes.of(draft)
  // `useRecordDraft` is called outside a component here, so the app context supplies the page.
  const page = createApp({}).provide(pageKey, { query: {} } as Page)
  // The intake's id is part of the draft's name, and closing the intake drops drafts by that id.
  page.runWithContext(() => useRecordDraft(`问诊 ${id}`).draft('words', '')).value = '咽痛'
  await nextTick()
  expect(unsentNames()).toEqual(['问诊申请'])
  intakes.close('s1', 'p1')
  expect(unsentNames()).toEqual([])
})
