/*
 * Runs each kind of conversation between the phones of its users, from the first tap to the
 * exchange of messages and, where it can end, through its end and a new beginning. Tables of cases
 * describe who takes part and how the talk is opened, and shared helpers do the talking. Phones
 * are kept in one map for the whole file and led back to the tabs for each test, so conversations
 * from earlier tests remain in the lists. That is why a talk is found by its latest words, which
 * the helpers make distinct.
 */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { finishOrder, queryPatientIhospOrderNotFinish } from '@/features/consultations/api'
import { addLeaveMsg } from '@/store/boardApi'
import { accounts, answer, arrivesAt, ask, hears, outside, phoneOf, seen, tap, useApp } from './app'

// Every kind of talk, opened by its users' taps: all sides write and read, the doctor has the tools, it ends, and it begins again.

useApp()

type Account = keyof typeof accounts
const phones = new Map<Account, Page>()
/** One phone for all talks of its user, each of which begins at the tabs. */
async function phone(account: Account) {
  // A phone is opened once per account and reused. Two calls at the same moment for a new account
  // would both miss the map and open two, so each case names an account only once.
  const known = phones.get(account)
  if (known) await toTabs(known)
  else phones.set(account, await phoneOf(account))
  return phones.get(account)!
}
async function toTabs(page: Page) {
  // Lets the app finish following its history, if it offers such a function, before the page is
  // loaded anew.
  await page.evaluate(() => (window as unknown as { historyFollowed?: () => Promise<void> }).historyFollowed?.())
  // Resolving `/` against the present address drops path, query and hash, so the app starts at its
  // tabs.
  await page.goto(new URL('/', page.url()).href)
}
const toTab = (page: Page, name: string) => page.locator('.tab-bar').getByRole('button', { name }).click()

// --- talking ----------------------------------------------------------------------------------------

const field = (page: Page) => seen(page).getByRole('textbox', { name: '消息' })

async function says(page: Page, words: string) {
  await field(page).fill(words)
  await tap(page, '发送')
}
/** Each writes what all the others read. */
async function converse(about: string, ...sides: Page[]) {
  // The place in the list makes each message distinct: two sides talking about 免费咨询 write 免费咨询0
  // and 免费咨询1. The turns follow one another, and each message must reach all the other sides
  // before the next is written.
  for (const [place, side] of sides.entries()) {
    await says(side, `${about}${place}`)
    for (const other of sides) if (other !== side) await hears(other, `${about}${place}`)
  }
}
const isOver = async (sides: Page[]) => void (await Promise.all(sides.map(page => seen(page).getByText('本次会话已结束').waitFor())))

/** Opens the conversation whose last words are these. */
async function openChat(page: Page, words: string) {
  // A row shows the last words of its talk, so somebody must have spoken before it can be found
  // this way, and nobody may have spoken since.
  await seen(page).locator('.conversation-row', { hasText: words }).getByRole('button').first().click()
  await hears(page, words)
}
async function openFromTab(page: Page, words: string) {
  await toTab(page, '消息')
  await openChat(page, words)
}

async function endSessions() {
  // The work is done in the condition: the request is repeated as long as its answer reports that
  // something was ended, and stops at the first answer that doesn't.
  while ((await outside('到时结束')).includes('到时结束'));
}
async function restart(page: Page) {
  await tap(page, '重新发起会话')
  await answer(page)
  // The input field is awaited because it is the sign that the talk is open again and can be
  // written in.
  await field(page).waitFor()
}

// --- consultations ----------------------------------------------------------------------------------

/** What the patient has open with the doctor would go on beside them. */
beforeAll(async () => {
  const doctor = await phone('doctor')
  // The list may be missing when nothing is open; it then counts as empty and no consultation has
  // to be finished.
  const open = await ask(doctor, queryPatientIhospOrderNotFinish, { doctorId: '2001', buyerUserId: '1001', pageNo: 1, pageSize: 0 })
  for (const { id } of open ?? []) await ask(doctor, finishOrder, { orderMstId: id })
})

async function toDoctor(patient: Page) {
  await tap(patient, /^找专家/)
  await arrivesAt(patient, '找专家')
  await tap(patient, /陈志远/)
  await arrivesAt(patient, '陈志远')
}
/**
 * Returns a function of the patient's page, so that a table row can name the service now and the
 * test can run the taps later. The order is for the son, 王小明.
 */
