/*
 * Runs several phones side by side through consultations by video and in writing, between shops,
 * doctors and pharmacists. A shop's request returns an id, and that id ties together the video
 * page, the prescription and the verdict on it. Many steps are direct calls, so that one screen
 * can be watched while the other side acts and nobody touches it. Staff go on duty before requests
 * are made to them, and desks are read by the patient's name through row and does.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { sendDoctorMsg } from '@/features/chat/api'
import { addDoctorMeetingPrescApp, getCommunicationById, getDoctorInfo, shopCancelInterrogationConnected, txAddDoctorPrescApp, type NewTask } from '@/features/counter/api'
import { submitPrescPharmacistAuthApp } from '@/features/prescRecords/api'
import { duties } from '@/store/diagnoseDoctor'
import { accounts, answer, arrivesAt, ask, backAt, goOnDuty, openPage, phoneOf, seen, tap, useApp } from './app'
import { passPresc, prescribe } from './prescriptions'

// Whoever sits at a desk finds there what waits for them, whichever way they or the others went.

useApp()

/**
 * Builds a new request in which just the patient's name varies; phone and user id stay the same,
 * so the name is what tells two rows apart. A caller names another doctor by spreading the result
 * and putting doctorId after it, since the later key wins.
 */
const request = (patientName: string): NewTask => ({
  clearFlag: '1',
  doctorId: '2001',
  patientId: 'x',
  patientName,
  patientPhone: accounts.patient,
  patientUserId: '3001',
  patientSaid: '口渴',
  diagnosisName: '糖尿病',
  shopId: 's1',
  shopUserId: '3001',
  terminalType: 'APP',
  version: '6.012',
  patientCertificateType: '100001',
  wantDrugList: [],
})

const row = (page: Page, patient: string) => seen(page).getByRole('article').filter({ hasText: patient })
/**
 * The text of a row's button tells how the task stands for whoever looks at the desk. This waits
 * for that text and fails if it doesn't come in time.
 */
const does = (page: Page, patient: string, text: string) => row(page, patient).getByRole('button', { name: text, exact: true }).waitFor()
/**
 * Reads the figures in the order of the page, at once and without waiting, so callers poll it.
 */
const figures = (page: Page) => seen(page).locator('dd').allTextContents()

test('a doctor has time for the next patient while a prescription is reviewed, and mends it before the next but one', async () => {
  const [shop, otherShop, doctor, pharmacist, colleague] = [
    await phoneOf('shop'),
    await phoneOf('manager'),
    await phoneOf('doctor'),
    await phoneOf('pharmacist'),
    await phoneOf('colleague'),
  ]
  await ask(doctor, duties.doctor.goOn, { id: '2001', appId: 'APP' })
  // The tuples keep page and id as separate types; without as const each element could be either.
  for (const [page, id] of [
    [pharmacist, '2101'],
    [colleague, '2102'],
  ] as const)
    await ask(page, duties.pharmacist.goOn, { id, appId: 'APP' })
  const first = await ask(shop, txAddDoctorPrescApp, request('王秀兰'))
  await openPage(shop, `pages/remotePresc/txVideo/doctor?taskId=${first}`)
  await openPage(doctor, 'pages/mvrxDoctor/main')
  await tap(doctor, '开始问诊')
  // The shop has to be in the call before the doctor prescribes, since it later hangs up while the
  // review is still going on.
  await shop.getByRole('region', { name: '视频问诊' }).waitFor()
  await doctor.getByRole('button', { name: '开方' }).click()
  await seen(doctor).getByText('添加药品').click()
  await arrivesAt(doctor, '选择药品')
  // This hands the prescription in by a call while the doctor's page still stands at the choice of
  // drugs.
  await prescribe(doctor, first)
  // To the page it is one that her other phone has handed in. What was looked for meanwhile comes too late.
  await doctor.getByText('处方已在您的其他设备上提交').waitFor()
  await backAt(doctor, 3)
  await doctor.goBack()
  await arrivesAt(doctor, '视频接诊')
  // No dose was entered on this phone, so the card can only show what came back from the server.
  await seen(doctor).locator('.drug-card').getByText('一次1片').waitFor()
  await ask(otherShop, txAddDoctorPrescApp, request('钱福生'))
  await shop.getByText('药师正在审核处方').waitFor()
  await shop.getByRole('button', { name: '挂断' }).last().click()
  // Hanging up early frees the doctor: the first patient stays on the desk as under review, and
  // the next can already be started.
  await shop.getByRole('button', { name: '先挂断，稍后查看结果' }).click()
  await arrivesAt(doctor, '视频接诊')
  await does(doctor, '王秀兰', '审核中')
  await does(doctor, '钱福生', '开始问诊')

  // Refused, it comes first, and both its doctor and its pharmacist find it again from their homes.
  await openPage(pharmacist, 'pages/mvrxPh/main')
  await openPage(colleague, 'pages/mvrxPh/main')
  await tap(pharmacist, '开始审方')
  await tap(pharmacist, '审核不通过')
  await pharmacist.getByPlaceholder('请输入审核理由').fill('剂量过大')
  await pharmacist.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await tap(pharmacist, '返回工作台')
  await does(doctor, '王秀兰', '修改处方')
  // A refusal goes before new work. The second patient, who could be started a moment ago, has to
  // wait until the first prescription is mended.
  await does(doctor, '钱福生', '排队中')
  await prescribe(doctor, first)
  await does(pharmacist, '王秀兰', '开始审方')
  await does(doctor, '钱福生', '开始问诊')
  // The count is taken after the task has shown on the first pharmacist's desk, so it is already
  // out for review. It goes back to whoever refused it and is not offered to the colleague.
  expect(await row(colleague, '王秀兰').count()).toBe(0)

  // Off duty she leaves it to her colleague; her own verdict stays hers.
  await tap(pharmacist, '点击离线休息')
  await answer(pharmacist, '离线休息')
  await does(colleague, '王秀兰', '开始审方')
  await passPresc(colleague, first)
  await expect.poll(() => row(doctor, '王秀兰').count()).toBe(0)
  // The colleague gave one verdict, a pass, which reads 1 and 1. The pharmacist gave one, a
  // refusal, which reads 1 and 0, and the later pass must not change hers.
  await expect.poll(() => figures(colleague)).toEqual(['1', '1'])
  await expect.poll(() => figures(pharmacist)).toEqual(['1', '0'])
  await tap(pharmacist, '处方记录')
  await seen(pharmacist)
    .getByRole('button', { name: /王秀兰.*审核通过/ })
    .first()
    .waitFor()
})

