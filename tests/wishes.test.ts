/*
 * Follows a customer's wish from its sending to the pharmacist's answer, the order made from it,
 * the payment, pickup, delivery or refund, usually with both sides' phones open at once. Some
 * steps go through the screens; others call the app's own requests from a signed-in page to reach
 * a state quickly. Several tests leave a page open while the other side acts and wait for it to
 * change by itself. Others drop an answer on its way or press twice, and check that nothing is
 * then doubled or lost.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { submitRequireOrderByPatient } from '@/features/shop/api'
import { applyForRefund, makeUpOrderPrescription, queryOrderListOfUser } from '@/features/shopOrders/api'
import {
  type AgentOrder,
  daikexiadan,
  getRequireInfo,
  queryRequireList,
  response,
  updateReserveOrder,
  updateUserReserveOrder,
  updateWaitConfirmReqOrder,
} from '@/features/wishes/api'
import { orderOf } from '@/features/wishes/records'
import { allowErrors, answer, arrivesAt, ask, expectErrors, loseAnswer, openPage, openPhone, outside, phoneOf, seen, signIn, tap, unread, useApp } from './app'

useApp()

/**
 * Both sides have a list of the same shape. Adding ?tabIndex=1 opens it at the wishes that have
 * been answered.
 */
const list = (side: 'patient' | 'doctor') => `pages/online-shop/${side}/demand/index`
/** The wishes of the tab that is shown. */
const wishesOn = (page: Page) => seen(page).locator('[role=tabpanel]:not([inert]) article.card')
const openTab = (page: Page, name: string) => seen(page).getByRole('tab', { name }).click()

test('what a customer wishes for stands before the pharmacist at once, who answers it in words', async () => {
  const [customer, pharmacist] = [await phoneOf('patient'), await phoneOf('pharmacist')]
  await openPage(pharmacist, list('doctor'))
  // Counting has to wait for a first card, because a list that is still loading would count as 0.
  await wishesOn(pharmacist).first().waitFor()
  const before = await wishesOn(pharmacist).count()

  await openPage(customer, 'pages/online-shop/patient/demand/photo')
  // A number too short is refused on the form, and the same form is then corrected and sent.
  await seen(customer).getByLabel('联系电话').fill('123')
  await tap(customer, '发送给药师')
  await customer.getByText('请输入正确的手机号').waitFor()
  await seen(customer).getByLabel('联系电话').fill('13800000001')
  // The tag is part of the wish. It has to appear as typed on the board and in the pharmacist's
  // details, not as bold print.
  await seen(customer).getByLabel('需求描述').fill('进口 <b>眼药水</b>')
  // Two clicks, one wish: the pharmacist's list may grow by one further down, not by two.
  await seen(customer).getByRole('button', { name: '发送给药师' }).dblclick()
  // The answer will stand in the pharmacist's board, where the wish is a card.
  await seen(customer).getByText('进口 <b>眼药水</b>').waitFor()

  // The pharmacist's page has stayed open and nothing reloads it, so the new card must arrive by
  // itself.
  await expect.poll(() => wishesOn(pharmacist).count()).toBe(before + 1)
  await tap(pharmacist, '查看详情')
  await seen(pharmacist).getByText('进口 <b>眼药水</b>').waitFor()
  await tap(pharmacist, '去响应')
  // Confirming without a choice is refused and leaves the dialog open for the steps that follow.
  await pharmacist.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await pharmacist.getByText('请选择响应情况').waitFor()
  await pharmacist
    .getByRole('radio', { name: /无法|不/ })
    .first()
    .click()
  await pharmacist.getByLabel('需求处置结果').fill('厂家已停产')
  await pharmacist.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  // An answered wish leaves this tab, which brings the number back to where it began.
  await expect.poll(() => wishesOn(pharmacist).count()).toBe(before)

  await openPage(customer, `${list('patient')}?tabIndex=1`)
  await wishesOn(customer).first().getByRole('button', { name: '查看详情' }).click()
  await seen(customer).getByText('厂家已停产').waitFor()
})

