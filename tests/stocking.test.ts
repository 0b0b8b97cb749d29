/*
 * Plays the life of stocking orders on several phones at once: a doctor or representative files
 * them, a shop registers deliveries for them, and either a cancellation or the patient's receipt
 * ends them. Steps under test are taps on a page; `ask` calls the API as the user of the given
 * page, to read what was stored or to act behind another user's back. Locators are looked up anew
 * at each use, so one constant can serve before and after a change of page. Since `count()`
 * doesn't wait, counts that depend on a pending change are polled or follow a wait for something
 * visible.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { confirmOrderBySender, startSend } from '@/features/delivery/api'
import { addPicking, dealSell, getPickingDetail, queryPickingListShopClient, queryPickingListFactoryClient } from '@/features/stocking/api'
import { answer, arrivesAt, ask, backAt, loseAnswer, openPage, openPhone, phoneOf, seen, signIn, tap, unread, useApp } from './app'

useApp()

const firstPage = { pageNo: 1, pageSize: 50 }
/**
 * `hasText` matches parts of a text and a click on several matches throws, so the last visible
 * card is taken.
 */
const drugCard = (page: Page, drug: string) => seen(page).locator('.drug-card:visible', { hasText: drug }).last()
/**
 * Without `exact` an entry such as 片 would also match longer names that contain it.
 */
const choose = (page: Page, question: string, entry: string) => page.getByRole('dialog', { name: question }).getByRole('button', { name: entry, exact: true }).click()

/**
 * Fills the fields one after another in the order given, replacing what they held. The exact label
 * matters: 用量 is also part of 用量单位.
 */
async function write(page: Page, texts: Record<string, string>) {
  for (const [label, text] of Object.entries(texts)) await seen(page).getByLabel(label, { exact: true }).fill(text)
}