test('whoever signs in anew and out again is off duty at once, also where the first phone is gone', async () => {
  const [shop, doctor] = [await phoneOf('shop'), await phoneOf('secondDoctor')]
  // Asks the server from the shop's phone, so the answer doesn't depend on what either of the
  // doctor's phones shows. The state is text, '1' or '0'.
  const isOnline = async () => (await ask(shop, getDoctorInfo, { id: '2005', userId: '' })).isOnline
  await goOnDuty(doctor, 'doctor')
  await seen(doctor).getByText('在线', { exact: true }).waitFor()
  // Closing the whole context ends the first phone without signing out, so nothing on it can take
  // the doctor off duty any more.
  await doctor.context().close()
  const other = await phoneOf('secondDoctor')
  // Signing in on a second phone leaves the duty as it was; it is signing out there that ends it.
  expect(await isOnline()).toBe('1')
  await openPage(other, 'pages/me/set')
  await tap(other, '退出登录')
  await answer(other, '退出登录')
  await expect.poll(isOnline).toBe('0')
})

test('a partner’s prescription is as it was when its review ends in vain', async () => {
  const [shop, pharmacist] = [await phoneOf('shop'), await phoneOf('pharmacist')]
  await ask(pharmacist, duties.pharmacist.goOn, { id: '2101', appId: 'APP' })
  const id = await ask(shop, submitPrescPharmacistAuthApp, { prescId: 'tp1', terminalId: '', version: '' })
  await openPage(shop, `pages/remotePresc/txVideo/third?taskId=${id}`)
  await openPage(pharmacist, 'pages/mvrxPh/main')
  await tap(pharmacist, '开始审方')
  await seen(shop).getByText('药师正在审方').waitFor()
  await tap(shop, '挂断')
  await answer(shop, '取消审方')
  await answer(pharmacist)
  // The review itself ends as CONNECTED_OFF, while the prescription it was for must be open to a
  // new one.
  expect((await ask(shop, getCommunicationById, { id })).connectState).toBe('CONNECTED_OFF')
  await openPage(shop, 'pages/remotePresc/presc/thirdPresc')
  await row(shop, '韩美玲').getByRole('button', { name: '发起审方' }).waitFor()
  await row(shop, '韩美玲').getByRole('button').first().click()
  await arrivesAt(shop, '问诊详情')
  // The button shows that the details have loaded. Only then does the count of zero mean that no
  // trace of the ended review is left.
  await seen(shop).getByRole('button', { name: '发起审方' }).waitFor()
  expect(
    await seen(shop)
      .getByText(/已作废|已关闭|请勿使用|审方药师/)
      .count(),
  ).toBe(0)
})

