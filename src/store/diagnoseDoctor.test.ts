import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { setTransport } from '@/common/api'
import { emit } from '@/common/bus'
import { MessageType, type PushCode, type PushContent } from '@/common/push'
import { duties, getUserOnlineStatus, useDiagnoseDoctor, type WaitingTask } from './diagnoseDoctor'
import { useUser } from './user'

vi.hoisted(() => {
  const stored = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  })
})
vi.mock('@/platform/device', () => ({ playSound: () => () => {}, localNotice: () => {} }))

const server = { online: '1', waiting: [] as Partial<WaitingTask>[], late: Promise.resolve() }
const asked: string[] = []
setTransport(async ({ address }) => {
  asked.push(address)
  if (address === getUserOnlineStatus.address) {
    const onlineStatusDb = server.online
    await server.late
    return { onlineStatusDb }
  }
  return address === duties.doctor.queryWaiting.address ? server.waiting : null
})

const task = { id: 't1', patientId: 'p1', patientName: '张桂芳', shopName: '', createDate: '', communicationType: 'VIDEO' } as const
const hear = (code: PushCode, content: PushContent) => emit('vzWebScoketUpdate', { cmd: String(code), content })

vi.stubGlobal('document', { hidden: false })
setActivePinia(createPinia())
useUser().$patch({ loginInfo: { userId: '2001', defaultRole: { id: 'DOCTOR' } }, userInfo: { id: '2001' } })
const desk = useDiagnoseDoctor()
desk.start()

beforeEach(() => {
  Object.assign(server, { online: '1', waiting: [], late: Promise.resolve() })
  desk.$reset()
})

test('the reminder rings for those who wait, and for nobody else', async () => {
  hear(MessageType.doctor_queueCntChange, { cnt: 2 })
  expect(desk.reminder).toBe(true)
  await desk.setDoctorStatus(false)
  expect(desk.reminder).toBe(false)

  // Somebody came while the phone had no connection.
  server.waiting = [task]
  desk.waitNum = 0
  emit('pushRestored')
  await expect.poll(() => desk.reminder).toBe(true)
  desk.setCurrentTask(task)
  hear(MessageType.doctor_queueCntChange, { cnt: 1 })
  expect(desk.reminder).toBe(false)
})

test.each<[string, PushCode, PushContent, boolean]>([
  ['the shop cancels', MessageType.doctor_patientCancel, { cid: 't1' }, true],
  ['the prescription passes', MessageType.doctor_pharmacistFinishAccept, { cid: 't1', flag: '1' }, true],
  ['the prescription is refused', MessageType.doctor_pharmacistFinishAccept, { cid: 't1', flag: '0' }, false],
  ['another task ends', MessageType.doctor_patientCancel, { cid: 't2' }, false],
])('when %s, the doctor is free for the next: %4$s', (_, code, content, free) => {
  desk.setCurrentTask(task)
  desk.waitNum = 1
  hear(code, content)
  expect([!desk.isDiagnosing, desk.reminder]).toEqual([free, free])
})

test('who goes on duty stays so, whatever an answer from before says', async () => {
  let release = () => {}
  Object.assign(server, { online: '0', late: new Promise<void>(resolve => (release = resolve)) })
  const asked = desk.initReconnections()
  await desk.setDoctorStatus(true)
  release()
  await asked
  expect(desk.isOnline).toBe(true)
})

test('who leaves a phone ends the duty that began there, and none of another phone', async () => {
  const isEnded = () => asked.splice(0).includes(duties.doctor.goOff.address)
  await desk.setDoctorStatus(true)
  desk.leave()
  expect(isEnded()).toBe(true)
  await desk.initReconnections()
  expect(desk.isOnline, 'on duty elsewhere').toBe(true)
  desk.leave()
  expect(isEnded()).toBe(false)
})

test('a doctor who takes over the phone gets neither the patients nor the duty of the one before', async () => {
  server.waiting = [task]
  const asked = desk.catchUp()
  useUser().$patch({ loginInfo: { userId: '2002' } })
  await asked
  expect([desk.watingTasks, desk.isOnline]).toEqual([[], false])
  useUser().$patch({ loginInfo: { userId: '2001' } })
})
