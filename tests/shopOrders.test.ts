/*
 * Follows shop orders from payment to delivery, refund or cancelling, with customer and pharmacist
 * looking on at the same time. Orders are prepared or looked up through ask, the user's own steps
 * go through the page, and outside stands for what the shop or the carrier does. The tests check
 * above all that an open page follows such events by itself, and that lost or late answers neither
 * repeat a step nor disturb another page. The order of steps matters, since each one moves the
 * same order on to its next state.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { orderManagement, queryOrderListOfUser } from '@/features/shopOrders/api'
import { daikexiadan, type AgentOrder } from '@/features/wishes/api'
import { accounts, answer, arrivesAt, ask, expectErrors, holdAnswer, loseAnswer, openPage, openPhone, outside, phoneOf, seen, signIn, tap, useApp } from './app'

useApp()

/**
 * The address takes a tabIndex. The tests pay and cancel in tab 1, ask for refunds in tab 2 and
 * confirm receipt in tab 3.
 */
const ORDERS = 'pages/online-shop/patient/order/list'

/** The orders of the tab that is shown, by a drug. */
const row = (page: Page, drug: string) => seen(page).locator('[role=tabpanel]:not([inert]) article.card', { hasText: drug })
const openTab = (page: Page, name: string) => seen(page).getByRole('tab', { name }).click()
const openOrder = (page: Page, drug: string) =>
  row(page, drug)
    .getByRole('button', { name: /^订单号/ })
    .click()
const stateOf = (page: Page) => seen(page).getByRole('region', { name: '订单状态' })
/**
 * An order has one such region for each parcel, and one for what is not sent yet, so this can
 * match several.
 */
const parcels = (page: Page) => seen(page).getByRole('region', { name: '药品' })

async function pharmacistsOrders() {
  const pharmacist = await phoneOf('pharmacist')
  await tap(pharmacist, '订单管理')
  return pharmacist
}

test('a customer pays an order and follows its parcels, and the pharmacist sees each step at once', async () => {
  const [customer, pharmacist] = [await phoneOf('patient'), await pharmacistsOrders()]
  // Shared by both drugs. One and two pieces at the selling price make 1 × 40.00 + 2 × 40.00 =
  // 120.00 without postage, the sum awaited below; the marked price would give 127.50.
  const line = { sellPrice: '40.00', markedPrice: '42.50', shopId: 's1' }
  const prepared = {
    deliveryType: 'DELIVERY_MAIL',
    payMethod: 'ONLINE_PAYMENT',
    receiveUserName: '王秀兰',
    receivePhone: '13800000001',
    provinceName: '江苏省',
    addressDetail: '滨江路9号',
    postage: '0',
    dtlList: [
      { dimDrugId: 'g17', drugNum: 1, ...line },
      { dimDrugId: 'g18', drugNum: 2, ...line },
    ],
  }
  await ask(pharmacist, daikexiadan, { cloudUserId: '1001', ...prepared } as unknown as AgentOrder)
  // Only one order is asked for, so the one just made has to come first among the unpaid. Its
  // first drug then serves to find its row.
  const [{ id, dtlList }] = (await ask(customer, queryOrderListOfUser, { current: 1, size: 1, dealState: 'WAIT_PAY' })).records!
  const drug = dtlList![0].drugName

  await openPage(customer, `${ORDERS}?tabIndex=1`)
  await row(customer, drug).getByText('应付款 ¥120.00').waitFor()
  // The first attempt fails on purpose: the order must stay in the list and still be payable.
  await row(customer, drug).getByRole('button', { name: '去支付' }).click()
  await customer.getByRole('button', { name: '支付失败' }).click()
  await customer.getByText('支付未完成').waitFor()
  await row(customer, drug).getByRole('button', { name: '去支付' }).click()
  await customer.getByRole('button', { name: '支付', exact: true }).click()
  await stateOf(customer).getByText('待发货').waitFor()
  await openTab(pharmacist, '待发货')
  await openOrder(pharmacist, drug)

  await openPage(customer, `pages/online-shop/patient/order/refund?orderId=${id}`)
  // The form has to be open and filled before the shop sends something, for the test is about a
  // form that is overtaken.
  await seen(customer).getByText(drug).waitFor()
  await outside('先发一件')
  await customer.getByText('药品已发出，不能申请退款').waitFor()
  for (const page of [customer, pharmacist]) {
    await stateOf(page).getByText('已发货').waitFor()
    // The first line of each region tells its state. Both the number of regions and their order
    // count, and both pages must get there without being reloaded.
    await expect.poll(async () => (await parcels(page).allInnerTexts()).map(text => text.split('\n')[0])).toEqual(['未发货', '顺丰速运已收取快件'])
  }
  await parcels(pharmacist).getByRole('button', { name: '顺丰速运已收取快件' }).click()
  await arrivesAt(pharmacist, '物流详情')
  await seen(pharmacist).getByText('【澄江市】顺丰速运已收取快件').waitFor()

  // Half of the drugs are still at the pharmacy.
  await openPage(customer, `${ORDERS}?tabIndex=3`)
  await row(customer, drug).getByRole('button', { name: '确认收货' }).click()
  await customer.getByRole('alertdialog').getByText(drug).waitFor()
  await answer(customer, '确认收货')
  // The confirmation is refused while a part is missing, and works further down once the rest is
  // sent.
  await customer.getByText('还有药品未发出，请收齐后再确认收货').waitFor()
  await outside('发货')
  await openPage(customer, `pages/online-shop/patient/order/orderDetail?reserveId=${id}`)
  // A second region shows that the order has loaded. Without this wait the count of 0 could come
  // from an empty page.
  await parcels(customer).nth(1).waitFor()
  expect(await parcels(customer).getByText('未发货').count()).toBe(0)
  await customer.goBack()
  await row(customer, drug).getByRole('button', { name: '确认收货' }).click()
  await answer(customer, '确认收货')
  await customer.getByText('收货成功！').waitFor()
  await row(customer, drug).getByText('已完成').waitFor()
  // This page lay under the delivery details all the while, and must show the end of the order on
  // return.
  await pharmacist.goBack()
  await stateOf(pharmacist).getByText('已完成').waitFor()
})