/** Whether the reminder is heard on a phone; call it before it first may be. */
async function listenTo(page: Page) {
  await page.evaluate(() => {
    const { play } = HTMLAudioElement.prototype
    HTMLAudioElement.prototype.play = function () {
      Object.assign(window, { speaker: this })
      return play.call(this)
    }
  })
  // Gives an empty string when nothing has played or when the source was taken off the element. An
  // element that is merely paused keeps its source and still counts as ringing.
  const sound = () => page.evaluate(() => (window as { speaker?: HTMLAudioElement }).speaker?.getAttribute('src') ?? '')
  return { rings: () => expect.poll(sound).toContain('reminder'), isSilent: () => expect.poll(sound).toBe('') }
}

test('the reminder rings for whoever calls until the phone is touched, whatever shows there by itself', async () => {
  const [shop, otherShop, doctor, pharmacist] = [await phoneOf('shop'), await phoneOf('manager'), await phoneOf('secondDoctor'), await phoneOf('pharmacist')]
  await ask(doctor, duties.doctor.goOn, { id: '2005', appId: 'APP' })
  await ask(pharmacist, duties.pharmacist.goOn, { id: '2101', appId: 'APP' })
  // Both phones are prepared before their desks are opened, since a desk may ring as soon as a
  // task comes in.
  const [doctorsBell, pharmacistsBell] = [await listenTo(doctor), await listenTo(pharmacist)]
  await openPage(doctor, 'pages/mvrxDoctor/main')
  // Who is there when a desk opens has been seen.
  await arrivesAt(doctor, '视频接诊')
  await openPage(pharmacist, 'pages/mvrxPh/main')
  const asks = (page: Page, patient: string) => ask(page, txAddDoctorPrescApp, { ...request(patient), doctorId: '2005' })
  // Starts the consultation with a real click, waits until the server counts it as connected, and
  // then expects silence, because the click is the touch that stops the reminder.
  const begin = async (patient: string, id: string) => {
    await row(doctor, patient).getByRole('button').click()
    await expect.poll(async () => (await ask(doctor, getCommunicationById, { id })).connectState).toBe('SUCCESS')
    await doctorsBell.isSilent()
  }

  // The verdict on the first prescription brings back the desk, and nobody is there to see who waits.
  const first = await asks(shop, '王秀兰')
  await doctorsBell.rings()
  await begin('王秀兰', first)
  await prescribe(doctor, first)
  await pharmacistsBell.rings()
  const second = await asks(otherShop, '钱福生')
  await doctorsBell.rings()
  // Nobody touches the phone any more.
  await doctor.waitForTimeout(3000)
  await passPresc(pharmacist, first)
  await arrivesAt(doctor, '视频接诊')
  await does(doctor, '钱福生', '开始问诊')
  // The desk has come back by itself and the waiting patient is on it, but the reminder must go on
  // until somebody touches the phone.
  await doctorsBell.rings()

  // So it is with a refusal, and with the prescription that is mended.
  await begin('钱福生', second)
  await prescribe(doctor, second)
  await row(pharmacist, '钱福生').getByRole('button').click()
  await tap(pharmacist, '审核不通过')
  await pharmacist.getByPlaceholder('请输入审核理由').fill('剂量过大')
  await pharmacist.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  // The pharmacist's own taps silence that phone, while the doctor's starts to ring because of the
  // refusal.
  await pharmacistsBell.isSilent()
  await doctorsBell.rings()
  await doctor.getByRole('button', { name: '开方' }).click()
  await seen(doctor).getByText('药师审核未通过：剂量过大').waitFor()
  await doctorsBell.isSilent()
  // The doctor's phone is silent after the taps above; handing in the mended prescription moves
  // the ringing to the pharmacist.
  await prescribe(doctor, second)
  await pharmacistsBell.rings()
  // The click lands on plain text, so any touch will do and no task has to be opened.
  await seen(pharmacist).getByText('诊断信息').click()
  await pharmacistsBell.isSilent()
  await tap(pharmacist, '审核通过并签名')
  await arrivesAt(doctor, '视频接诊')
})

test('a consultation can be held on the older pages, too', async () => {
  const [shop, doctor] = [await phoneOf('shop'), await phoneOf('secondDoctor')]
  await ask(doctor, duties.doctor.goOn, { id: '2005', appId: 'APP' })
  await openPage(doctor, 'pages/video-diagnose/doctor/index')
  const id = await ask(shop, addDoctorMeetingPrescApp, { ...request('王秀兰'), doctorId: '2005' })
  await openPage(shop, `pages/remotePresc/video/doctor?taskId=${id}`)
  await row(doctor, '王秀兰').getByRole('button').click()
  await shop.getByRole('region', { name: '视频问诊' }).waitFor()
  // Whoever looks for drugs when it ends reads so, and once more on the way back, which leads to the desk.
  await doctor.getByRole('button', { name: '开方' }).click()
  await seen(doctor).getByText('添加药品').click()
  await arrivesAt(doctor, '选择药品')
  // The shop ends the consultation by a call while the doctor is still choosing drugs, so the news
  // has to reach a page other than the consultation itself.
  await ask(shop, shopCancelInterrogationConnected, { id, userId: id })
  await doctor.getByText('门店取消了问诊').waitFor()
  await backAt(doctor, 2)
  await doctor.goBack()
  await doctor.getByText('该问诊已结束').waitFor()
  await arrivesAt(doctor, '医生接诊')
})

