/*
 * Runs the doctor's desk against a server kept in memory. A test sets what `server` will answer,
 * moves the desk by a push, a duty change or a direct read, and then looks at the reminder, the
 * tasks and the duty. One desk serves all tests: it is started once, and before each test its
 * state, the server's answers and the signed-in user are put back.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { setTransport } from '@/common/api'
import { emit } from '@/common/bus'
import { MessageType, type PushCode, type PushContent } from '@/common/push'
import { RequestError } from '@/common/request'
import { getCommunicationById, getPrescRep } from '@/features/counter/api'
import { duties, getUserOnlineStatus, useDiagnoseDoctor, type DeskTask } from './diagnoseDoctor'
import { useUser } from './user'

// Runs before the imports, so that a store module which reads localStorage while it loads finds
// it.
vi.hoisted(() => {
  const stored = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  })
})
vi.mock('@/platform/device', () => ({ playSound: () => () => {}, localNotice: () => {} }))

const server = { held: true, online: '1', waiting: [] as Partial<DeskTask>[], others: {} as Record<string, Partial<DeskTask>>, late: Promise.resolve() }
const asked: string[] = []
setTransport(async ({ address }, param) => {
  const { id } = param as { id: string }
  asked.push(address)
  if (address === getUserOnlineStatus.address) {
    // Read before the wait, so that a late answer tells the state at the time of asking, even if
    // `online` has changed since.
    const onlineStatusDb = server.online
    await server.late
    return { onlineStatusDb }
  }
  if (address === duties.doctor.goOn.address) return server.held
  if (address === getCommunicationById.address || address === getPrescRep.address) {
    // A task missing from `others` is refused, as one that the user may no longer see.
    if (!server.others[id]) throw new RequestError('您无权查看该任务', '1')
    return server.others[id]
  }
  return address === duties.doctor.queryWaiting.address || address === duties.pharmacist.queryWaiting.address ? server.waiting : null
})

const task = { id: 't1', patientId: 'p1', patientName: '张桂芳', shopName: '', createDate: '', communicationType: 'VIDEO' } as const
const other = { ...task, id: 't2' } as const
const hear = (code: PushCode, content: PushContent = {}) => emit('vzWebScoketUpdate', { cmd: String(code), content })

vi.stubGlobal('document', { hidden: false })
setActivePinia(createPinia())
/**
 * The role is DOCTOR for pharmacists too; `doctorServiceType` alone tells them apart here.
 */
const signIn = (doctorServiceType: 'DOCTOR' | 'PHARMACIST') =>
  useUser().$patch({ loginInfo: { userId: '2001', defaultRole: { id: 'DOCTOR' } }, userInfo: { id: '2001', doctorServiceType } })
signIn('DOCTOR')
const desk = useDiagnoseDoctor()
desk.start()

beforeEach(() => {
  // Filled anew rather than replaced, because the transport holds on to this very object.
  Object.assign(server, { held: true, online: '1', waiting: [], others: {}, late: Promise.resolve() })
  desk.$reset()
  signIn('DOCTOR')
})

/**
 * Each stage adds to the one before. The verdict is '' while it is pending and '0' when refused;
 * the table's valid prescription has '1'.
 */
const talking = { connectState: 'SUCCESS', remoteAuthFlag: '1' } as const
const handedIn = { ...talking, prescId: 'p1', pharmacistAuthStatus: '' } as const
const refused = { ...handedIn, pharmacistAuthStatus: '0' } as const

test('the reminder rings for those who wait, and for nobody else', async () => {
  await desk.setDoctorStatus(true)
  server.waiting = [task]
  hear(MessageType.doctor_queueCntChange)
  // The push only makes the desk ask the server, so the reminder follows a little later and has to
  // be polled.
  await expect.poll(() => desk.reminder).toBe(true)
  desk.see()
  expect(desk.reminder).toBe(false)

  // Somebody came while the phone had no connection.
  server.waiting = [task, other]
  emit('pushRestored')
  await expect.poll(() => desk.reminder).toBe(true)
  desk.take(task)
  // Of the two who waited one is taken: one is left, and the reminder is silent while the doctor
  // is busy with the video talk.
  expect([desk.reminder, desk.waitNum]).toEqual([false, 1])
  await desk.setDoctorStatus(false)
  server.waiting = [other]
  await desk.readTasks()
  // Off duty the list is still read and counted, but it doesn't ring.
  expect([desk.reminder, desk.waitNum]).toEqual([false, 1])
})