const order = (service: string) => async (patient: Page) => {
  await toDoctor(patient)
  await tap(patient, `去咨询：${service}`)
  await seen(patient).getByText('王小明').click()
}
const buy = (service: string) => async (patient: Page) => {
  await order(service)(patient)
  await tap(patient, '立即支付')
  // `exact` is needed because 立即支付, tapped just before, contains 支付 as well.
  await patient.getByRole('button', { name: '支付', exact: true }).click()
  await tap(patient, /去咨询/)
}
const askForDrugs = (way: string) => async (patient: Page) => {
  await toDoctor(patient)
  await tap(patient, /^申请用药/)
  await tap(patient, way)
}

interface Consultation {
  name: string
  place: (patient: Page) => Promise<void>
  /** Who takes the patient on, and who else is there. */
  staff?: Account[]
  begins?: 'at once'
}
/**
 * The first of the staff takes the patient on and later ends the consultation. Rows without staff
 * have the one doctor, and those that begin at once have no 接诊 to tap.
 */
const consultations: Consultation[] = [
  { name: '免费咨询', place: order('血糖解读（24小时）') },
  { name: '付费咨询', place: buy('复诊随访（7天）') },
  { name: '团队咨询', place: buy('代谢病专家团队咨询（3天）'), staff: ['doctorWithoutSeal', 'secondDoctor'] },
  { name: '申请用药', place: askForDrugs('选择'), begins: 'at once' },
  { name: '续方', place: askForDrugs('再次购买'), begins: 'at once' },
]
const TOOLS = ['病历', '检查', '检验', '用药建议', '提醒传病历', '结束问诊', '发起群聊']

test.each(consultations)('$name', async ({ name, place, staff = ['doctor'], begins }) => {
  const patient = await phone('patient')
  const doctors = await Promise.all(staff.map(phone))
  const [doctor] = doctors
  await place(patient)
  // The patient speaks first, since the doctors find the talk by these words; the name of the case
  // in them keeps it apart from those of other cases.
  await says(patient, `${name}：您好`)
  for (const page of doctors) await openChat(page, `${name}：您好`)
  if (!begins) await tap(doctor, '接诊')
  for (const tool of TOOLS) await seen(doctor).getByRole('button', { name: tool, exact: true }).waitFor()
  await converse(name, ...doctors, patient)

  await tap(doctor, '结束问诊')
  await answer(doctor, '结束服务')
  await isOver([patient, ...doctors])
  // Asking again has to offer a choice of services. Nothing is chosen; the patient returns to the
  // tabs, from where the talk is opened again below.
  await tap(patient, '再次咨询医生')
  await seen(patient).getByRole('radio').first().waitFor()
  await toTabs(patient)

  await restart(doctor)
  await says(doctor, `${name}：还有一点`)
  await openFromTab(patient, `${name}：还有一点`)
  // The added 补充 keeps the words of the second round apart from the first, so a message still on
  // display can't pass for a new one.
  await converse(`${name}补充`, ...doctors, patient)
  // The first round was ended by the doctor; this one is ended from outside the pages, and all
  // sides must see that as well.
  await endSessions()
  await isOver([patient, ...doctors])
})

// --- temporary sessions -----------------------------------------------------------------------------

interface Session {
  name: string
  patient: Account
  userName: string
  /** Who begins it, and who else is there. */
  staff: Account[]
  way?: string
}
const sessions: Session[] = [
  // In a shop's role somebody may be a patient, too.
  { name: '医生临时会话', patient: 'shop', userName: '刘芳', staff: ['doctor'] },
  // A consultation with the doctor waits beside these.
  { name: '助理临时会话', patient: 'newcomer', userName: '李建国', staff: ['assistant'], way: '直接与患者聊天' },
  { name: '会诊群', patient: 'newcomer', userName: '李建国', staff: ['assistant', 'doctor'], way: '邀请医生加入群聊' },
]

