/*
 * Takes orders from the checkout through payment to the prescription, with buyers and pharmacists
 * on phones of their own and one server behind them. The screens are tapped where their behaviour
 * matters, and `ask` prepares or checks the records. `outside` presses buttons on the server's own
 * page: 切换 turns the partner hospital on or off for everybody, so a test that needs the hospital
 * presses it at the start and again at the end, and those without it rely on that. Orders and
 * records also stay from one test to the next.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { editMailAddress, queryMailAddressList } from '@/features/addresses/api'
import { addOrEditUserPatient, getUserPatientInfo } from '@/features/persons/api'
import { applyDivuduInquiry, getDivuduInquiryPresc, makeUpOrderPrescription, orderPrescription, queryOrderListOfUser } from '@/features/shopOrders/api'
import { waitsFor } from '@/features/shopOrders/records'
import { queryRequireList } from '@/features/wishes/api'
import { orderOf } from '@/features/wishes/records'
import { allowErrors, answer, arrivesAt, ask, backAt, expectErrors, fetchHere, loseAnswer, openPage, outside, phoneOf, pickPictures, seen, tap, unread, useApp } from './app'

// How customers of the online shop buy drugs, and who is told of those that need a prescription.

useApp()

const CHECKOUT = 'pages/online-shop/patient/order/index'
/**
 * A valid number of a small boy: the weighted sum is 113, 113 mod 11 is 3, which calls for the
 * final 9, and the 17th digit is odd. His age makes the inquiry ask for a weight.
 */
const CHILD = '110101202003151019'
/**
 * Reads a single page of 50. Counting before and after a purchase works only below that number,
 * and taking the first entry relies on the newest order coming first.
 */
const ordersOf = async (page: Page, dealState: string) => (await ask(page, queryOrderListOfUser, { current: 1, size: 50, dealState })).records!
const sums = (page: Page) => seen(page).locator('dd').allInnerTexts()

/** Ends the payment in the payment app. */
const payApp = (page: Page, choice: '支付' | '支付失败') => page.getByRole('dialog').getByRole('button', { name: choice, exact: true }).click()

