/*
 * Drives consultation orders from request to payment, acceptance, refusal, cancellation and
 * completion, on the phones of patient, doctor and assistant at once. Orders are mostly created
 * with a direct `ask`, and the steps under test are then tapped on the pages. A change made on one
 * phone is awaited on another that isn't reloaded, so a page has to be open and settled before the
 * other side acts. The later tests drop a server answer on purpose and then compare lists, to show
 * that a repeated attempt leaves one order and not two.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addIhospSvcOrder, cancelOrder, finishOrder, queryPatientIhospOrderList, type ServiceOrder } from '@/features/consultations/api'
import { answer, arrivesAt, ask, expectErrors, fetchHere, loseAnswer, openPage, outside, phoneOf, seen, tap, useApp } from './app'

useApp()

/**
 * Holds just the fields a new order needs, hence the cast. Tests that want another service spread
 * it and override `doctorSrvId`, so the shared object stays unchanged.
 */
const application = { doctorSrvId: 'svc-2001-2', doctorUserId: '2001', userPatientId: 'up1', patientSaid: '近一周头晕' } as ServiceOrder

/** The orders of the tab that is shown, by the name of their patient or service. */
const row = (page: Page, name: string) => seen(page).locator('[role=tabpanel]:not([inert]) article', { hasText: name })
/**
 * A string name matches any part of the tab's label, so '待付款' still finds the tab if a count
 * follows it.
 */
const openTab = (page: Page, name: string | RegExp) => seen(page).getByRole('tab', { name }).click()
const stateOf = (page: Page) => seen(page).getByRole('region', { name: '订单状态' })

test('patient, doctor and assistant see each step of a consultation at once', async () => {
  const [patient, doctor, assistant] = [await phoneOf('patient'), await phoneOf('doctor'), await phoneOf('assistant')]
  // The match is exact so that a badge of 11 or 12 can't pass for 1. The badge goes 1, 2, 1 in
  // this test: one order waits at the start, the paid one joins it, and acceptance takes it off
  // again.
  const waiting = (count: number) =>
    seen(assistant)
      .getByRole('button', { name: /咨询订单/ })
      .getByText(String(count), { exact: true })
      .waitFor()
  await waiting(1)
  await openPage(doctor, 'pages/doctorIM/main/index')
  await seen(doctor)
    .getByRole('tab', { name: /待接诊\s*1/ })
    .waitFor()

  await ask(patient, addIhospSvcOrder, application)
  await openPage(patient, 'pages/patientIM/presc/index')
  await openTab(patient, '待付款')
  await row(patient, '复诊随访')
    .getByRole('button', { name: /^\d{4}-/ })
    .click()
  // The countdown must read 29 minutes and some seconds, so this has to be checked within a minute
  // of ordering.
  await stateOf(patient)
    .getByText(/待付款\s*剩余 00:29:/)
    .waitFor()
  await outside('已支付')
  await stateOf(patient).getByText('待接诊').waitFor()
  await seen(doctor)
    .getByRole('tab', { name: /待接诊\s*2/ })
    .waitFor()
  await waiting(2)

  await row(doctor, '王秀兰').getByRole('button', { name: '立即接诊' }).click()
  await arrivesAt(doctor, '王秀兰')
  // A locator that matches several elements fails, so `last()` keeps this working when the chat
  // holds the same line more than once.
  await seen(doctor).getByText('医生已接诊').last().waitFor()
  await waiting(1)
  await stateOf(patient)
    .getByText(/进行中\s*剩余 \d+:/)
    .waitFor()

  // The order above the chat leads back to the same chat.
  await seen(doctor)
    .getByRole('button', { name: /复诊随访.*进行中/ })
    .click()
  await tap(doctor, '继续服务')
  await arrivesAt(doctor, '王秀兰')
  // A single step back must reach the list, although the doctor went from chat to order and to the
  // chat again.
  await doctor.goBack()
  await arrivesAt(doctor, '咨询订单')
  await openTab(doctor, '接诊中')
  await row(doctor, '医生跟踪病情并调整用药').getByRole('button', { name: '结束服务' }).click()
  await answer(doctor, '结束服务')
  await row(doctor, '医生跟踪病情并调整用药').waitFor({ state: 'detached' })
  await stateOf(patient).getByText('已完成').waitFor()
  await tap(patient, '查看聊天记录')
  await seen(patient).getByText('问诊已结束').waitFor()
})