test.each(sessions)('$name', async ({ name, patient: account, userName, staff, way }) => {
  const patient = await phone(account)
  const [speaker, ...others] = await Promise.all(staff.map(phone))
  const all = [speaker, ...others, patient]
  // Here the shop's user writes to the doctor first, before he looks her up in his contacts; the
  // other cases begin without such a message.
  if (account === 'shop') await ask(patient, addLeaveMsg, { fromUserId: '3001', toUserId: '2001', doctorId: '2001', msgType: 'LEAVE_MSG_TYPE_TXT', msgJson: '您好' })
  await toTab(speaker, '通讯录')
  await seen(speaker).getByPlaceholder('搜索患者姓名或手机号').fill(userName)
  await seen(speaker).locator('.contact-row').first().click()
  await tap(speaker, '发起会话')
  // Only the assistant's cases have a way to choose: talking to the patient directly or inviting
  // the doctor as well.
  if (way) await speaker.getByText(way).click()
  await answer(speaker)
  await says(speaker, `${name}：您好`)
  await openFromTab(patient, `${name}：您好`)
  for (const page of others) await openChat(page, `${name}：您好`)
  await converse(name, ...all)

  await endSessions()
  await isOver(all)
  // Any of the staff begins it again, for all of them.
  await restart(others[0] ?? speaker)
  await converse(`${name}补充`, ...all)
})

// --- what never ends --------------------------------------------------------------------------------

test('医生群聊', async () => {
  const [doctor, assistant] = await Promise.all([phone('doctor'), phone('assistant')])
  await openChat(doctor, '李建国')
  await tap(doctor, '发起群聊')
  await seen(doctor).getByRole('checkbox', { name: /周敏/ }).click()
  // The number in the button counts the one colleague ticked above.
  await tap(doctor, '创建群聊（1）')
  await says(doctor, '请一起看看')
  await openChat(assistant, '请一起看看')
  await converse('医生群聊', assistant, doctor)
})

interface Board {
  name: string
  customer: Account
  userName: string
  owner: Account
  inbox: string
  /** Who has written first; otherwise the two know each other. */
  ownerId?: string
}
const boards: Board[] = [
  { name: '医生留言', customer: 'patient', userName: '王秀兰', owner: 'doctorWithoutSeal', inbox: '患者留言' },
  { name: '药事服务', customer: 'patient', userName: '王秀兰', owner: 'pharmacist', inbox: '药事服务' },
  // Without a pharmacist of his own he answers the one who has written.
  { name: '药事服务', customer: 'newcomer', userName: '李建国', owner: 'colleague', inbox: '药事服务', ownerId: '2102' },
]

// The user's name is part of the title because 药事服务 occurs twice in the table.
test.each(boards)('$name：$userName', async ({ name, customer: account, userName, owner: ownerAccount, inbox, ownerId }) => {
  const [customer, owner] = await Promise.all([phone(account), phone(ownerAccount)])
  // With `ownerId` set, the first message goes out under that id before the customer opens the
  // talk, and the customer must find it there later.
  if (ownerId) await ask(owner, addLeaveMsg, { fromUserId: ownerId, toUserId: '1002', doctorId: ownerId, msgType: 'LEAVE_MSG_TYPE_TXT', msgJson: '您的药到了' })
  await toTab(customer, '消息')
  await tap(customer, new RegExp(name))
  // Messages to doctors have one more page in between, where the doctor is picked; the pharmacy
  // service leads to its talk directly.
  if (name === '医生留言') {
    await arrivesAt(customer, '医生动态')
    await tap(customer, /林晓雯/)
  }
  if (ownerId) await hears(customer, '您的药到了')
  await says(customer, `${name}：您好`)
  await tap(owner, new RegExp(inbox))
  // Name and words must stand in the same entry, so a message from another customer can't be taken
  // for this one.
  await tap(owner, new RegExp(`${userName}.*${name}：您好`))
  await converse(name, owner, customer)
})

// The shop enters from its record of consultations and the doctor from the video consultation; the
// exchange proves that both have reached the same talk.
test('门店与医生', async () => {
  const [shop, doctor] = await Promise.all([phone('shop'), phone('secondDoctor')])
  await tap(shop, '问诊记录')
  await seen(shop).getByRole('article').filter({ hasText: '冯桂英' }).getByRole('button', { name: '咨询记录' }).first().click()
  await tap(doctor, /视频问诊/)
  await tap(doctor, '开始问诊')
  await tap(doctor, '沟通患者')
  await converse('门店与医生', doctor, shop)
  await doctor.goBack()
  await tap(doctor, '结束问诊')
  await answer(doctor, '结束问诊')
  // Once the doctor has ended the consultation, the shop's page must lose its input field without
  // a tap there.
  await expect.poll(() => field(shop).count()).toBe(0)
})