// Some servers list only those who wait, and tell nothing else of them.
test.each<[string, 'DOCTOR' | 'PHARMACIST', object | undefined, rings: boolean, turn?: string]>([
  ['a talk', 'DOCTOR', talking, false, 'goOn'],
  ['a talk that is over', 'DOCTOR', { connectState: 'CONNECTED_OFF' }, true],
  ['a prescription in review', 'DOCTOR', handedIn, true, 'wait'],
  ['a refused prescription', 'DOCTOR', refused, true, 'mend'],
  ['a valid prescription', 'DOCTOR', { ...handedIn, connectState: 'FINISH', pharmacistAuthStatus: '1' }, true],
  ['a written consultation', 'DOCTOR', { ...talking, communicationType: 'RICHTEXT' }, true, 'goOn'],
  ['a review', 'PHARMACIST', handedIn, false, 'goOn'],
  ['a prescription that she has refused', 'PHARMACIST', refused, true],
  ['a prescription that a colleague has taken', 'PHARMACIST', undefined, true],
])('what is left of %s of a %s tells whether it is in hand: %j', async (_, role, stood, rings, turn) => {
  signIn(role)
  await desk.setDoctorStatus(true)
  desk.take({ ...task, ...stood })
  // Without `stood` the server refuses to tell of t1, which is how a task taken by a colleague
  // looks from here.
  server.others = stood ? { t1: stood } : {}
  // The list leaves out t1, so the desk has to ask for it by its id to learn whether it is still
  // in hand.
  server.waiting = [other]
  await desk.readTasks()
  expect(desk.reminder).toBe(rings)
  // A task with no turn left must be gone from the desk, not merely silent.
  expect(desk.tasks.filter(({ id }) => id === 't1').map(desk.turnOf)).toEqual(turn ? [turn] : [])
  // The doctor has seen the refusal, and mends: the next one waits.
  desk.see('t1')
  // Seeing t1 doesn't count as seeing t2. Only the refused prescription changes: it rang before,
  // and now that it is being mended t2 has to wait. A prescription in review leaves the doctor
  // free, so there t2 goes on ringing.
  expect(desk.reminder).toBe(rings && turn !== 'mend')
})

test('who goes on duty stays so, whatever an answer from before says', async () => {
  let release = () => {}
  Object.assign(server, { online: '0', late: new Promise<void>(resolve => (release = resolve)) })
  // This question gets the answer '0' but is held back by `late`, so its answer arrives after the
  // doctor has gone on duty.
  const asked = desk.initReconnections()
  await desk.setDoctorStatus(true)
  release()
  await asked
  expect(desk.isOnline).toBe(true)
})

test('a doctor whose duty another client holds is told so', async () => {
  server.held = false
  await expect(desk.setDoctorStatus(true)).rejects.toThrow('当前已在其它客户端上线')
  expect(desk.isOnline).toBe(false)
})

test('who leaves a phone ends the duty that began there, and none of another phone', async () => {
  const isEnded = () => asked.splice(0).includes(duties.doctor.goOff.address)
  // Not awaited, so that the doctor leaves while the request to go on duty is still open.
  const beginning = desk.setDoctorStatus(true)
  desk.leave()
  expect(isEnded(), 'before it was answered').toBe(true)
  await beginning
  desk.leave()
  expect(isEnded()).toBe(true)
  // The server says '1' though this phone began no duty since the last leave, so the desk shows it
  // but must not end it.
  await desk.initReconnections()
  expect(desk.isOnline, 'on duty elsewhere').toBe(true)
  desk.leave()
  expect(isEnded()).toBe(false)
})

test('a doctor who takes over the phone gets neither the patients nor the duty of the one before', async () => {
  server.waiting = [task]
  const asked = desk.catchUp()
  // The user changes while the answers for 2001 are under way. They bring a task and the status
  // '1', and neither may reach 2002.
  useUser().$patch({ loginInfo: { userId: '2002' } })
  await asked
  expect([desk.tasks, desk.isOnline]).toEqual([[], false])
  useUser().$patch({ loginInfo: { userId: '2001' } })
})

test('a shop that is back in its call rings each time, also for a doctor off duty', async () => {
  // The round with `false` in between makes the third a new return, which rings although the first
  // was already seen. Nobody goes on duty here, so the ringing comes from `isBack` alone.
  for (const isBack of [true, false, true]) {
    server.waiting = [{ ...task, ...talking, isBack }]
    await desk.readTasks()
    expect([desk.isOnline, desk.reminder]).toEqual([false, isBack])
    desk.see()
    expect(desk.reminder).toBe(false)
  }
})