test('each wish of a form arrives, and the customer hears when the pharmacist didn’t', async () => {
  const page = await phoneOf('patient')
  // Reads the wishes as stored, whatever the page shows. The newest comes first, as the last check
  // of this test relies on.
  const wishes = async () => (await ask(page, queryRequireList, { cloudUserId: '', dealState: 'NORMAL', pageNo: 1, pageSize: 50 })).dataList!.map(({ reqDesc }) => reqDesc)
  for (const text of ['护肝片', '胃药']) {
    await openPage(page, 'pages/online-shop/patient/demand/photo')
    // The country code and the spaces are accepted as typed.
    await seen(page).getByLabel('联系电话').fill('+86 138 0000 0001')
    await seen(page).getByLabel('需求描述').fill(text)
    // One message to the board is dropped for the second wish, while the wish itself is still
    // stored. That is why the notice changes and the way on to the board doesn't. The route serves
    // a single request and then expires.
    if (text === '胃药') await page.route(/addLeaveMsg/, route => route.abort(), { times: 1 })
    await tap(page, '发送给药师')
    await page.getByText(text === '胃药' ? '消息未送达' : '提交成功').waitFor()
    await arrivesAt(page, '赵明华')
    await page.goBack()
    await arrivesAt(page, '愿望登记')
    // The same one doesn't go out twice.
    expect(await seen(page).getByRole('button', { name: '已发送' }).isDisabled()).toBe(true)
    // The second step back leaves the form for good, so the next round begins with a fresh one
    // whose button can be pressed again.
    await page.goBack()
    await arrivesAt(page, '首页')
  }
  // Whose board it is can't be had either.
  await openPage(page, 'pages/online-shop/patient/demand/photo')
  await seen(page).getByLabel('需求描述').fill('眼药水')
  // Without knowing the pharmacist there is no board to open. The customer lands on the list of
  // wishes instead, and the wish is stored all the same.
  await page.route(/getUserBingDoctor/, route => route.abort(), { times: 1 })
  await tap(page, '发送给药师')
  await page.getByText('消息未送达').waitFor()
  await arrivesAt(page, '愿望单')
  await expectErrors(/ERR_FAILED/)
  // Three different texts in the first three places show that every wish arrived and that none of
  // them was stored twice in between.
  expect((await wishes()).slice(0, 3)).toEqual(['眼药水', '胃药', '护肝片'])
})

test('a customer takes the order that answers a wish, and pays it once', async () => {
  const page = await phoneOf('patient')
  await openPage(page, `${list('patient')}?tabIndex=1`)
  await tap(page, '去支付')
  await arrivesAt(page, '预约信息确认')
  // The addresses are opened and left again without choosing, after which the order must still be
  // payable.
  await tap(page, /人民路128号/)
  await arrivesAt(page, '地址管理')
  await page.goBack()
  // A double press must open one payment. Cancelling it once has to be enough to reach the notice
  // that it wasn't finished.
  await seen(page).getByRole('button', { name: '去支付' }).dblclick()
  await page
    .getByRole('dialog', { name: /微信支付/ })
    .getByRole('button', { name: '取消', exact: true })
    .click()
  await page.getByText('支付未完成').waitFor()
  await tap(page, '去支付')
  // Set up before the payment is confirmed. The request gets through but its answer doesn't, so
  // the page can't learn from it that the money was taken.
  await loseAnswer(page, /weixin\/pay/)
  await page
    .getByRole('dialog', { name: /微信支付/ })
    .getByRole('button', { name: '支付', exact: true })
    .click()
  await arrivesAt(page, '愿望单')
  await expectErrors(/ERR_FAILED/)
  // The details say that it is paid although the answer was lost, so the customer isn't led to pay
  // again.
  await wishesOn(page).last().getByRole('button', { name: '查看详情' }).click()
  await seen(page).getByText('已支付').waitFor()
})

