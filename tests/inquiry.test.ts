/*
 * Plays consultations between a shop and a doctor whose pages beforeAll opens once for the whole
 * file. The tests build on each other and must run in order: inquireAgain relies on what inquire
 * entered earlier, and a test may begin with a message that the one before it caused. The shop
 * works through the screen, while the doctor's side is mostly played by ask, which names the API
 * call directly. Lost or late answers are staged by catching requests at the address that the API
 * function carries.
 */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { applyInquiry, baseQueryDivuduDiagnoseList, shopCancelInterrogation, txAddDoctorPrescApp } from '@/features/counter/api'
import { beginInterrogationByTask, doctorCancelInterrogation } from '@/features/desk/api'
import { duties } from '@/store/diagnoseDoctor'
import { answer, arrivesAt, ask, expectErrors, fetchHere, loseAnswer, openPage, outside, phoneOf, seen, tap, useApp } from './app'

// Written consultations, which the partner hospital answers, and those that turn into a video call.

useApp()

let shop: Page
let doctor: Page

beforeAll(async () => {
  shop = await phoneOf('shop')
  // Puts the page's timers under the test's control, so that inquire can skip a waiting time
  // instead of sitting it out.
  await shop.clock.install()
  doctor = await phoneOf('doctor')
  await ask(doctor, duties.doctor.goOn, { id: '2001', appId: 'APP' })
})

async function choosePatient() {
  // Some tests end on this page already, and opening it again would put a second one on top.
  if ((await seen(shop).getAttribute('aria-label')) !== '远程问诊中心') await openPage(shop, 'pages/remotePresc/doctor')
  await seen(shop).getByText('在线图文问诊').click()
  await seen(shop).getByText('张桂芳').click()
}

