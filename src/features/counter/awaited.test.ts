/*
 * Drives the awaited store with a faked server, faked notices and a faked page stack, and checks
 * the exact words a user is told after each push. `hear` sets both server answers, emits the
 * socket event and returns what the notices collected. The store, its bus listener and the hoisted
 * arrays live through the whole run, so a test that leaves a notice open or follows a second task
 * has to forget it.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { setTransport } from '@/common/api'
import { emit } from '@/common/bus'
import { useAwaited } from './awaited'
import { getCommunicationById } from './api'
import { useUser } from '@/store/user'

/**
 * Vitest lifts `vi.mock` above the imports, so what its factories use must be hoisted too.
 */
const { told, pages, user } = vi.hoisted(() => ({ told: [] as string[], pages: [] as { path: string; query: object }[], user: { isAway: false } }))
vi.mock('@/platform/notices', () => {
  function say(text: string, { signal }: { signal: AbortSignal }) {
    told.push(text)
    // An away user leaves the notice pending until its signal aborts; otherwise it counts as read
    // at once, and the undefined answer opens no link.
    return user.isAway ? new Promise(resolve => signal.addEventListener('abort', () => resolve(false))) : undefined
  }
  return { confirm: say, alert: say }
})
vi.mock('@/platform/stack', () => ({ openPages: () => pages, currentPage: () => pages.at(-1) }))
vi.mock('@/common/ui', () => ({ openLink: () => {} }))
vi.stubGlobal('document', { hidden: false })

const task = { patientName: '王秀兰', communicationType: 'VIDEO', requestType: 'DOCTOR', prescId: 'p1', remoteAuthFlag: '1' }
let answers: [object, object]
setTransport(async ({ address }) => (address === getCommunicationById.address ? answers[0] : answers[1]))
setActivePinia(createPinia())
const awaited = useAwaited()

/** The server's next word on the task; answers what the user is told. */
async function hear(record: object, verdict: object = {}, cmd = '1041', cid = 't1') {
  answers = [{ ...task, ...record }, verdict]
  told.length = 0
  emit('vzWebScoketUpdate', { cmd, content: { cid } })
  // The look runs through chained promises. A timer fires only after they have settled, so `told`
  // is complete by then.
  await new Promise(resolve => setTimeout(resolve))
  return told.join()
}

const reviewing = { connectState: 'SUCCESS' }
const refusal = { pharmacistAuthStatus: 0, pharmacistAuthRemarks: '剂量过大' }

beforeEach(() => {
  pages.length = 0
  // Also sets the heard lines back to 0.
  awaited.know('t1', 'reviewing')
})

test('a shop that has left hears each verdict once, until it was the last', async () => {
  expect(await hear(reviewing)).toBe('')
  expect(await hear(reviewing, refusal)).toBe('王秀兰的处方未通过审核，医生会修改后重新提交。原因：剂量过大')
  // Reading the first notice stored the refusal as the known standing, so the same answer is no
  // change.
  expect(await hear(reviewing, refusal)).toBe('')
  expect(await hear(reviewing, { pharmacistAuthStatus: '' })).toBe('')
  expect(await hear({ connectState: 'FINISH' }, { pharmacistAuthStatus: '1' })).toBe('王秀兰的处方已通过审核')
  expect(await hear({ connectState: 'FINISH' }, { pharmacistAuthStatus: '1' })).toBe('')
})

test.each<[string, object, string]>([
  ['the doctor ends it', { connectState: 'SERVICE_CANCEL' }, '王秀兰的问诊已被取消，如有需要请重新发起'],
  ['the shop has ended it itself', { connectState: 'CONNECTED_OFF' }, ''],
  ['the doctor takes a patient whose call went with the app', { connectState: 'SUCCESS', prescId: undefined }, '医生已接诊王秀兰，请在问诊记录中继续'],
])('%s', async (_, record, text) => {
  awaited.know('t1', 'waiting')
  expect(await hear(record)).toBe(text)
})