test('who has paid for a prescription drug is asked who takes it, and where to fetch it', async () => {
  const [customer, pharmacist] = [await phoneOf('patient'), await phoneOf('pharmacist')]
  const offer = {
    deliveryType: 'SELF_RAISE',
    payMethod: 'ONLINE_PAYMENT',
    shopId: 's3',
    receiveUserName: '王秀兰',
    receivePhone: '13800000001',
    postage: '0',
    dtlList: [{ dimDrugId: 'g02', drugNum: 1, sellPrice: '28.50', shopId: 's3' }],
  }
  // The pharmacist places this order unasked, so the customer has a card to pay without having
  // sent a wish. It is paid in the app and holds a prescription drug.
  await ask(pharmacist, daikexiadan, { cloudUserId: '1001', ...offer } as unknown as AgentOrder)
  await openPage(customer, `${list('patient')}?tabIndex=1`)
  // Picked by the drug's name, since other answered wishes stand in the same tab.
  await wishesOn(customer).filter({ hasText: '阿卡波糖' }).getByRole('button', { name: '去支付' }).click()
  await arrivesAt(customer, '预约信息确认')
  await tap(customer, '去支付')
  await customer
    .getByRole('dialog', { name: /微信支付/ })
    .getByRole('button', { name: '支付', exact: true })
    .click()
  // After paying, this order leads to its details, where the missing information is asked for.
  await arrivesAt(customer, '愿望单详情')
  await tap(customer, '完善信息')
  await arrivesAt(customer, '处方信息')
  // This list stays open until the end of the test, so the change from 待备货 to 待提取 has to show on
  // it without a reload.
  await openPage(customer, 'pages/online-shop/patient/order/list?tabIndex=2')
  const waiting = wishesOn(customer).filter({ hasText: '阿卡波糖' })
  // Nobody comes for drugs that the pharmacy may not hand over yet.
  for (const text of ['待备货', /门店自提.*澄禾大药房/]) await waiting.getByText(text).waitFor()
  // The customer's screen doesn't give the id of the order, so it is looked up among those waiting
  // to be shipped.
  const { records } = await ask(customer, queryOrderListOfUser, { dealState: 'WAIT_SHIP', current: 1, size: 10 })
  const [{ id: reserveOrderId }] = records!.filter(({ drugName }) => drugName === '阿卡波糖片')
  const taker = { username: '王秀兰', idCard: '11010119680412002X', contactPhone: '13800000001', diagnosis: '2型糖尿病' }
  // Later properties win over earlier ones: the order's id and the taker's data replace whatever
  // the spread at the front holds under the same names.
  await ask(customer, makeUpOrderPrescription, { ...unread, reserveOrderId, ...taker, cloudImgAttachmentROList: [] })
  await waiting.getByText('待提取').waitFor()
})

test('the card of an order that is paid outside the app leads both sides to their next step', async () => {
  const [customer, pharmacist] = [await phoneOf('patient'), await phoneOf('pharmacist')]
  const offer = {
    deliveryType: 'SELF_RAISE',
    payMethod: 'OFFLINE_PAYMENT',
    shopId: 's3',
    receiveUserName: '王秀兰',
    receivePhone: '13800000001',
    postage: '0',
    dtlList: [{ dimDrugId: 'g33', drugNum: 1, sellPrice: '12.60', shopId: 's3' }],
  }
  // Payment happens outside the app here, so the pharmacist will have to state that it was made.
  await ask(pharmacist, daikexiadan, { cloudUserId: '1001', ...offer } as unknown as AgentOrder)
  await customer.locator('.tab-bar button', { hasText: '消息' }).click()
  await seen(customer)
    .getByRole('button', { name: /药事服务/ })
    .click()
  // The conversation may hold older cards with the same drug. The last one belongs to the order
  // just placed. One function serves both phones, as both see the card in their own conversation.
  const card = (page: Page) => seen(page).locator('.card-frame', { hasText: '叶酸片' }).last().getByRole('button', { name: '查看预约' })
  await card(customer).click()
  // The customer confirms first. The pharmacist's button for the payment, pressed at the end,
  // depends on that.
  await tap(customer, '确认预约信息')
  await tap(customer, '联系药师支付诚意金')
  await arrivesAt(customer, '专属药师')
  // Two steps lead back from the conversation to the order, from where the second way to the
  // pharmacist is tried.
  await customer.goBack()
  await customer.goBack()
  await arrivesAt(customer, '订单详情')
  await tap(customer, '咨询药师')
  await arrivesAt(customer, '赵明华')

  await seen(pharmacist).getByRole('button', { name: '药事服务' }).click()
  await seen(pharmacist)
    .getByRole('button', { name: /王秀兰/ })
    .first()
    .click()
  // The same card leads the pharmacist to the wish and its payment, where it led the customer to
  // the order.
  await card(pharmacist).click()
  await tap(pharmacist, '查看愿望单')
  await tap(pharmacist, '用户已支付')
  await pharmacist.getByText('操作成功').waitFor()
})