test('a drug is ordered once, for the freight of the address and the number that are shown', async () => {
  // `openPhone` joins the message and the address in one text, so the pattern forgives only lost
  // requests for the freight. How many of them fail before the route is removed depends on timing.
  allowErrors(/ERR_FAILED.*freight/)
  const page = await phoneOf('patient')
  const before = await ordersOf(page, 'WAIT_PAY')
  // The price in the address has no say: 16.80 is shown and not 0.01, and with 6.00 of freight it
  // makes 22.80.
  await openPage(page, `${CHECKOUT}?id=g15&price=0.01`)
  await expect.poll(() => sums(page)).toEqual(['送货邮寄', '¥16.80', '¥6.00', '合计：¥22.80'])

  const buy = seen(page).getByRole('button', { name: '立即支付' })
  await page.route(/logistics\/freight/, route => route.abort())
  await tap(page, '增加数量')
  await seen(page).getByText('请求失败，点此重试').waitFor()
  // Without a known freight there is no total to agree to, so nothing can be bought.
  expect(await buy.isDisabled()).toBe(true)
  await page.unroute(/logistics\/freight/)
  // Nothing is tapped here: once requests get through again, the page finds the freight by itself.
  // Two pieces make 33.60, and with 6.00 that is 39.60.
  await expect.poll(() => sums(page)).toContain('合计：¥39.60')
  await seen(page).getByRole('spinbutton').fill('5')
  await seen(page).getByRole('spinbutton').blur()
  await expect.poll(() => sums(page)).toEqual(['送货邮寄', '¥84.00', '¥6.00', '合计：¥90.00'])

  await seen(page).getByText('人民路128号').click()
  await arrivesAt(page, '地址管理')
  await tap(page, /建国路66号/)
  await arrivesAt(page, '订单确认')
  // Five pieces are 84.00, and the freight to this address is 10.00 instead of 6.00.
  await expect.poll(() => sums(page)).toContain('合计：¥94.00')

  // Another phone of the family corrects the address meanwhile: nobody sends a parcel to one that they haven't seen.
  const { dataList: known } = await ask(page, queryMailAddressList, { cloudUserId: '1001', pageNo: 1, pageSize: 10 })
  const away = known!.find(({ addressDetail }) => addressDetail === '建国路66号')!
  // Goes to the server directly, past the open form, which still shows the old text when the
  // button is tapped.
  await ask(page, editMailAddress, { ...away, addressDetail: '建国路66号2单元' })
  await buy.click()
  await page.getByText('收货地址刚刚被更新过').waitFor()
  await seen(page).getByText(/2单元/).waitFor()

  await page.reload()
  // Number and address survive the reload; with the defaults the total would be 22.80 again.
  await expect.poll(() => sums(page)).toContain('合计：¥94.00')
  await loseAnswer(page, /reserve\/checkout/)
  await buy.click()
  await page.getByText('请求失败').waitFor()
  await expectErrors(/ERR_FAILED/)
  await page.reload()
  await expect.poll(() => sums(page)).toContain('合计：¥94.00')
  // The checkout whose answer was lost has already reached the server, and this adds two quick
  // taps. Together they may make only one more unpaid order, as the count below proves.
  await buy.dblclick()
  await payApp(page, '支付失败')
  await page.getByText('支付未完成').waitFor()
  await arrivesAt(page, '全部订单')
  // Only the list of orders lies above the tabs, so a step back can't lead into the checkout that
  // is done.
  await backAt(page, 1)
  const unpaid = await ordersOf(page, 'WAIT_PAY')
  expect(unpaid).toHaveLength(before.length + 1)
  expect(unpaid[0]).toMatchObject({ receipts: 94, drugNum: 5, receiveUserName: '王小明' })

  await page.goBack()
  await openPage(page, `${CHECKOUT}?id=g16`)
  await expect.poll(() => buy.isEnabled()).toBe(true)
  await buy.click()
  // Loses the answer to the payment itself. The phone must still report success, and the order
  // must be recorded as paid.
  await loseAnswer(page, /weixin\/pay/)
  await payApp(page, '支付')
  await page.getByText('支付成功！').waitFor()
  await expectErrors(/ERR_FAILED/)
  await arrivesAt(page, '订单详情')
  expect((await ordersOf(page, 'WAIT_SHIP'))[0]).toMatchObject({ payState: 'FINISH_PAYMENT', drugNum: 1 })
})

/** Buys a drug and pays it; answers the order. */
async function buyPrescribed(page: Page) {
  // The account needs an address, or there is no freight and the button stays disabled. After the
  // payment the phone goes on by itself, to 问诊开方 with the partner hospital and to 订单详情 without it,
  // so callers wait for the page that they expect.
  await openPage(page, `${CHECKOUT}?id=g01`)
  await arrivesAt(page, '预约单确认')
  await expect.poll(() => seen(page).getByRole('button', { name: '立即支付' }).isEnabled()).toBe(true)
  await tap(page, '立即支付')
  await payApp(page, '支付')
  await page.getByText('支付成功！').waitFor()
  return (await ordersOf(page, 'WAIT_SHIP'))[0]
}