test('a doctor writes a stocking order in two goes; the shop registers its delivery as the sale of that patient’s order alone', async () => {
  const [doctor, shop] = [await phoneOf('doctor'), await phoneOf('shop')]
  await openPage(doctor, 'pages/stocking/index')
  await tap(doctor, '添加')
  // Finishing the empty form has to be refused with a request for the address; only then is
  // anything written.
  await tap(doctor, '完成')
  await doctor.getByText('填写送货地址').waitFor()
  await write(doctor, { 送货地址: '澄江市中山东路77号', 诊断: '2型糖尿病' })

  await tap(doctor, /添加患者/)
  await tap(doctor, '添加')
  // This patient is already in the doctor's list, so the form refuses him and stays open with its
  // entries. Cancelling it therefore asks whether to give them up, and afterwards the list must
  // still hold him just once.
  const form = doctor.getByRole('dialog', { name: '新增患者' })
  for (const [label, text] of Object.entries({ 姓名: '蒋文斌', 身份证号: '320101197902260038', 联系电话: '13900001002' })) await form.getByLabel(label).fill(text)
  await form.getByRole('button', { name: '确定' }).click()
  await doctor.getByText('蒋文斌已在您的列表中').waitFor()
  await form.getByRole('button', { name: '取消' }).click()
  await answer(doctor, '放弃')
  await expect.poll(() => form.count()).toBe(0)
  expect(
    await seen(doctor)
      .getByRole('button', { name: /^蒋文斌/ })
      .count(),
  ).toBe(1)
  await tap(doctor, /^蒋文斌/)

  await seen(doctor).getByText('添加药品').click()
  await drugCard(doctor, '二甲双胍片').getByRole('button', { name: /增加/ }).click()
  await drugCard(doctor, '格列美脲片').getByRole('button', { name: /增加/ }).click()
  // The first attempt is refused because a usage is missing. Only 格列美脲片 gets one below, and that
  // is enough for the second attempt to pass.
  await tap(doctor, '完成')
  await doctor.getByText('请填写药品数量与用量用法').waitFor()
  await drugCard(doctor, '格列美脲片').getByText('用法用量：未设置').click()
  await arrivesAt(doctor, '用法用量')
  // Each question opens a dialog that bears its own name, which is how `choose` finds the right
  // one.
  for (const [question, entry] of Object.entries({ 用法: '口服', 频次: '每日一次', 用量单位: '片' })) {
    await seen(doctor).getByText(question, { exact: true }).click()
    await choose(doctor, question, entry)
  }
  await write(doctor, { 用量: '0.5' })
  await tap(doctor, '完成')
  // Who goes back has chosen, too.
  await arrivesAt(doctor, '选择药品')
  await doctor.goBack()
  await seen(doctor).getByText('已添加(2)').waitFor()

  // The app is closed halfway, and started anew.
  await doctor.close()
  // A new page in the same browser context shares cookies and local storage with the closed one.
  // Cutting the hash off the address makes the app start at its entry instead of on the page that
  // was open last.
  const later = await doctor.context().newPage()
  await later.goto(doctor.url().replace(/#.*/, ''))
  await openPage(later, 'pages/stocking/add')
  await seen(later).getByText('格列美脲片').waitFor()
  // The save is made to fail for the page and is then repeated by hand. The shop's list further
  // down shows whether that led to one order or two.
  await loseAnswer(later, /addPicking/)
  await tap(later, '完成')
  // The failure may show as a dialog or as a passing text, so either will do. Only the dialog has
  // to be answered before the button can be tapped again.
  await expect
    .poll(() =>
      later
        .getByRole('alertdialog')
        .or(later.getByText(/网络|失败/))
        .count(),
    )
    .toBeGreaterThan(0)
  if (await later.getByRole('alertdialog').count()) await answer(later)
  await tap(later, '完成')
  await later.getByText('已保存').waitFor()
  // Once the order is saved the draft must be gone: the form opens with no drugs instead of the
  // two chosen before.
  await openPage(later, 'pages/stocking/add')
  await seen(later).getByText('已添加(0)').waitFor()

  const { dataList: orders = [] } = await ask(shop, queryPickingListShopClient, { ...firstPage, keyword: '格列美脲' })
  // `toMatchObject` compares the length of arrays, so a second order left by the repeated save
  // would fail here, as would a third drug. The dose typed as 0.5 has to arrive as a number.
  expect(orders).toMatchObject([
    {
      patientName: '蒋文斌',
      sellFlag: 'INIT',
      createName: '陈志远',
      dtl: [
        { drugName: '二甲双胍片', drugNum: 1 },
        { drugName: '格列美脲片', drugMethod: '口服', dosage: 0.5, price: 36 },
      ],
    },
  ])

  // Nothing of this patient's is left to register; the other patient's delivery is.
  await openPage(shop, `pages/stocking/detail?id=${orders[0].id}`)
  await tap(shop, '登记')
  await seen(shop).getByText('没有找到相关订单').waitFor()
  await shop.goBack()
  await arrivesAt(shop, '备货')
  await shop.goBack()

  await openPage(shop, 'pages/stocking/index')
  await seen(shop).getByRole('article').filter({ hasText: '钱福生' }).getByRole('button').click()
  await tap(shop, '登记')
  await tap(shop, '下一步')
  await shop.getByText('请先选择订单').waitFor()
  await seen(shop)
    .getByRole('checkbox', { name: /钱福生/ })
    .click()
  // Counted after a box was clicked, when the list is surely there. One box in all means that no
  // delivery of somebody else is on offer.
  expect(await seen(shop).getByRole('checkbox').count()).toBe(1)
  await tap(shop, '下一步')
  await tap(shop, '完成(1)')
  await seen(shop).getByText('已登记').waitFor()
  await shop.goBack()
  await seen(shop).getByRole('tab', { name: '已确认' }).click()
  await seen(shop).getByRole('tabpanel', { name: '已确认' }).getByText('钱福生').waitFor()

  // It is sold once the patient has signed for it.
  const { dataList: [registered] = [] } = await ask(shop, queryPickingListShopClient, { ...firstPage, keyword: '钱福生' })
  // Takes the delivery that was registered by taps above; if the list were missing or empty, the
  // destructuring would throw here.
  const [{ id }] = registered.sellOrderMstList!
  await ask(shop, startSend, { id })
  // Sending alone changes nothing yet: the order stays DEAL with a sum of 0.00. Only the confirmed
  // receipt makes it SELLED, and the pattern asks for a digit other than zero, which 0.00 doesn't
  // have.
  expect(await ask(shop, getPickingDetail, { id: registered.id })).toMatchObject({ sellFlag: 'DEAL', sellSumPrice: '0.00' })
  await ask(shop, confirmOrderBySender, { id })
  await expect.poll(() => ask(shop, getPickingDetail, { id: registered.id })).toMatchObject({ sellFlag: 'SELLED', sellSumPrice: expect.stringMatching(/[1-9]/) })
})

test('a representative files an order among the doctors of a shop, copies it and takes it back with a reason', async () => {
  const seller = await phoneOf('seller')
  await openPage(seller, 'pages/stocking/index')
  await seen(seller).getByRole('article').filter({ hasText: '冯桂英' }).getByRole('button').click()
  await seen(seller).getByText('患者已在医院取药').waitFor()
  await tap(seller, '再发一单')
  // The copy keeps its patient but gets another doctor in three taps: the present name, a shop,
  // and a name listed there. The search at the end of the test finds the order by that new name.
  await tap(seller, /陈志远/)
  await tap(seller, /滨江店/)
  await tap(seller, /马建平/)
  await seen(seller).getByText('澄江大学附属医院').waitFor()
  await tap(seller, '完成')
  await arrivesAt(seller, '备货')
  await seller.goBack()
  // The new one stands above the old.
  const filed = seen(seller).getByRole('article').filter({ hasText: '冯桂英' })
  await expect.poll(() => filed.count()).toBe(2)
  await filed.first().getByRole('button').click()

  // Two taps in a row change nothing.
  const star = seen(seller).getByRole('button', { name: /收藏/ })
  // Three taps in all: the pair cancels itself out and the last one counts, so the order ends up
  // as a favourite.
  await star.dblclick()
  await star.click()
  await seller.getByText('已收藏').waitFor()

  await tap(seller, '取消')
  const reason = seen(seller).getByRole('textbox')
  // Blanks alone don't count as a reason, so the same prompt has to appear as for an empty field.
  await reason.fill('  ')
  await tap(seller, '完成')
  await seller.getByText('填写取消原因').waitFor()
  await reason.fill('患者改用其他药品')
  await tap(seller, '完成')
  await seen(seller).getByRole('tab', { name: '已取消' }).click()
  await expect.poll(() => seen(seller).getByRole('tabpanel', { name: '已取消' }).getByRole('article').count()).toBe(2)

  await seen(seller).getByRole('tab', { name: '全部' }).click()
  await tap(seller, '筛选')
  const filter = seller.getByRole('dialog', { name: '筛选' })
  await filter.getByRole('button', { name: '今天' }).click()
  await filter.getByRole('button', { name: '确认' }).click()
  // The order filed a moment ago falls within today, so a count of one means that it alone passes
  // the filter and the older one doesn't.
  await expect.poll(() => seen(seller).getByRole('tabpanel', { name: '全部' }).getByRole('article').count()).toBe(1)

  await tap(seller, '搜索')
  await seen(seller).getByRole('textbox').fill('马建平')
  await seller.keyboard.press('Enter')
  await expect.poll(() => seen(seller).getByRole('article').count()).toBe(1)
})

test('nobody reads or files orders that are not theirs', async () => {
  const [seller, other] = [await phoneOf('seller'), await phoneOf('secondDoctor')]
  const { dataList = [] } = await ask(seller, queryPickingListFactoryClient, firstPage)
  const order = dataList.find(({ doctorName }) => doctorName === '陈志远')!
  // Somebody else's order is answered as one that doesn't exist, so the refusal doesn't reveal
  // that there is one.
  await expect(ask(other, getPickingDetail, { id: order.id })).rejects.toThrow('备货单不存在')
  const line = { dimDrugId: 'g01', drugNum: 1, drugMethod: '口服', dosage: 1, dosageUnit: '片', frequency: '每日一次', price: 0.01 }
  // `as const` keeps dataFrom a literal but also makes `dtl` a read-only tuple, so both calls
  // below replace it with an ordinary array.
  const filed = {
    dataFrom: '1',
    doctorId: '2005',
    patientAddress: '滨江大道9号',
    diagnosisName: '高血压',
    history: '',
    allergy: '',
    remarks: '',
    totalPrice: 0,
    dtl: [line],
    ...unread,
  } as const
  // Two different refusals: without a patient the order asks for one, and with the patient of
  // another doctor's order it says that there is no such patient.
  await expect(ask(other, addPicking, { ...filed, dtl: [line] })).rejects.toThrow('请选择患者')
  await expect(ask(other, addPicking, { ...filed, dtl: [line], patientId: order.patientId })).rejects.toThrow('患者不存在')
})

test('a shop that prepares the drugs of an order learns at once that the doctor has cancelled it', async () => {
  // The manager gets a separate phone and signs in by hand, to watch the waiting orders of the
  // shop while the clerk is busy with one of them.
  const [doctor, shop, manager] = [await phoneOf('doctor'), await phoneOf('shop'), await openPhone('manager-of-shop')]
  await signIn(manager, '13800000033')
  const { dataList: orders = [] } = await ask(shop, queryPickingListShopClient, firstPage)
  const { id } = orders.find(({ sellFlag, doctorId }) => sellFlag === 'INIT' && doctorId === '2001')!
  await openPage(shop, `pages/stocking/detail?id=${id}`)
  await tap(shop, '登记')
  await arrivesAt(shop, '登记配送订单')
  const waiting = manager.getByRole('region', { name: '备货订单' }).getByText('待确认')
  // The first entry is awaited before counting, or `before` could be 0 from a list still loading
  // and the final `before - 1` could never be reached.
  await waiting.first().waitFor()
  const before = await waiting.count()

  await openPage(doctor, `pages/stocking/detail?id=${id}`)
  await tap(doctor, '取消')
  await seen(doctor).getByRole('textbox').fill('患者换药，勿发')
  await tap(doctor, '完成')
  // The clerk has tapped nothing since opening the registration page: the news and the doctor's
  // reason must come by themselves, and answering them leads back to the order.
  await shop.getByRole('alertdialog').getByText('患者换药，勿发').waitFor()
  await answer(shop)
  await arrivesAt(shop, '备货')
  await seen(shop).getByText('已取消').first().waitFor()
  await expect.poll(() => waiting.count()).toBe(before - 1)
})

test('of two clerks who register an order, the second learns who was faster', async () => {
  const [shop, manager] = [await phoneOf('shop'), await openPhone('manager-of-shop')]
  await signIn(manager, '13800000033')
  const { dataList: orders = [] } = await ask(shop, queryPickingListShopClient, { ...firstPage, keyword: '王秀兰' })
  const { id } = orders.find(({ sellFlag }) => sellFlag === 'INIT')!
  await openPage(manager, `pages/stocking/detail?id=${id}`)
  await tap(manager, '登记')
  await seen(manager).getByRole('checkbox').first().click()
  await tap(manager, '下一步')
  // The manager has to stand at the last step, with one delivery chosen, before the other clerk
  // registers it; otherwise the test wouldn't show what happens to work already begun.
  await seen(manager).getByText('完成(1)').waitFor()
  // Registered through the API as the shop's user, whose name the manager then reads in the
  // dialog.
  await ask(shop, dealSell, { ...unread, pickingOrderId: id, sellOrderId: ['PS20261000'] })
  await manager.getByRole('alertdialog').getByText('刘芳已登记配送订单').waitFor()
  await answer(manager)
  await arrivesAt(manager, '备货')
  await seen(manager).getByText('已确认').first().waitFor()
})

test('what is written for one patient is there again after the order for the next was filed', async () => {
  const doctor = await phoneOf('doctor')
  const remarks = seen(doctor).getByLabel('备注')
  async function turnTo(name: RegExp) {
    // The same entry has two faces: 添加患者 while nobody is chosen, and the chosen patient's details
    // with 身份证号 afterwards. The pattern covers both, so `turnTo` works for the first choice and
    // for a change.
    await tap(doctor, /添加患者|身份证号/)
    await arrivesAt(doctor, '选择患者')
    await tap(doctor, name)
    await arrivesAt(doctor, '添加备货通知')
  }
  await openPage(doctor, 'pages/stocking/add')
  await turnTo(/^李建国/)
  await remarks.fill('下午三点后送')
  await turnTo(/^蒋文斌/)
  // The remark belongs to the patient before, so turning to the next one has to show an empty
  // field, not carry it over.
  expect(await remarks.inputValue()).toBe('')
  await write(doctor, { 送货地址: '中山东路77号', 诊断: '2型糖尿病' })
  await tap(doctor, /添加药品/)
  await tap(doctor, '增加二甲双胍片数量')
  await doctor.goBack()
  await arrivesAt(doctor, '添加备货通知')
  await tap(doctor, '完成')
  await doctor.getByText('已保存').waitFor()
  await backAt(doctor, 0)
  await openPage(doctor, 'pages/stocking/add')
  await turnTo(/^李建国/)
  // Filing the order for 蒋文斌 may clear only his draft. The remark for 李建国 was never filed, so it
  // must return with him, even on a form opened anew.
  await expect.poll(() => remarks.inputValue()).toBe('下午三点后送')
})