test('what was paid ahead is fetched once its pharmacist has sold it', async () => {
  const [customer, pharmacist] = [await phoneOf('patient'), await phoneOf('pharmacist')]
  const id = await ask(customer, submitRequireOrderByPatient, { contactPhone: '13800000001', reqDesc: '维生素' } as never)
  const offer = { deliveryType: 'SELF_RAISE', payMethod: 'OFFLINE_PAYMENT', shopId: 's3', receiveUserName: '王秀兰', receivePhone: '13800000001' }
  const resMst = { ...offer, postage: '0', dtlList: [{ dimDrugId: 'g31', drugNum: 1, sellPrice: '42.50', shopId: 's3' }] }
  // With this answer the goods come later: the order is paid ahead and has to be confirmed as sold
  // before it can be fetched.
  await ask(pharmacist, response, { id, responseState: 'DELAY_SALE', resMst } as never)
  // From here on the order's own id is needed. The wish's id would not find it.
  const { id: reserveId } = orderOf(await ask(customer, getRequireInfo, { id }))!
  // The customer's confirmation comes before the pharmacist can mark the order as paid.
  await ask(customer, updateUserReserveOrder, { id: reserveId })
  await openPage(customer, `pages/online-shop/patient/order/orderDetail?reserveId=${reserveId}`)
  // As from the list of orders, which knows no wishes.
  await openPage(pharmacist, `pages/online-shop/doctor/demand/orderDetail?reserveId=${reserveId}`)
  await tap(pharmacist, '查看愿望单')
  await tap(pharmacist, '用户已支付')
  // The customer's page stays open from here to the end, and this region shows how each act of the
  // pharmacist reaches it.
  const state = seen(customer).getByRole('region', { name: '订单状态' })
  await state.getByText('待销售确认').waitFor()
  await tap(pharmacist, '销售确认')
  // The dialog must be open before the customer asks for the refund, because the test is about a
  // question that loses its ground while it stands there.
  await pharmacist.getByRole('radio', { name: '立即销售' }).waitFor()
  // Nobody is asked to sell what the customer gives up, until the shop has refused that.
  await ask(customer, applyForRefund, { reserveOrderId: reserveId, reason: '4', refundMode: '0', explain: '' })
  await pharmacist.getByText('用户已申请退款').waitFor()
  // The request for a refund closes the dialog without any press by the pharmacist.
  await expect.poll(() => pharmacist.getByRole('dialog').count()).toBe(0)
  // Once the refund is refused, the same order can be sold after all, and the question may be
  // asked again.
  await outside('退款驳回')
  await tap(pharmacist, '销售确认')
  await pharmacist.getByRole('radio', { name: '立即销售' }).click()
  // The address of the request serves as the pattern, so the test follows if that address changes.
  // It has to be in place before the confirming press.
  await loseAnswer(pharmacist, new RegExp(updateWaitConfirmReqOrder.address))
  await pharmacist.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  // The customer's phone is the witness that the sale was recorded, since the pharmacist's own
  // answer never came.
  await state.getByText('待提取').waitFor()
  // It is sold all the same, and nobody is asked anything else in that place.
  await expect.poll(() => pharmacist.getByRole('dialog').count()).toBe(0)
  await expectErrors(/ERR_FAILED/)
})