test('a patient reads why the doctor declined, and that the money comes back', async () => {
  const [patient, doctor] = [await phoneOf('newcomer'), await phoneOf('doctor')]
  await openPage(patient, 'pages/patientIM/presc/index')
  await row(patient, '陈志远')
    .getByRole('button', { name: /^\d{4}-/ })
    .click()
  await openPage(doctor, 'pages/doctorIM/main/index')
  await row(doctor, '李建国').getByRole('button', { name: '取消接诊' }).click()
  await doctor.getByRole('button', { name: '确定取消' }).click()
  // Confirming without a reason is refused and leaves the dialog open, so the same dialog is
  // filled in next.
  await doctor.getByText('请填写取消原因').waitFor()
  await doctor.getByRole('radio', { name: '其他原因' }).click()
  await doctor.getByPlaceholder('请填写其他原因').fill('本周外出开会')
  await doctor.getByRole('button', { name: '确定取消' }).click()
  await seen(doctor).getByText('暂无数据').waitFor()
  for (const text of ['已取消', /本周外出开会/, '已支付的¥39.00将原路退回']) await stateOf(patient).getByText(text).waitFor()
})

test('what colleagues have moved on is neither cancelled nor checked any more', async () => {
  const [patient, doctor, assistant] = [await phoneOf('patient'), await phoneOf('doctor'), await phoneOf('assistant')]
  // An order for this service can be accepted without the payment step that svc-2001-2 goes
  // through.
  const { orderId } = await ask(patient, addIhospSvcOrder, { ...application, doctorSrvId: 'svc-2001-4' })
  for (const page of [doctor, assistant]) await openPage(page, 'pages/doctorIM/main/index')
  // The assistant's dialog stays open with a reason chosen but not confirmed, while the doctor
  // accepts the same order. It then has to close by itself.
  await row(assistant, '王秀兰').getByRole('button', { name: '取消接诊' }).click()
  await assistant.getByRole('radio', { name: '暂时没有时间接诊' }).click()
  await row(doctor, '王秀兰').getByRole('button', { name: '立即接诊' }).click()
  await assistant.getByText('订单进行中').waitFor()
  await assistant.getByRole('dialog').waitFor({ state: 'detached' })

  await openPage(assistant, `pages/doctorIM/jiezhen/check?orderId=${orderId}`)
  // The check page must have loaded while the order is still in progress. Finished any earlier,
  // the order would be over on opening and the live change would go untested.
  await seen(assistant).getByText('已知健康信息').waitFor()
  await ask(doctor, finishOrder, { orderMstId: orderId })
  await assistant.getByText('问诊已结束，不能再开具检查').waitFor()
  await arrivesAt(assistant, '咨询订单')
})

test('a cancellation whose answer is lost is made once', async () => {
  const patient = await phoneOf('patient')
  await ask(patient, addIhospSvcOrder, application)
  await openPage(patient, 'pages/patientIM/presc/index')
  await openTab(patient, '待付款')
  // The second click must not open a second dialog, or the radio button below would match twice
  // and fail.
  await row(patient, '复诊随访').getByRole('button', { name: '取消订单' }).dblclick()
  await patient.getByRole('radio', { name: '不想咨询了' }).click()

  // The request is carried out first and its answer dropped afterwards, so the order is cancelled
  // while the page sees a failure.
  await patient.route('**/cancelOrder', async route => {
    await fetchHere(route)
    await route.abort()
  })
  // Listening starts before the click, since a failure that comes quickly would otherwise be
  // missed. It is awaited only after the click.
  const isLost = patient.waitForEvent('requestfailed', request => request.url().endsWith('cancelOrder'))
  await patient.getByRole('button', { name: '确定取消' }).dblclick()
  await isLost
  // The list is read again: the order is gone from it already.
  await row(patient, '复诊随访').waitFor({ state: 'detached' })
  // With the route gone, the second attempt gets its answer, and cancelling an order that is
  // already cancelled must report success.
  await patient.unroute('**/cancelOrder')
  await patient.getByRole('button', { name: '确定取消' }).click()
  await patient.getByText('取消成功').waitFor()
  await openTab(patient, '已取消')
  await expect.poll(() => row(patient, '复诊随访').count()).toBe(1)
  await expectErrors(/net::ERR/)
})