test('what the partner hospital refuses to prescribe, the pharmacist settles', async () => {
  const [page, pharmacist] = [await phoneOf('patient'), await phoneOf('pharmacist')]
  await outside('切换')
  const { id } = (await ordersOf(page, 'WAIT_SHIP')).find(order => waitsFor(order, true) === 'user')!
  const healthy = { liverType: '0', renalType: '0', amhtype: '0', pmhtype: '0', fmhtype: '0', nurseType: '0' }
  const taker = { name: '王桂兰', idcard: '110101194912310024', phoneNo: '13800000001', diseaseInfos: [{ diseaseId: '1', diseaseName: '2型糖尿病' }] }
  await openPage(page, 'pages/online-shop/patient/order/list?tabIndex=2')
  await seen(page).getByRole('button', { name: '问诊开方' }).first().waitFor()
  await openPage(page, `pages/online-shop/patient/order/orderDetail?reserveId=${id}`)
  const prompt = page.getByRole('dialog', { name: '请补充用药人信息' })
  await prompt.waitFor()
  // Sent past the open dialog, as if from another phone. The dialog must close by itself, since
  // its question is answered.
  await ask(page, applyDivuduInquiry, { outOrderId: id, ...taker, ...healthy } as never)
  await prompt.waitFor({ state: 'detached' })
  await seen(page).getByText('处方开具中').waitFor()
  await outside('不予开方')
  await seen(page).getByText('处方开具失败').waitFor()
  // The refusal must not lose the name: the order still tells for whom the drugs were meant.
  expect(
    (await ordersOf(page, 'WAIT_SHIP')).find(order => order.id === id),
    'whose drugs are given up',
  ).toMatchObject({ patientName: taker.name })

  await openPage(pharmacist, `pages/online-shop/doctor/demand/orderDetail?reserveId=${id}`)
  await tap(pharmacist, '完善信息')
  for (const [label, text] of Object.entries({ 真实姓名: taker.name, 身份证号: taker.idcard, 联系电话: taker.phoneNo, 诊断: '2型糖尿病' }))
    await seen(pharmacist).getByLabel(label).fill(text)
  await seen(pharmacist).getByRole('checkbox').click()
  await tap(pharmacist, '完成')
  await arrivesAt(pharmacist, '订单详情')
  // The buyer's phone has stayed on the order and is told of the pharmacist's work without a
  // reload.
  await seen(page).getByText('处方开具失败').waitFor({ state: 'detached' })
  await outside('切换')
})

test('what it refuses to somebody without a pharmacist is before all of them at once, with whom the buyer has named; one settles it', async () => {
  await outside('切换')
  const [customer, quick, slow] = [await phoneOf('newcomer'), await phoneOf('pharmacist'), await phoneOf('colleague')]
  const place = { provinceCode: '320000', provinceName: '江苏省', cityCode: '320200', cityName: '无锡市', areaCode: '320281', areaName: '江阴市', addressDetail: '滨江路1号' }
  // This account starts without an address, and `buyPrescribed` can't get to a freight without
  // one.
  await ask(customer, editMailAddress, { cloudUserId: '1002', receiveUserName: '李建国', receivePhone: '13800000002', defaultFlag: '1', ...place })
  const { id } = await buyPrescribed(customer)
  // Both lists are open before the hospital refuses, so the button 完善信息 has to appear on them
  // without a reload.
  for (const page of [quick, slow]) {
    await tap(page, '订单管理')
    await arrivesAt(page, '订单管理')
  }
  const taker = { name: '李建国', idcard: '320101196005180017', phoneNo: '13800000002', diseaseInfos: [{ diseaseId: '1', diseaseName: '2型糖尿病' }] }
  const healthy = { liverType: '0', renalType: '0', amhtype: '0', pmhtype: '0', fmhtype: '0', nurseType: '0' }
  await ask(customer, applyDivuduInquiry, { outOrderId: id, ...taker, ...healthy } as never)
  await outside('不予开方')
  // Both open the form before either finishes, so that the slower one is overtaken while filling
  // it in. The number that the buyer gave is there already.
  for (const page of [quick, slow]) {
    await tap(page, '完善信息')
    await expect.poll(() => seen(page).getByLabel('身份证号').inputValue()).toBe(taker.idcard)
  }
  await seen(quick).getByRole('checkbox').click()
  await tap(quick, '完成')
  await slow.getByText('赵明华已处理该订单').waitFor()
  await arrivesAt(slow, '订单管理')
  expect(await seen(slow).getByRole('button', { name: '完善信息' }).count()).toBe(0)
  await outside('切换')
})