test('a wish that nobody has answered can be taken back', async () => {
  const page = await phoneOf('patient')
  await openPage(page, list('patient'))
  const wishes = wishesOn(page)
  await wishes.first().waitFor()
  // Taken after the first card is there. A count from an empty list would make the comparison
  // below worthless.
  const before = await wishes.count()
  await tap(page, '取消愿望单')
  await page.getByText('取消愿望单成功！').waitFor()
  // One wish fewer, and not merely a notice of success.
  await expect.poll(() => wishes.count()).toBe(before - 1)
  await openTab(page, '已响应')
  // An empty tab has no cancel buttons either, so a card has to be there before their absence
  // means anything.
  await wishes.first().waitFor()
  expect(await seen(page).locator('[role=tabpanel]:not([inert])').getByRole('button', { name: '取消愿望单' }).count()).toBe(0)
})

test('a pharmacist orders for a customer of their own alone, with drugs, prices and a pharmacy of their choice', async () => {
  const [pharmacist, customer] = [await phoneOf('pharmacist'), await phoneOf('patient')]
  await openPage(pharmacist, 'pages/online-shop/doctor/demand/submit')
  // Without a customer the form can't be confirmed, and the pharmacist is told to choose one
  // first.
  await tap(pharmacist, '确认')
  await pharmacist.getByText('请先关联用户').waitFor()
  await seen(pharmacist).getByText('关联用户').click()
  // This customer belongs to another pharmacist. The search finds them, but confirming is refused,
  // and the page stays open for a second search.
  await seen(pharmacist).getByPlaceholder('请输入电话查询').fill('13800000031')
  await seen(pharmacist).getByRole('radio').first().click()
  await tap(pharmacist, '确认')
  await pharmacist.getByText('该用户已绑定药师').waitFor()
  await seen(pharmacist).getByPlaceholder('请输入电话查询').fill('13800000001')
  await seen(pharmacist).getByText('王秀兰').click()
  await tap(pharmacist, '确认')
  await arrivesAt(pharmacist, '代客下单')
  // Differs from the customer's own number on purpose. If a later step filled the form in again,
  // this one would be overwritten and the check near the end would notice.
  await seen(pharmacist).getByLabel('预留电话').fill('13900001111')

  await tap(pharmacist, '添加')
  await seen(pharmacist).getByRole('checkbox').first().click()
  // The second drug is ticked and unticked again, so one drug is left. With two, the price field
  // below would match twice and filling it would fail.
  await seen(pharmacist).getByRole('checkbox').nth(1).click()
  await seen(pharmacist).getByRole('checkbox').nth(1).click()
  await tap(pharmacist, '确认')
  // One item at 12.5 must read ¥12.50 here and on the customer's phone.
  await seen(pharmacist).getByLabel('售价(元)').fill('12.5')
  // The shop that sells and the shop where the order is fetched are chosen separately, through the
  // same kind of page. Waiting for its title keeps the second choice from hitting the form.
  await seen(pharmacist).getByText('销售门店').click()
  await arrivesAt(pharmacist, '选择门店')
  await seen(pharmacist).getByText('滨江店').click()
  await seen(pharmacist).getByText('门店自提').click()
  await seen(pharmacist).getByText('自提门店').click()
  await arrivesAt(pharmacist, '选择门店')
  await seen(pharmacist).getByText('滨江店').click()
  await seen(pharmacist).getByLabel('取药人').fill('王秀兰')
  await seen(pharmacist).getByText('线下支付').click()
  await seen(pharmacist).getByText('¥12.50').last().waitFor()
  // The form was left for drugs and twice for a shop, and what was typed before must have outlived
  // all of that.
  expect(await seen(pharmacist).getByLabel('预留电话').inputValue()).toBe('13900001111')
  // A double press again, which should end in the list of orders. The exact name keeps longer
  // button names that contain this word out of the match.
  await seen(pharmacist).getByRole('button', { name: '确认', exact: true }).dblclick()
  await arrivesAt(pharmacist, '订单管理')

  await openPage(customer, `${list('patient')}?tabIndex=1`)
  // The order just placed is the newest and therefore the first card.
  await wishesOn(customer).first().getByRole('button', { name: '查看详情' }).click()
  await seen(customer).getByText('¥12.50').last().waitFor()
})