test('the shop hears of what the doctor writes, once for each time that there is more of it', async () => {
  const word = '王秀兰的医生发来新消息'
  // Only a count above the stored one is told. The 0 is silent but lowers the stored count from 2,
  // which makes the next 1 news again.
  for (const [unReadCnt, text] of [
    [1, word],
    [1, ''],
    [2, word],
    [0, ''],
    [1, word],
  ] as const)
    expect(await hear({ ...reviewing, unReadCnt })).toBe(text)
  expect(await hear({ connectState: 'SERVICE_CANCEL', unReadCnt: 2 })).toBe(`王秀兰的问诊已被取消，如有需要请重新发起\n${word}`)
})

test('the list of the records tells of it only while somebody looks', async () => {
  pages.push({ path: 'pages/remotePresc/presc/recordPresc', query: {} })
  expect(await hear({ ...reviewing, unReadCnt: 1 })).toBe('')
  // Being on the list silences a message only while the document is visible. The first was still
  // counted, so 2 is more than 1.
  Object.assign(document, { hidden: true })
  expect(await hear({ ...reviewing, unReadCnt: 2 })).toBe('王秀兰的医生发来新消息')
  Object.assign(document, { hidden: false })
})

test('who comes back late reads the last news, and what a doctor wrote before it', async () => {
  user.isAway = true
  expect(await hear(reviewing, refusal)).toContain('未通过审核')
  // Nothing was read, so the task still stands at reviewing; the repeat is quiet because the same
  // text is already open.
  expect(await hear(reviewing, refusal)).toBe('')
  expect(await hear({ ...reviewing, unReadCnt: 1 })).toBe('王秀兰的医生发来新消息')
  // The unread line was never counted as heard, so it is told again beside the verdict, in one
  // notice that replaces the open one.
  expect(await hear({ connectState: 'FINISH', unReadCnt: 1 }, { pharmacistAuthStatus: '1' })).toBe('王秀兰的处方已通过审核\n王秀兰的医生发来新消息')
  user.isAway = false
  awaited.forget('t1')
})

test('a page that shows the task tells of it itself', async () => {
  // `drafts` is spread over the query, so t1 hides t0 and the look ends before the server is
  // asked.
  pages.push({ path: 'pages/remotePresc/txVideo/doctor', query: { taskId: 't0', drafts: { taskId: 't1' } } })
  expect(await hear({ connectState: 'FINISH' }, { pharmacistAuthStatus: '1' })).toBe('')
})

test('a doctor who comes back into the call rings for a shop that knows of it and is elsewhere', async () => {
  const [talking, text] = [{ connectState: 'SUCCESS', prescId: undefined }, '医生已接诊王秀兰，请在问诊记录中继续']
  awaited.know('t1', 'waiting')
  // The last push puts a talking task back to waiting, so the same server answer is a change once
  // more.
  expect([await hear(talking), await hear(talking), await hear(talking, {}, '160')]).toEqual([text, '', text])
})

test('a shop hears of the doctor for whom its registered patient waits, though its app was closed meanwhile', async () => {
  const registered = () => hear({ connectState: 'FINISH', requestType: 'REGISTER', prescId: undefined })
  // The first reading of a finished registration only notes its standing and keeps t1; the second
  // finds no change and forgets it.
  expect(await registered()).toBe('')
  expect(awaited.tasks).toHaveProperty('t1')
  expect(await hear({ connectState: 'WAIT_CONNECT', prescId: undefined }, {}, '1061', 't2')).toBe('')
  expect(await hear({ connectState: 'SUCCESS', prescId: undefined }, {}, '110', 't2')).toBe('医生已接诊王秀兰，请在问诊记录中继续')
  await registered()
  expect(awaited.tasks).not.toHaveProperty('t1')
  awaited.forget('t2')
})

test('whose sign-in ends while they are told hears it again once they are back', async () => {
  const text = '王秀兰的处方已通过审核'
  const passed = () => hear({ connectState: 'FINISH' }, { pharmacistAuthStatus: '1' })
  // While `awaited` equals the user's id, a read notice isn't recorded, so the task stays at
  // reviewing and is told again.
  useUser().$patch({ loginInfo: { userId: '3001' }, awaited: '3001' })
  expect(await passed()).toBe(text)
  useUser().awaited = ''
  expect([await passed(), await passed()]).toEqual([text, ''])
})