test('the partner hospital prescribes a drug for the person who takes it', async () => {
  await outside('切换')
  const page = await phoneOf('patient')
  const { id } = await buyPrescribed(page)
  await arrivesAt(page, '问诊开方')
  const told = { ...unread, reserveOrderId: id, username: '王小明', idCard: CHILD, contactPhone: '13800000001', diagnosis: '2型糖尿病', cloudImgAttachmentROList: [] }
  // While the hospital is in charge, the server refuses a prescription that is told without it,
  // even when asked directly. `ask` turns the refusal into an error with the server's message.
  await expect(ask(page, makeUpOrderPrescription, told), 'past the hospital').rejects.toThrow('合作医院')
  await tap(page, '2型糖尿病')
  // Her own record tells what she can't bear. Turned to no and back, the words are still there; what was only looked at doesn't count.
  const sheet = page.getByRole('dialog', { name: '疾病史' })
  // 有 and 无 occur under several questions, so the answer is looked up within the group of its own
  // question.
  const answerIn = (question: string, text: string) => sheet.getByRole('radiogroup', { name: question }).getByText(text, { exact: true }).click()
  const allergy = sheet.getByPlaceholder('请填写过敏的药物、食物等')
  await seen(page).getByText('其他病史').click()
  expect(await allergy.inputValue()).toBe('青霉素过敏')
  await answerIn('过敏史', '无')
  await answerIn('过敏史', '有')
  expect(await allergy.inputValue()).toBe('青霉素过敏')
  await answerIn('过敏史', '无')
  // Leaving the sheet with a changed answer asks first. After 放弃 the change is gone, and the
  // record's allergy shows again.
  await sheet.getByRole('button', { name: '取消' }).click()
  await answer(page, '放弃')
  await seen(page).getByText('其他病史').click()
  expect(await allergy.inputValue()).toBe('青霉素过敏')
  // The sheet doesn't close while a question is open. Two are still unanswered here, the family's
  // history and pregnancy or nursing, and with both it passes.
  await sheet.getByRole('button', { name: '确认' }).click()
  await page.getByText('请选择家族病史').waitFor()
  await answerIn('家族病史', '无')
  await answerIn('妊娠哺乳', '无')
  await sheet.getByRole('button', { name: '确认' }).click()
  await seen(page).getByText('有疾病史').waitFor()

  // A small child, for whom the list is read anew, and nobody has confirmed anything.
  await seen(page)
    .getByRole('checkbox', { name: /使用过订单中的药品.*二甲双胍片/ })
    .click()
  // Only the next request fails, so the tap on the retry below gets the real list. The route has
  // to stand before the child's number is filled in, since that starts the reading.
  await page.route(/queryDivuduDiagnoseList/, route => route.abort(), { times: 1 })
  await seen(page).getByLabel('身份证').fill(CHILD)
  await seen(page).getByLabel('身份证').blur()
  await seen(page).getByText('请求失败，点此重试').click()
  await expectErrors(/ERR_FAILED/)
  await seen(page).getByRole('checkbox').click()
  await tap(page, '免费开方')
  await page.getByText('请填写体重').waitFor()
  await seen(page).getByLabel('体重').fill('22')
  // Of the child nobody has told anything.
  await seen(page).getByText('正在读取…').waitFor({ state: 'detached' })
  // The history confirmed above belonged to another person. With a new identity number it no
  // longer counts, and the inquiry is held back until this one's is told.
  await tap(page, '免费开方')
  await page.getByText('请填写其他病史').waitFor()
  await seen(page).getByText('其他病史').click()
  for (const organ of ['肝功能', '肾功能']) await answerIn(organ, '正常')
  for (const question of ['既往病史', '家族病史']) await answerIn(question, '无')
  // Pregnancy isn't answered for a boy, and the sheet accepts that. An allergy that is answered
  // with 有 does need words.
  await answerIn('过敏史', '有')
  await sheet.getByRole('button', { name: '确认' }).click()
  await page.getByText('请描述过敏史').waitFor()
  await allergy.fill('花生过敏')
  await sheet.getByRole('button', { name: '确认' }).click()
  // Listens before the tap, so that the request can't be gone already.
  const sent = page.waitForRequest(/applyDivuduInquiry/)
  await tap(page, '免费开方')
  expect((await sent).postDataJSON().param).toMatchObject({
    idcard: CHILD,
    weight: '22',
    amhtype: '1',
    amh: '花生过敏',
    liverType: '0',
    formerHealth: { allergies: { has: '' }, liver: { has: '' } },
    diseaseInfos: [{ diseaseName: '2型糖尿病' }],
  })
  await page.frameLocator('iframe').getByText('医生开具处方').click()
  await page.frameLocator('iframe').getByText('处方已开具').waitFor()
  await page.goBack()
  await arrivesAt(page, '订单详情')
  const { imgPrescUrl = '' } = (await ask(page, getDivuduInquiryPresc, { reserveOrderMstId: id })) ?? {}
  // Fetches within the page, so the request carries the session of that phone. The same address
  // gives the buyer the prescription and another user nothing but a 404, which is then dropped
  // from the errors.
  const look = (phone: Page) => phone.evaluate(async address => (await fetch(address)).text(), imgPrescUrl)
  expect(await look(page)).toContain('花生过敏')
  expect(await look(await phoneOf('newcomer')), 'by its address alone').toBe('')
  await expectErrors(/404/)
  await outside('切换')
})