test('each drug that a pharmacist recommends stands on the board once, though an answer was lost', async () => {
  const page = await phoneOf('pharmacist')
  await seen(page).getByRole('button', { name: '药事服务' }).click()
  await seen(page)
    .getByRole('button', { name: /王秀兰/ })
    .first()
    .click()
  await tap(page, '推荐药品')
  for (const drug of ['格列美脲片', '达格列净片']) await seen(page).getByRole('checkbox', { name: drug }).click()
  // One answer to a board message is lost, so the page must report a failure although that message
  // may already stand on the board.
  await loseAnswer(page, /addLeaveMsg/)
  await tap(page, '确认')
  await page.getByText('请求失败').waitFor()
  // The second press repeats the sending. What had arrived the first time must be recognised and
  // not appear again.
  await tap(page, '确认')
  await arrivesAt(page, '王秀兰')
  const cards = seen(page).locator('.card-frame', { hasText: /格列美脲片|达格列净片/ })
  // Waiting for a card before counting keeps a board that is still loading from giving too small a
  // number.
  await cards.filter({ hasText: '达格列净片' }).waitFor()
  // Two drugs, two cards. Had the repeated press sent the first drug anew, there would be three.
  expect(await cards.count()).toBe(2)
  await expectErrors(/ERR_FAILED/)
})

test('two orders that a pharmacist puts together keep apart, also through a reload', async () => {
  const page = await phoneOf('pharmacist')
  const FORM = 'pages/online-shop/doctor/demand/submit'
  // An exact label keeps fields apart whose names contain one another.
  const field = (name: string) => seen(page).getByLabel(name, { exact: true })
  // The customer comes from the address of the page, and the form fills in that customer's phone
  // number by itself. Waiting for it shows that the form is ready.
  await openPage(page, `${FORM}?isOpenChat=true&cloudUserId=1001`)
  await expect.poll(() => field('联系电话').inputValue()).toBe('13800000001')
  await field('取药人').fill('王秀兰')
  await tap(page, '添加')
  await seen(page).getByRole('checkbox').first().click()
  // Stepping back without 确认 still takes the ticked drug along, because the form has a price field
  // for it right after.
  await page.goBack()
  await field('售价(元)').fill('12.5')

  // The second form opens above the first, which stays unfinished below it. It must start with its
  // own customer and without drugs.
  await openPage(page, `${FORM}?isOpenChat=true&cloudUserId=1002`)
  await expect.poll(() => field('联系电话').inputValue()).toBe('13800000002')
  await seen(page).getByText('还没有药品').waitFor()
  await field('取药人').fill('李建国')
  await tap(page, '添加')
  // A different drug from the first order's, so that a mix-up of the two would be seen.
  await seen(page).getByRole('checkbox').nth(1).click()
  // The reload comes in the middle of choosing, before anything is confirmed. The tick and the
  // name typed on the form below must both come back.
  await page.reload()
  await seen(page).getByRole('checkbox', { checked: true }).waitFor()
  await tap(page, '确认')
  await seen(page).getByLabel('售价(元)').waitFor()
  expect(await field('取药人').inputValue()).toBe('李建国')
  await page.goBack()
  // Giving up the second order must throw away that one alone.
  await answer(page, '放弃')
  // The first form has been through the reload as well, although it lay two pages below at that
  // time. Its customer, taker and price are all compared.
  await expect.poll(() => field('取药人').inputValue()).toBe('王秀兰')
  expect([await field('关联用户').inputValue(), await field('售价(元)').inputValue()]).toEqual(['王秀兰', '12.5'])
})

