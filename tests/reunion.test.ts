/*
 * Takes phones off the network, loses their answers or lets a doctor go off duty in the middle of
 * a remote consultation, and checks that shop, doctor and pharmacist come together again. The
 * three phones are opened once and shared, so the tests run in order on the state that the earlier
 * ones leave behind. A request made by the shop gives the id of a task, under which the doctor
 * begins, prescribes and the pharmacist decides.
 */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { applyInquiry, getCommunicationById, txAddDoctorPrescApp, type NewTask } from '@/features/counter/api'
import { beginInterrogationByTask } from '@/features/desk/api'
import { duties } from '@/store/diagnoseDoctor'
import { allowErrors, answer, arrivesAt, ask, openPage, outside, phoneOf, seen, seesOther, tap, useApp } from './app'
import { passPresc, prescribe } from './prescriptions'

// Whoever was cut off, asked somebody who has gone, or missed the news, finds the others again.

useApp()
// The phones are without a network now and then, and some of their answers get lost.
allowErrors(/net::ERR_(INTERNET_DISCONNECTED|FAILED)/)

let shop: Page
let doctor: Page
let pharmacist: Page

beforeAll(async () => {
  ;[shop, doctor, pharmacist] = await Promise.all((['shop', 'doctor', 'pharmacist'] as const).map(name => phoneOf(name)))
  // Doctor and pharmacist go on duty before the first request; the last test shows what a shop
  // meets when its doctor isn't.
  await ask(doctor, duties.doctor.goOn, { id: '2001', appId: 'APP' })
  await ask(pharmacist, duties.pharmacist.goOn, { id: '2101', appId: 'APP' })
  await openPage(doctor, 'pages/mvrxDoctor/main')
  // The waiting list is loaded and empty, so a row seen later comes from a request made here.
  await seen(doctor).getByText('暂无数据').waitFor()
})

const PATIENT = '张桂芳'
/** The shop asks the doctor for a patient, and waits. */
async function request() {
  // The id that comes back opens the waiting page below, and is what prescribe and passPresc take
  // as their task.
  const id = await ask(shop, txAddDoctorPrescApp, {
    clearFlag: '1',
    doctorId: '2001',
    shopId: 's1',
    patientId: 'cp1',
    patientName: PATIENT,
    patientPhone: '13800000031',
    patientSaid: '头晕',
    diagnosisName: '高血压',
    wantDrugList: [{ drugId: 'g01', drugNum: 1 }],
  } as NewTask)
  await openPage(shop, `pages/remotePresc/txVideo/doctor?taskId=${id}`)
  await seen(shop).getByText('正在等待医生接诊').waitFor()
  return id
}

const call = (page: Page) => page.getByRole('region', { name: /^视频/ })

/** Something happens while the phone has no network, and the first answers after that get lost. */
async function miss(page: Page, { address }: { address: string }, happens: () => Promise<unknown>) {
  // The order matters. The event takes place while this phone can't hear of it, so happens has to
  // act through another one. The two failures are set up before the network returns; times: 2 lets
  // the third request through, so only a page that goes on asking gets the news.
  await page.context().setOffline(true)
  await happens()
  await page.route(`**${address}`, route => route.abort(), { times: 2 })
  await page.context().setOffline(false)
}

test('news that was missed is asked for until somebody answers', async () => {
  // The doctor's list loses two answers as well, and the request has to turn up in it all the
  // same.
  await doctor.route(`**${duties.doctor.queryWaiting.address}`, route => route.abort(), { times: 2 })
  const id = await request()
  await seen(doctor).getByRole('article').filter({ hasText: PATIENT }).waitFor()

  await miss(shop, getCommunicationById, () => ask(doctor, beginInterrogationByTask, { id }))
  await call(shop).waitFor()

  await prescribe(doctor, id)
  // The shop has to have reached this stage before it is cut off, so that the pharmacist's
  // decision is the one piece of news it misses.
  await shop.getByText('药师正在审核处方').waitFor()
  await miss(shop, getCommunicationById, () => passPresc(pharmacist, id))
  await seen(shop).getByText('处方审核通过').waitFor()
  // count() doesn't wait, so it comes after the result is in view: by then the video has to be
  // gone.
  expect(await call(shop).count()).toBe(0)
})

test('a shop that was cut off from its call rings for the doctor, who had given it up', async () => {
  await request()
  const row = seen(doctor).getByRole('article').filter({ hasText: PATIENT })
  await row.getByRole('button').click()
  // Both have to be in the call before the shop is cut off, or there would be nothing to come back
  // to.
  await Promise.all([shop, doctor].map(seesOther))
  await shop.context().setOffline(true)
  // The doctor learns only after a while that the shop has fallen silent, so this wait may take up
  // to a minute.
  await doctor.getByText('用户离开房间').waitFor({ timeout: 60_000 })
  await shop.context().setOffline(false)
  await row.getByText('门店已回到视频，正在等待您').waitFor()
  await row.getByRole('button', { name: '继续问诊' }).click()
  await Promise.all([shop, doctor].map(seesOther))
  // The event goes straight to the button, without the checks that click() makes first, such as
  // whether something covers it.
  await seen(doctor).getByRole('button', { name: '结束问诊' }).dispatchEvent('click')

  // The question goes with its page.
  const question = doctor.getByRole('alertdialog', { name: '确认结束问诊吗' })
  await question.waitFor()
  // Withdrawing the request also clears the list for the next test, where a second row for the
  // same patient would make the locator ambiguous.
  await shop.getByRole('button', { name: '挂断' }).last().click()
  await answer(shop, '取消问诊')
  await seen(doctor).getByText('待问诊').waitFor()
  await question.waitFor({ state: 'detached' })
})