test('what another phone tells while an inquiry is filled in reaches the hospital’s doctor, and stays', async () => {
  await outside('切换')
  const page = await phoneOf('patient')
  const own = () => ask(page, getUserPatientInfo, { id: 'up1' })
  const { patientAllergy } = await own()
  // Reads the record anew before each change and sends it back whole, so only the allergy differs.
  // The first value is kept above and restored at the end for the tests that follow.
  const tell = async (allergy?: string) => ask(page, addOrEditUserPatient, { ...(await own()), patientAllergy: allergy })
  await tell('无')
  await buyPrescribed(page)
  await arrivesAt(page, '问诊开方')
  await tap(page, '2型糖尿病')
  await seen(page).getByText('其他病史').click()
  await page.getByRole('button', { name: '其余均正常或无' }).click()
  await page.getByRole('dialog', { name: '疾病史' }).getByRole('button', { name: '确认' }).click()
  await seen(page).getByRole('checkbox').click()
  // The history on the form is confirmed by now and says that there is no allergy. The doctor must
  // read the newer word, and sending the inquiry must not write the older one back into the
  // record.
  await tell('海鲜过敏')
  await tap(page, '免费开方')
  await page.frameLocator('iframe').getByText('过敏史：海鲜过敏').waitFor()
  expect(await own()).toMatchObject({ patientAllergy: '海鲜过敏' })
  await tell(patientAllergy)
  await outside('切换')
})