test('two pharmacists find the wish of somebody without one, and the second learns who has answered it', async () => {
  // The colleague has no phone prepared like the others and signs in by hand on the next line.
  const [customer, quick, slow] = [await phoneOf('newcomer'), await phoneOf('pharmacist'), await openPhone('colleague')]
  await signIn(slow, '13800000022')
  await openPage(customer, 'pages/online-shop/patient/demand/photo')
  await seen(customer).getByLabel('需求描述').fill('进口眼药水')
  await tap(customer, '发送给药师')
  await customer.getByText('提交成功').waitFor()
  // Both pharmacists open the question before either answers it, so both believe the wish is still
  // free.
  for (const page of [quick, slow]) {
    await tap(page, '愿望单')
    await wishesOn(page).filter({ hasText: '进口眼药水' }).getByRole('button', { name: '查看详情' }).click()
    await arrivesAt(page, '愿望单详情')
    await tap(page, '去响应')
  }
  // The slower one has chosen to sell and is already filling in the order when the other one
  // answers.
  await slow.getByRole('radio', { name: '立即销售' }).click()
  await slow.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await seen(slow).getByLabel('取药人').fill('李建国')
  // This answer is final for both, because a wish can be answered once.
  await quick.getByRole('radio', { name: '暂时缺货' }).click()
  await quick.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  // The news interrupts the open form and names who was faster. The slower one hasn't sent
  // anything yet.
  await slow.getByRole('alertdialog').getByText('已由赵明华响应').waitFor()
  await answer(slow)
  await arrivesAt(slow, '愿望单详情')
  await seen(slow).getByText('暂时缺货').waitFor()
  // The details, once shown, hold the other's answer and offer no second one.
  expect(await seen(slow).getByRole('button', { name: '去响应' }).count()).toBe(0)
})

test('a wish whose order was paid and given up reads so on both phones, wherever it is told of', async () => {
  const [customer, pharmacist] = [await phoneOf('patient'), await phoneOf('pharmacist')]
  const offer = {
    deliveryType: 'DELIVERY_MAIL',
    payMethod: 'ONLINE_PAYMENT',
    receiveUserName: '王秀兰',
    receivePhone: '13800000001',
    provinceName: '江苏省',
    addressDetail: '滨江路9号',
    postage: '5',
    dtlList: [{ dimDrugId: 'g18', drugNum: 1, sellPrice: '40.00', shopId: 's1' }],
  }
  await ask(pharmacist, daikexiadan, { cloudUserId: '1001', ...offer } as unknown as AgentOrder)
  // Each side goes to the details by its own list. The pharmacist's page then stays open there
  // while the payment and the refund happen.
  for (const [page, side] of [
    [customer, 'patient'],
    [pharmacist, 'doctor'],
  ] as const) {
    await openPage(page, list(side))
    await openTab(page, '已响应')
    await wishesOn(page).filter({ hasText: '板蓝根' }).getByRole('button', { name: '查看详情' }).click()
  }
  await outside('已支付')
  // The address appearing on the open page is the sign that the payment has reached it.
  await seen(pharmacist).getByText('滨江路9号').waitFor()
  await openPage(customer, 'pages/online-shop/patient/order/list?tabIndex=2')
  await wishesOn(customer).filter({ hasText: '板蓝根' }).getByRole('button', { name: '申请退款' }).click()
  await tap(customer, /退款原因/)
  await customer.getByRole('radio', { name: '买错了' }).click()
  await tap(customer, '提交')
  // The approval has to come before the failure: a refund is first granted and then fails to
  // arrive.
  await outside('退款审核通过')
  await outside('退款失败')

  // This button wasn't needed before the refund. It must have come up on the page that was open
  // all along.
  await tap(pharmacist, '退款详情')
  await seen(pharmacist)
    .getByText(/退款未能到账/)
    .first()
    .waitFor()
  await pharmacist.goBack()
  // Waiting for the new state first makes sure that the zero below is counted on a page that has
  // been drawn.
  await seen(pharmacist).getByText('退款失败').first().waitFor()
  // Neither the old state nor the address may linger, since nothing is to be sent for this order
  // any more.
  expect(
    await seen(pharmacist)
      .getByText(/已支付|滨江路9号/)
      .count(),
  ).toBe(0)
  await openPage(customer, `${list('patient')}?tabIndex=1`)
  await wishesOn(customer).filter({ hasText: '板蓝根' }).getByText('退款失败').waitFor()
  await tap(customer, '咨询药师')
  // The card in the conversation was sent when the order was new, yet it has to tell the latest
  // state too.
  await seen(customer).locator('.card-frame', { hasText: '板蓝根' }).getByText('退款失败').waitFor()
})