test('a customer asks for the money once, and both follow it until it is there', async () => {
  // The customer has two phones here: other is signed in to the same account and shows what an
  // open form does when the order changes elsewhere.
  const [customer, pharmacist, other] = [await phoneOf('patient'), await pharmacistsOrders(), await openPhone('other')]
  await signIn(other, accounts.patient)
  const [{ id }] = (await ask(customer, queryOrderListOfUser, { current: 1, size: 1, dealState: 'WAIT_SHIP' })).records!
  await openPage(other, `pages/online-shop/patient/order/orderDetail?reserveId=${id}`)
  /** On another phone somebody begins to tell who takes the drugs. */
  async function tellTaker(title: string, form: string) {
    // Waiting for the order's page first makes this a check as well: on the second call it passes
    // only if the form opened by the first has been closed by the refund request.
    await arrivesAt(other, '订单详情')
    // The form carries the name of its parameter, as the pages differ in it:
    // "prescription?orderId" becomes "prescription?orderId=" and the id.
    await openPage(other, `pages/online-shop/patient/order/${form}=${id}`)
    await arrivesAt(other, title)
    await seen(other).getByRole('checkbox').waitFor()
  }
  await tellTaker('处方信息', 'prescription?orderId')
  await openPage(customer, `${ORDERS}?tabIndex=2`)
  await row(customer, '二甲双胍片').getByRole('button', { name: '申请退款' }).click()
  await tap(customer, '提交')
  await customer.getByText('请选择取消原因！').waitFor()
  await tap(customer, /退款原因/)
  await customer.getByRole('radio', { name: '其他' }).click()
  await tap(customer, '提交')
  await customer.getByText('描述原因必填！').waitFor()
  // The request reaches the server, but the phone never hears of it and takes it for failed. The
  // wait for the failure starts together with the tap, so it can't come too late.
  const askInVain = async () => {
    await seen(customer).getByPlaceholder('请描述申请退款的详细原因').fill('医生换了药')
    await loseAnswer(customer, /removeOrder/)
    await Promise.all([customer.waitForEvent('requestfailed'), tap(customer, '提交')])
    await expectErrors(/net::ERR/)
  }
  await askInVain()

  // Whoever has given up, and asks once more for the same reason, means what the shop has refused since.
  await customer.goBack()
  await answer(customer, '放弃')
  await outside('退款驳回')
  await tellTaker('问诊开方', 'medicalRecord?id')
  await row(customer, '二甲双胍片').getByRole('button', { name: '申请退款' }).click()
  await tap(customer, /退款原因/)
  await customer.getByRole('radio', { name: '其他' }).click()
  await askInVain()
  // Sent again after a lost answer, the same request must end in the message of success, though
  // the server has had it before.
  await tap(customer, '提交')
  await customer.getByText('取消成功,等待商家退款！').waitFor()
  await arrivesAt(other, '订单详情')

  await openTab(customer, '退款')
  await row(customer, '二甲双胍片').getByRole('button', { name: '退款明细' }).click()
  await openTab(pharmacist, '退款')
  await row(pharmacist, '二甲双胍片').getByRole('button', { name: '退款详情' }).click()
  await outside('退款审核通过')
  // Neither page is touched between the events; the news has to reach both by itself.
  for (const page of [customer, pharmacist]) await seen(page).getByText('退款申请已审核通过，请等待退款到账').waitFor()
  await outside('退款到账')
  for (const page of [customer, pharmacist]) {
    await seen(page).getByText('退款已成功到账，请注意查收').waitFor()
    await seen(page).getByText('¥71.60').waitFor()
  }
  await customer.goBack()
  await row(customer, '二甲双胍片').getByText('退款成功').waitFor()
  await openOrder(customer, '二甲双胍片')
  await seen(customer).getByText('医生换了药').waitFor()
})