test('without the hospital the buyer tells who takes the drug, and the pharmacist may correct it', async () => {
  const page = await phoneOf('patient')
  const { id } = await buyPrescribed(page)
  await arrivesAt(page, '订单详情')
  await openPage(page, `pages/online-shop/patient/order/prescription?orderId=${id}`)
  // The phone number is filled in by the page itself. Waiting for it keeps the page's own filling
  // from coming after what is typed below.
  await expect.poll(() => seen(page).getByLabel('联系电话').inputValue()).toBe('13800000001')
  await seen(page).getByLabel('真实姓名').fill('王小明')
  await seen(page).getByLabel('诊断').fill('1型糖尿病')
  await seen(page)
    .getByRole('checkbox', { name: /服用过该药.*二甲双胍片/ })
    .click()
  await tap(page, '上传处方图片')
  await pickPictures(page, 'public/static/seed/team-01.png')
  await seen(page).getByRole('button', { name: '查看第1张图片' }).waitFor()
  await seen(page).getByLabel('身份证号').fill('../../reserve')
  await tap(page, '完成')
  // Either wording will do, as long as text that is no identity number isn't accepted.
  await page.getByText(/请(正确填写|输入正确的)身份证号/).waitFor()
  await seen(page).getByLabel('身份证号').fill(CHILD)
  await tap(page, '完成')
  await page.getByText('提交成功').waitFor()
  await arrivesAt(page, '订单详情')
  await seen(page).getByRole('region', { name: '用药人' }).getByText('王小明').waitFor()
  // A family may have ordered the same twice, and gives up the one that it means.
  await openPage(page, 'pages/online-shop/patient/order/list?tabIndex=2')
  await seen(page).locator('article', { hasText: '王小明' }).last().getByRole('button', { name: '申请退款' }).click()
  await arrivesAt(page, '申请退款')
  // The refund is only opened and never sent, because the pharmacist needs the same order below.
  await seen(page).getByText('王小明').waitFor()

  const pharmacist = await phoneOf('pharmacist')
  await openPage(pharmacist, `pages/online-shop/doctor/demand/orderDetail?reserveId=${id}`)
  await seen(pharmacist).getByRole('region', { name: '用药人' }).getByRole('button', { name: '处方第1张图片' }).waitFor()
  await openPage(pharmacist, `pages/online-shop/doctor/demand/prescription?orderId=${id}`)
  // Sex and age are worked out from the identity number: the odd 17th digit makes 男. The age is
  // left open, as it grows with the years.
  await seen(pharmacist)
    .getByText(/^男 \d+岁$/)
    .waitFor()
  await seen(pharmacist).getByLabel('诊断').fill('2型糖尿病')
  await seen(pharmacist).getByRole('checkbox').click()
  await tap(pharmacist, '完成')
  await pharmacist.getByText('提交成功').waitFor()
  // The pharmacist's correction replaces the buyer's 1型糖尿病, while name and number stay as the
  // buyer told them.
  expect(await ask(page, orderPrescription, { orderId: id })).toMatchObject({ username: '王小明', idCard: CHILD, diagnosis: '2型糖尿病' })
  // Who only reads it has nothing to send.
  await openPage(pharmacist, `pages/online-shop/doctor/demand/prescription?orderId=${id}&isWrite=0`)
  // Waits until the form is filled, since `count` doesn't wait and would also find no button on a
  // page that is still loading.
  await expect.poll(() => seen(pharmacist).getByLabel('诊断').inputValue()).toBe('2型糖尿病')
  expect(await seen(pharmacist).getByRole('button', { name: '完成' }).count()).toBe(0)
})

test('an order that a pharmacist prepared is paid, if need be at the second try', async () => {
  const page = await phoneOf('patient')
  const { dataList } = await ask(page, queryRequireList, { pageNo: 1, pageSize: 20, cloudUserId: '', dealState: 'FINISH' })
  // Needs a wish that a pharmacist has finished and whose order still waits for its money.
  const wish = dataList!.find(wish => orderOf(wish)?.dealState === 'WAIT_PAY')!
  await openPage(page, `pages/online-shop/patient/pay/index?payMstId=${orderOf(wish)!.payOrderId}&reqId=${wish.id}`)
  await tap(page, '立即支付')
  await payApp(page, '支付失败')
  await seen(page).getByText('支付失败').waitFor()
  await tap(page, '去支付')
  await tap(page, '立即支付')
  // What was sought and also sells well is recommended once.
  await page.route(/getRecoDrugInfo/, async route => {
    const reply = await (await fetchHere(route)).json()
    // Makes both lists the same, so that every drug in them arrives twice. The route stands before
    // the payment, because the page that follows it asks for the recommendations.
    reply.data.recoDrugSearch = reply.data.recoDrugHot
    await route.fulfill({ json: reply })
  })
  await payApp(page, '支付')
  await seen(page).getByText('实付¥82.00').waitFor()
  const recommended = seen(page).locator('.drug-tile .two-lines')
  await recommended.first().waitFor()
  const names = await recommended.allInnerTexts()
  // A `Set` keeps the first of equal names in their order, so the two lists are equal only if no
  // name is shown twice.
  expect(names).toEqual([...new Set(names)])
  await tap(page, '查看订单')
  await arrivesAt(page, '愿望单详情')
})