/**
 * Serves shop and doctor alike; the page must already show the conversation. The exact name keeps
 * out other fields whose name merely contains 消息.
 */
async function says(page: Page, text: string) {
  await seen(page).getByRole('textbox', { name: '消息', exact: true }).fill(text)
  await tap(page, '发送')
}

test('what one side of a written consultation says reaches the other wherever it is, and nobody prescribes before reading it', async () => {
  const [shop, doctor] = [await phoneOf('shop'), await phoneOf('secondDoctor')]
  // Her phone has never had this one open.
  const line = { content: { msgType: 'txt', msgContent: '血压多少？' } }
  // The content is sent as a JSON string inside the request. The cast lets the call go out with
  // just these two fields.
  await ask(doctor, sendDoctorMsg, { requestId: 'written1', body: JSON.stringify(line) } as Parameters<typeof sendDoctorMsg>[0])
  await shop.getByText('冯桂英的医生发来新消息').waitFor()
  // The notice is closed here and answered with 查看 further down, so both ways out of it are taken.
  await answer(shop, '知道了')

  await openPage(shop, 'pages/remotePresc/presc/recordPresc')
  const record = (page: Page) => row(page, '沈玉梅')
  await record(shop).getByRole('button', { name: '咨询记录' }).click()
  await arrivesAt(shop, '马建平--医生')
  // The shop can open the conversation before a doctor has taken it on, and is told that it is
  // still waiting.
  await seen(shop).getByText('正在等待医生接诊').waitFor()
  await shop.goBack()
  await shop.goBack()
  await backAt(shop, 0)

  await openPage(doctor, 'pages/mvrxDoctor/main')
  await record(doctor).getByText('门店发来1条新消息').waitFor()
  await record(doctor).getByRole('button').click()
  await shop.getByText('医生已接诊沈玉梅').waitFor()
  await answer(shop, '知道了')
  await tap(doctor, '沟通患者')
  await says(doctor, '对阿司匹林过敏吗？')
  await shop.getByText('沈玉梅的医生发来新消息').waitFor()
  await answer(shop, '查看')
  await record(shop).getByText('医生发来1条新消息').waitFor()
  // The shop stays in the conversation from here on, so its later messages need no way back to it.
  await record(shop).getByRole('button').first().click()
  await doctor.goBack()
  await arrivesAt(doctor, '图文接诊')
  const count = seen(doctor).locator('.talk .count-badge')
  // The doctor has written but received nothing since leaving the conversation, so there must be
  // no badge until the shop replies.
  expect(await count.count()).toBe(0)
  await says(shop, '对')
  await count.waitFor()
  // Handing in is held back while a reply is unread, and the prompt leads to the conversation
  // instead.
  await tap(doctor, '提交处方')
  await answer(doctor, '查看消息')
  // The match is exact because the doctor's own question, 对阿司匹林过敏吗？, contains the same character.
  await seen(doctor).getByRole('log').getByText('对', { exact: true }).waitFor()
  await doctor.goBack()
  await expect.poll(() => count.count()).toBe(0)
  // Left at the desk: heard there.
  await doctor.goBack()
  await arrivesAt(doctor, '视频接诊')
  // The doctor leaves the desk as well, so the next message has to come as a notice naming the
  // patient.
  await doctor.goBack()
  await says(shop, '还有青霉素')
  await doctor.getByText('沈玉梅的问诊有新消息').waitFor()

  // What nobody has read doesn't end with the consultation.
  await tap(doctor, /视频问诊/)
  await row(doctor, '沈玉梅').getByRole('button').click()
  await tap(doctor, '结束问诊')
  await answer(doctor, '结束问诊')
  // The row outlives the consultation while a message is unread and offers to show it. Once that
  // has been read, the row goes.
  await row(doctor, '沈玉梅').getByRole('button', { name: '查看消息' }).click()
  await seen(doctor).getByRole('log').getByText('还有青霉素').waitFor()
  await doctor.goBack()
  await expect.poll(() => row(doctor, '沈玉梅').count()).toBe(0)
})