test('a shop that reads about another patient while it waits is called into its video, and hears there of what is written', async () => {
  const inquiry = { patientId: 'cp2', patientName: '周德全', patientSaid: '口渴', diagnosisName: '2型糖尿病', wantDrugList: [{ drugId: 'g01', drugNum: 1 }], shopId: 's1' }
  // This written question is a task of its own beside the video request, and for another patient,
  // so the names in the messages tell the two apart.
  const { mvrxCommunicationId: written } = (await ask(shop, applyInquiry, inquiry as unknown as NewTask))!
  await openPage(shop, `pages/remotePresc/divuduChat/index?id=${written}`)
  await seen(shop).getByText('正在等待医生接诊').waitFor()
  await shop.goBack()
  await request()
  await outside('合作医院接诊')
  await answer(shop, '查看')
  await seen(shop).getByRole('article').filter({ hasText: '周德全' }).getByRole('button', { name: '咨询记录' }).click()
  await arrivesAt(shop, '图文问诊')
  await seen(shop).getByText(/^您好/).waitFor()
  // What is written there is news again for whoever reads another page above it.
  await openPage(shop, 'pages/remotePresc/presc/thirdPresc')
  await arrivesAt(shop, '三方处方记录')
  await outside('合作医院回复')
  await shop.getByText('周德全的医生发来新消息').waitFor()
  await answer(shop, '知道了')
  await shop.goBack()
  await arrivesAt(shop, '图文问诊')

  await seen(doctor).getByRole('article').filter({ hasText: PATIENT }).getByRole('button').click()
  await shop.getByText(`医生已接诊${PATIENT}，正在等待您`).waitFor()
  // 稍后 leaves the shop where it is reading, and one step back then brings it into the call.
  await answer(shop, '稍后')
  await shop.goBack()
  await Promise.all([shop, doctor].map(seesOther))
  // What it has read there before doesn't keep the next line from it, and nothing opens unseen below the video.
  await outside('合作医院回复')
  const news = shop.getByRole('alertdialog').filter({ hasText: '周德全的医生发来新消息' })
  await news.waitFor()
  // The buttons are compared as a whole: during the video the message may only be confirmed, and
  // offers no way to another page.
  expect(await news.getByRole('button').allInnerTexts()).toEqual(['确定'])
  await answer(shop)
  await shop.getByRole('button', { name: '挂断' }).last().click()
  await answer(shop, '取消问诊')
  await seen(doctor).getByText('待问诊').waitFor()
})

test('a shop whose doctor has gone asks another with the same forms', async () => {
  const second = await phoneOf('secondDoctor')
  // He comes while the shop reads about him.
  await openPage(shop, 'pages/remotePresc/doctorDetail?shopId=s1&doctorId=2005')
  await seen(shop).getByText('离线').waitFor()
  await ask(second, duties.doctor.goOn, { id: '2005', appId: 'APP' })
  await seen(shop).getByText('免费视频问诊').waitFor()
  await openPage(shop, 'pages/remotePresc/doctor')
  await seen(shop).getByText('在线视频问诊').click()
  await tap(shop, '问医生：陈志远')
  await seen(shop).getByText('周德全').click()
  await shop.getByRole('button', { name: '确认', exact: true }).click()
  await tap(shop, '药品清单')
  await shop.getByPlaceholder('请输入药品名称').fill('二甲双胍')
  await tap(shop, '搜索')
  await tap(shop, '选择二甲双胍片')
  await tap(shop, '完成')
  await tap(shop, '下一步')
  // Kept for later: after the doctor has gone, the same field has to hold what is typed here.
  const said = seen(shop).getByPlaceholder(/简要描述病情/)
  await said.fill('复诊')
  await tap(shop, '2型糖尿病')
  await tap(shop, '下一步')
  await seen(shop).getByText('正在等待医生接诊').waitFor()

  // The doctor goes off duty while the shop is already waiting, so the waiting page itself has to
  // notice it.
  await ask(doctor, duties.doctor.goOff, { id: '2001' })
  await shop.getByText('医生离线,请重新发起').waitFor()
  await answer(shop)
  const other = shop.getByRole('button', { name: '问医生：马建平' })
  await other.waitFor()
  // Going back before another doctor is chosen shows that the forms are still filled in.
  await shop.goBack()
  expect(await said.inputValue()).toBe('复诊')
  await tap(shop, '下一步')
  // The forms still belong to the doctor who has gone, so handing them in again leads back to the
  // choice of another.
  await shop.getByText('医生已离线，请选择其他医生').waitFor()
  // Nothing is filled in after this click: the second doctor is asked with what was written for
  // the first.
  await other.click()
  await seen(shop).getByText('正在等待医生接诊').waitFor()
  await openPage(second, 'pages/mvrxDoctor/main')
  await seen(second).getByRole('article').filter({ hasText: '周德全' }).waitFor()
})