test('an unpaid order that is cancelled promises no money, and ends the form on the customer’s other phone', async () => {
  const [phone, other] = [await phoneOf('patient'), await openPhone('other')]
  await signIn(other, accounts.patient)
  // Both phones open the form for the same order, so that the one can overtake the other.
  for (const page of [phone, other]) {
    await openPage(page, `${ORDERS}?tabIndex=1`)
    await row(page, '维生素D').getByRole('button', { name: '取消订单' }).click()
    await arrivesAt(page, '取消订单')
    await seen(page).getByText('维生素D').waitFor()
  }
  await tap(phone, /取消原因/)
  await phone.getByRole('radio', { name: '买错了' }).click()
  await loseAnswer(phone, /removeOrder/)
  await tap(phone, '提交')
  // The answer is lost only for the first phone. The order is cancelled all the same, which the
  // other phone shows by leaving its form.
  await arrivesAt(other, '全部订单')
  await other.getByText('订单已取消').waitFor()
  await expectErrors(/net::ERR/)
  // Looked for while the form is still open: nothing was paid, so nothing may be said of money
  // going back.
  expect(await seen(phone).getByText('原路退回').count()).toBe(0)
  await tap(phone, '提交')
  await phone.getByText('取消订单成功！').waitFor()
})

test('an answer that comes when the customer has gone on leaves the page that is open now alone', async () => {
  const page = await phoneOf('patient')
  const writeAddress = async () => {
    await openPage(page, 'pages/online-shop/address/add')
    await seen(page).getByLabel('姓名').fill('王秀兰')
  }
  // No dialog may lie over the form and the name must still be in it. Both are read at once
  // without waiting, so call this only after a message has shown that the late answer arrived.
  const isStillWriting = async () => expect([await page.getByRole('dialog').count(), await seen(page).getByLabel('姓名').inputValue()]).toEqual([0, '王秀兰'])
  await openPage(page, `${ORDERS}?tabIndex=1`)
  // Gives back a function that lets the answer through. Until it is called, the payment hangs
  // while the customer goes on to the address form.
  const pay = await holdAnswer(page, /prePay/)
  await tap(page, '去支付')
  await writeAddress()
  pay()
  await page.getByText('支付未完成').waitFor()
  await isStillWriting()
  // Leaving the half-written address asks for a confirmation; after it the list is back, where the
  // same order can be cancelled.
  await page.goBack()
  await answer(page, '放弃')

  await tap(page, '取消订单')
  await tap(page, /取消原因/)
  await page.getByRole('radio', { name: '买错了' }).click()
  const cancel = await holdAnswer(page, /removeOrder/)
  await tap(page, '提交')
  await writeAddress()
  cancel()
  await page.getByText('取消订单成功！').waitFor()
  await isStillWriting()
})

test('a stranger finds none of these orders', async () => {
  const [stranger, customer] = [await phoneOf('newcomer'), await phoneOf('patient')]
  const [{ id }] = (await ask(customer, queryOrderListOfUser, { current: 1, size: 1, dealState: '' })).records!
  // Asks the server directly, so that an order handed out by mistake is noticed even if no page
  // would show it.
  expect((await ask(stranger, orderManagement, { current: 1, size: 10, dealState: '' })).records).toEqual([])
  // The id is a real one of another customer, and the page must answer as if there were no such
  // order.
  await openPage(stranger, `pages/online-shop/patient/order/orderDetail?reserveId=${id}`)
  await seen(stranger).getByText('订单不存在').waitFor()
  await openPage(stranger, ORDERS)
  await seen(stranger).getByText('订单是空的').waitFor()
})