test('a parcel goes to the address that was chosen last, and to no third one, whatever became of the payments', async () => {
  const [page, pharmacist] = [await phoneOf('patient'), await phoneOf('pharmacist')]
  const offer = {
    deliveryType: 'DELIVERY_MAIL',
    payMethod: 'ONLINE_PAYMENT',
    receiveUserName: '王秀兰',
    receivePhone: '13900000000',
    provinceCode: '330000',
    provinceName: '浙江省',
    areaCode: '330106',
    areaName: '西湖区',
    addressDetail: '滨江路9号',
    postage: '5',
    dtlList: [{ dimDrugId: 'g33', drugNum: 1, sellPrice: '40.00', shopId: 's1' }],
  }
  await ask(pharmacist, daikexiadan, { cloudUserId: '1001', ...offer } as unknown as AgentOrder)
  // One entry is asked for, and the newest comes first, so this is the wish of the order just
  // placed.
  const [{ id }] = (await ask(page, queryRequireList, { cloudUserId: '', dealState: 'FINISH', pageNo: 1, pageSize: 1 })).dataList!
  await openPage(page, `pages/online-shop/patient/demand/editor?id=${id}`)
  // Pressing pay saves the chosen address with the order before the payment opens. Breaking the
  // payment off therefore leaves an order that is unpaid but changed, and that stored order is
  // returned for comparison.
  const breakOff = async () => {
    await tap(page, '去支付')
    await page
      .getByRole('dialog', { name: /微信支付/ })
      .getByRole('button', { name: '取消', exact: true })
      .click()
    // Notices from earlier rounds may still be on the screen, so the newest is waited for.
    await page.getByText('支付未完成').last().waitFor()
    return orderOf(await ask(page, getRequireInfo, { id }))
  }
  // With nothing chosen, the order keeps the address the pharmacist gave, though it isn't one of
  // those the customer picks below.
  expect(await breakOff()).toMatchObject({ areaName: '西湖区', receivePhone: '13900000000' })
  // The first address comes back in the third round. A page that compared with the first save
  // alone, or skipped an address it had sent before, would leave the parcel with the second one.
  for (const [other, place] of [
    [/建国路66号/, { receiveUserName: '王小明', provinceName: '北京市', areaName: '朝阳区', addressDetail: '建国路66号', receivePhone: '13800000001' }],
    [/人民路128号/, { receiveUserName: '王秀兰', provinceName: '江苏省', areaName: '江阴市', addressDetail: '人民路128号3幢502室' }],
    [/建国路66号/, { receiveUserName: '王小明', provinceName: '北京市', areaName: '朝阳区', addressDetail: '建国路66号' }],
  ] as const) {
    // The pattern fits whichever address stands there at the moment: 滨江路9号 in the first round,
    // then the one chosen in the round before.
    await tap(page, /路\d+号/)
    await arrivesAt(page, '地址管理')
    await tap(page, other)
    await arrivesAt(page, '预约信息确认')
    await seen(page).getByText(other).waitFor()
    // Compares the named fields and lets the rest differ. Name, province, area and street must all
    // have moved together, so no mixture of two addresses passes.
    expect(await breakOff()).toMatchObject(place)
  }
  // Her other phone has sent it somewhere else, and the news of it is lost.
  const other = await phoneOf('patient')
  allowErrors(/ERR_FAILED.*getRequireInfo/)
  // In place before the other phone changes the order, so that this page can't fetch the news and
  // goes on showing the old address.
  await page.route(/getRequireInfo/, route => route.abort())
  const { id: orderId } = orderOf(await ask(other, getRequireInfo, { id }))!
  // The change comes from the same customer's other phone and names an address that this page has
  // never shown.
  await ask(other, updateReserveOrder, { id: orderId, receiveUserName: '王小明', receivePhone: '13800000001', provinceName: '江苏省', addressDetail: '滨江路1号' })
  // The page would pay with an address that is no longer the stored one. The press has to end in a
  // notice and not in a payment.
  await tap(page, '去支付')
  await page.getByText('内容刚刚被更新过').waitFor()
  // With the requests let through again, the page can fetch the order and must show the address
  // from the other phone.
  await page.unroute(/getRequireInfo/)
  await seen(page)
    .getByText(/滨江路1号/)
    .waitFor()
})