/** Asks in writing for a patient who wants this drug. */
async function inquire(drug: string) {
  await choosePatient()
  // The button carries a bracket after its word while it counts down. Seeing it first makes sure
  // that the countdown runs before the clock jumps ahead by five seconds.
  await shop.getByRole('button', { name: /^确认\(/ }).waitFor()
  await shop.clock.fastForward(5000)
  await tap(shop, '确认')
  await tap(shop, '药品清单')
  await shop.getByPlaceholder('请输入药品名称').fill(drug)
  await tap(shop, '搜索')
  await tap(shop, `选择${drug}`)
  await tap(shop, '完成')
  await tap(shop, '下一步')
  await seen(shop)
    .getByPlaceholder(/简要描述病情/)
    .fill('口渴')
  await seen(shop).getByRole('radiogroup', { name: '肝功能' }).getByText('异常').click()
  // What is known needs no second answer.
  await seen(shop).getByRole('region', { name: '已知健康信息' }).getByText('磺胺类药物过敏').waitFor()
  await seen(shop).getByRole('radiogroup', { name: '过敏史' }).getByText('有').click()
  await seen(shop).getByPlaceholder('请填写过敏的药物、食物等').fill('花粉过敏')
  await tap(shop, '糖尿病')
  await tap(shop, '下一步')
}

/** Consent, drugs and description are still there from last time. */
async function inquireAgain() {
  await choosePatient()
  await tap(shop, '下一步')
  await expect
    .poll(() =>
      seen(shop)
        .getByPlaceholder(/简要描述病情/)
        .inputValue(),
    )
    .toBe('口渴')
  const allergy = seen(shop).getByPlaceholder('请填写过敏的药物、食物等')
  expect(await allergy.inputValue()).toBe('花粉过敏')
  await seen(shop).getByRole('button', { name: '糖尿病', exact: true }).waitFor()

  // The keyboard leaves half of the screen, and the field in it.
  await allergy.focus()
  await shop.setViewportSize({ width: 375, height: 340 })
  const isInSight = () =>
    allergy.evaluate(field => {
      // elementFromPoint returns what lies on top at that point, or null outside the window. In a
      // window 340 high, a field at y = 350 with height 20 is probed at 360 and gives null; one
      // under a fixed bar gives the bar.
      const { x, y, height } = field.getBoundingClientRect()
      return document.elementFromPoint(x + 1, y + height / 2) === field
    })
  await expect.poll(isInSight).toBe(true)
  // The page is shared, so the full height has to come back for the steps and tests that follow.
  await shop.setViewportSize({ width: 375, height: 667 })
  await tap(shop, '下一步')
}

test('the partner hospital takes an inquiry or refuses it, also while the phone is without a connection', async () => {
  // Waiting starts before the inquiry is made and is awaited after it; started later, it could
  // miss the request.
  const inquiry = shop.waitForRequest(`**${applyInquiry.address}`)
  await inquire('二甲双胍片')
  // Nobody has said what is wrong with the liver; that something is must not get lost.
  expect((await inquiry).postDataJSON().param).toMatchObject({ liverStatus: '异常', formerHealth: { liver: { has: '' } } })
  await shop.getByText('请等待接诊').waitFor()
  await shop.reload()
  await shop.getByText('请等待接诊').waitFor()
  await outside('合作医院拒绝')
  await shop.getByText('问诊请求审核不通过').waitFor()
  await answer(shop)
  await arrivesAt(shop, '远程问诊中心')

  await inquireAgain()
  await shop.getByText('请等待接诊').waitFor()
  await shop.goBack()
  // Taken back is taken back, whether or not its answer arrives.
  await loseAnswer(shop, new RegExp(shopCancelInterrogation.address))
  await shop.getByRole('button', { name: '取消问诊' }).click()
  await arrivesAt(shop, '图文问诊-选择就诊人')
  await expectErrors(/ERR_FAILED/)
  await inquireAgain()
  await shop.getByText('请等待接诊').waitFor()
  await shop.goBack()
  await shop.getByRole('button', { name: '继续等待' }).click()
  await shop.getByText('请等待接诊').waitFor()
  // Only the event is sent, the network itself stays up. The hospital accepts between the two
  // events, so the page has to find that out once it is told that it is online again.
  await shop.evaluate(() => dispatchEvent(new Event('offline')))
  await outside('合作医院接诊')
  await shop.evaluate(() => dispatchEvent(new Event('online')))
  await arrivesAt(shop, '图文问诊')
})

test('drugs that the partner hospital can’t prescribe lead to a doctor, whose call takes the place of an older one', async () => {
  // The first round leaves a call in the queue, and the second runs into it and replaces it. The
  // drug entered in the first round is still there in the second.
  for (const older of [false, true]) {
    await (older ? inquireAgain() : inquire('格列美脲片'))
    await shop.getByText('药品列表中有禁开药品，是否确认使用视频问诊开方？').waitFor()
    await answer(shop, '使用视频问诊')
    await tap(shop, '问医生：陈志远')
    if (older) {
      await shop.getByText('其它终端已经在问诊排队中, 是否继续?').waitFor()
      await answer(shop, '改用本次问诊')
    }
    await seen(shop).getByText('正在等待医生接诊，当前排队人数 0 人……').waitFor()
  }
})

test('a doctor is offered nobody whose page was left before the request arrived', async () => {
  await shop.getByText('您已发起新的请求，该问诊已取消').waitFor()
  await answer(shop)
  await tap(shop, '挂断')
  await answer(shop, '取消问诊')
  await inquireAgain()
  await answer(shop, '使用视频问诊')
  // The promise runs its function at once, so arrive is the real resolver before anything calls
  // it. The server has already replied by then; just the delivery to the shop is held back.
  let arrive = () => {}
  const left = new Promise<void>(resolve => (arrive = resolve))
  await shop.route(
    `**${txAddDoctorPrescApp.address}`,
    async route => {
      const reply = await fetchHere(route)
      await left
      await route.fulfill({ response: reply })
    },
    { times: 1 },
  )
  // Set up before leaving, because the cancellation may go out as soon as the held answer arrives.
  const takenBack = shop.waitForResponse(`**${shopCancelInterrogation.address}`)
  await Promise.all([shop.waitForRequest(`**${txAddDoctorPrescApp.address}`), tap(shop, '问医生：陈志远')])
  await shop.goBack()
  await arrivesAt(shop, '图文问诊-选择就诊人')
  arrive()
  expect(await (await takenBack).json()).toMatchObject({ resultCode: 0 })
  // Checked a second time, as the late answer must not pull the user off this page.
  await arrivesAt(shop, '图文问诊-选择就诊人')
})

test('a shop that gave up a request without an answer hears of the doctor who takes it', async () => {
  await inquireAgain()
  await answer(shop, '使用视频问诊')
  await loseAnswer(shop, new RegExp(txAddDoctorPrescApp.address))
  await tap(shop, '问医生：陈志远')
  await expectErrors(/ERR_FAILED/)
  await shop.goBack()
  await arrivesAt(shop, '图文问诊-选择就诊人')
  // The shop never received the id of its request, so it is taken from the doctor's waiting list.
  const [{ id }] = await ask(doctor, duties.doctor.queryWaiting, { id: '2001' })
  await ask(doctor, beginInterrogationByTask, { id })
  await shop.getByText('医生已接诊张桂芳，请在问诊记录中继续').waitFor()
  await answer(shop, '知道了')
  await ask(doctor, doctorCancelInterrogation, { id })
  await shop.getByText('张桂芳的问诊已被取消').waitFor()
  await answer(shop, '知道了')
})

test('a list of diagnoses that got lost sends nobody to a doctor in place of the partner hospital', async () => {
  await choosePatient()
  // The first answer lets the user go on.
  let asked = 0
  // The counter lets the first request through, aborts the second and lets the third pass, which
  // is the one that the retry button sends.
  await shop.route(`**${baseQueryDivuduDiagnoseList.address}`, route => (++asked === 2 ? route.abort() : route.continue()))
  await tap(shop, '下一步')
  const retry = seen(shop).getByRole('button', { name: '未能读取诊断，点此重试' })
  await retry.waitFor()
  await tap(shop, '下一步')
  await shop.getByText('未能读取诊断，请重试').waitFor()
  await retry.click()
  await seen(shop).getByRole('button', { name: '糖尿病', exact: true }).waitFor()
  await expectErrors(/ERR_FAILED/)
})