test('a patient who is about to pay reads why the doctor has declined', async () => {
  const [patient, doctor] = [await phoneOf('patient'), await phoneOf('doctor')]
  await ask(patient, addIhospSvcOrder, application)
  await openPage(patient, 'pages/patientIM/presc/index')
  await row(patient, '复诊随访').getByRole('button', { name: '去支付' }).click()
  // The payment page must be open before the doctor declines, as the alert is expected on that
  // page.
  await seen(patient).getByText('支付倒计时').waitFor()
  await openPage(doctor, 'pages/doctorIM/main/index')
  await openTab(doctor, '全部')
  // `row` filters on any text in the order, so here the unpaid status picks it out instead of a
  // name.
  await row(doctor, '待付款').getByRole('button', { name: '取消接诊' }).click()
  await doctor.getByRole('radio', { name: '病情不属于擅长领域' }).click()
  await doctor.getByRole('button', { name: '确定取消' }).click()
  await patient.getByRole('alertdialog').getByText('医生取消了接诊：病情不属于擅长领域').waitFor()
  await answer(patient, '确认')
  await arrivesAt(patient, '咨询订单')

  // The family has it open on another phone.
  const { orderId } = await ask(patient, addIhospSvcOrder, application)
  await openPage(patient, `pages/patientIM/pay/index?orderId=${orderId}`)
  await seen(patient).getByText('支付倒计时').waitFor()
  await ask(patient, cancelOrder, { orderMstId: orderId, cancelReason: 'BUYER_CANCEL_01' })
  await patient.getByRole('alertdialog').getByText('订单已取消').waitFor()
  await answer(patient, '确认')
})

test('a service that is asked for again, now for somebody else, is ordered once', async () => {
  const page = await phoneOf('patient')
  // Gives the patient names of unpaid orders in the order the server lists them. The comparisons
  // below count on the newest coming first.
  const unpaid = async () =>
    (await ask(page, queryPatientIhospOrderList, { buyerUserId: '1001', pageNo: 1, pageSize: 0 }))
      .dataList!.filter(({ orderStatus }) => orderStatus === 'ORDER_SUBMIT')
      .map(({ userName }) => userName)
  const before = await unpaid()
  await openPage(page, 'pages/patientIM/IM/patient/list?doctorId=2001&doctorSrvId=svc-2001-2&scene=UNKNOWN')
  await loseAnswer(page, /addIhospSvcOrder/)
  await tap(page, /王秀兰.*手机号/)
  await page.getByText('请求失败').waitFor()
  await expectErrors(/ERR_FAILED/)
  expect(await unpaid()).toEqual(['王秀兰', ...before])
  await tap(page, /王小明.*手机号/)
  await arrivesAt(page, '提交订单')
  // The second order replaces the first. If `before` is empty, the list goes from 王秀兰 alone to 王小明
  // alone, never to both.
  expect(await unpaid()).toEqual(['王小明', ...before])

  // So it is where the person is chosen in a form.
  await openPage(page, 'pages/patientIM/IM/apply/index?doctorId=2001&doctorSrvId=svc-2001-7')
  // Taken anew because the order for 王小明 from the first half is still unpaid and belongs to the
  // baseline now.
  const now = await unpaid()
  await seen(page).getByLabel('病情描述').fill('咳嗽一周')
  await loseAnswer(page, /addIhospSvcOrder/)
  await tap(page, '提交')
  await expectErrors(/ERR_FAILED/)
  expect(await unpaid()).toEqual(['王秀兰', ...now])
  await tap(page, /^就诊人/)
  await tap(page, /王小明.*手机号/)
  await seen(page).getByLabel('病情描述').fill('发热两天')
  await tap(page, '提交')
  await arrivesAt(page, '提交订单')
  expect(await unpaid()).toEqual(['王小明', ...now])

  // What its doctor has read already isn't taken back unseen, nor asked for twice.
  const asked = async () =>
    (await ask(page, queryPatientIhospOrderList, { buyerUserId: '1001', pageNo: 1, pageSize: 0 }))
      .dataList!.filter(({ svcName }) => svcName === '申请用药')
      .map(({ userName }) => userName)
  const known = await asked()
  await openPage(page, 'pages/patientIM/drugRemind/remindhistory?doctorId=2001')
  await loseAnswer(page, /submitBuyDrugService/)
  await tap(page, '选择')
  await expectErrors(/ERR_FAILED/)
  await seen(page).getByRole('tab', { name: '就诊人2' }).click()
  // Filtering the shown panel by name makes the click wait for the switch of tabs, so it can't
  // land on the first person's button.
  await seen(page).locator('[role=tabpanel]:not([inert])', { hasText: '王小明' }).getByRole('button', { name: '选择' }).click()
  await page.getByRole('alertdialog').getByText('其实已经提交成功').waitFor()
  // Unlike the unpaid orders above, the first request stays and none is added for 王小明.
  expect(await asked()).toEqual(['王秀兰', ...known])
})
