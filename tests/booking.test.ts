/*
 * Plays the booking of advised drugs through to payment: delivery by mail or at a shop, answers
 * that get lost or come late, and the details of whoever takes the drugs. Taps and waits show what
 * the user meets, while `ask` calls the server in the name of the same phone to prepare an order
 * or to check what was recorded. The tests share one server and run in order, so what one books,
 * pays or changes is there for the next. A test that provokes page errors has to drop them with
 * `expectErrors`, or the file fails at its end.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { getDiagDrugOrderDetail, getDiagDrugOrderDetailByDiagId, queryDiagDrugOrderList, queryShopListByPresc, saveDiagDrugOrderAddress } from '@/features/advisedDrugs/api'
import { queryNormalSvcDiagDrugList, saveDiagDrugOrder, saveNormalSvcDiagDrug, type NewAdvice } from '@/features/advice/api'
import { queryUserPatientInfoList } from '@/features/persons/api'
import { answer, arrivesAt, ask, expectErrors, fetchHere, holdAnswer, loseAnswer, openPage, outside, phoneOf, seen, tap, unread, useApp } from './app'

useApp()

/**
 * The sheet is found by its dialog name on the whole page, not within `seen`. Unlike in `tap`, a
 * string needs to match only a part of the button's name, so 东湖店 finds a shop whose label says
 * more.
 */
const inSheet = (page: Page, name: string | RegExp) => page.getByRole('dialog', { name: '配送方式' }).getByRole('button', { name }).first().click()
const total = (page: Page) => seen(page).locator('.pay-bar').innerText()
/**
 * Tests below take the first entry right after a doctor has advised something, so they rely on the
 * newest order coming first.
 */
const ordersOf = async (page: Page) => (await ask(page, queryDiagDrugOrderList, { buyerUserId: '', pageNo: 1, pageSize: 0 })).dataList!
/**
 * The cast skips the type check, so the compiler won't point here when `NewAdvice` gains a
 * required field. Callers spread `unread` over it.
 */
const adviceOf = (drugId: string) => {
  const dtList = [{ drugId, drugNum: 1, drugMethod: '口服', dosage: 1, dosageUnit: '片', frequency: '每日一次' }]
  return { doctorId: '2001', diagnosisName: '高血压', svcFee: 0, ihospUserPatientId: 'up1', dtList } as unknown as NewAdvice
}

// `loseAnswer` lets the server do its work and drops only the reply. Booking and payment are
// therefore already known there when the phone believes that they failed, and a repetition must
// not count twice.
test('advised drugs are sent to the chosen address and paid once, though answers get lost', async () => {
  const page = await phoneOf('patient')
  // Booking completes an order that the advice has already created, so the number of orders at the
  // end must equal this one.
  const known = (await ordersOf(page)).length
  await page.getByRole('button', { name: '消息' }).click()
  await seen(page).locator('.conversation-row', { hasText: '陈志远' }).click()
  await seen(page).locator('.card-frame', { hasText: '用药建议' }).getByRole('button', { name: '查看详情' }).click()
  await tap(page, '预约药品')
  await arrivesAt(page, '填写预约单')
  await tap(page, /配送方式/)
  await inSheet(page, '确定')
  await seen(page).getByText('活动期间包邮 ¥0.00').waitFor()
  await tap(page, /人民路128号/)
  await tap(page, /^北京.*建国路66号/)
  // The second address costs 8.00 where the first was free of freight. The total of 73.60 includes
  // it, which leaves 65.60 for the rest, and the record at the end must show the same 73.6 and 8.
  await seen(page).getByText('¥8.00').waitFor()
  expect(await total(page)).toContain('73.60')

  await loseAnswer(page, /saveDiagDrugOrderAddress/)
  await tap(page, '提交预约单')
  // The order is booked, and asks for nothing but the money.
  await loseAnswer(page, /payOrder/)
  // The former failure may still be told.
  await Promise.all([page.waitForEvent('requestfailed', request => request.url().endsWith('payOrder')), tap(page, '立即支付')])
  await page.getByText('请求失败').last().waitFor()
  // Aborted requests are logged by the browser as ERR_FAILED. Without this line they would still
  // be in `errors` when `afterAll` expects none.
  await expectErrors(/ERR_FAILED/)
  await tap(page, '立即支付')
  await page.getByRole('button', { name: '支付失败' }).click()
  await seen(page).getByText('应付¥73.60').waitFor()
  await page.goBack()
  await tap(page, '预约药品')
  await tap(page, '立即支付')
  await page.getByRole('button', { name: '支付', exact: true }).click()
  await seen(page).getByText('实付¥73.60').waitFor()
  await tap(page, /查看订单/)
  await arrivesAt(page, '预约单详情')
  // From the details, one step back shows the advice with its button renamed, and the next one the
  // chat: the form that was paid isn't met again on the way.
  await page.goBack()
  await seen(page).getByRole('button', { name: '查看药品预约单' }).waitFor()
  await page.goBack()
  await arrivesAt(page, '陈志远')

  expect(await ask(page, getDiagDrugOrderDetailByDiagId, { id: 'dd1' })).toMatchObject({
    orderStatus: 'DIAG_DRUG_ORDER_PAID',
    realPayMoney: 73.6,
    expressAmount: 8,
    areaName: '朝阳区',
    assignShopId: 's3',
  })
  expect(await ordersOf(page)).toHaveLength(known)
})

test('who has no address books a package at a shop that has all of it, and pays in the app', async () => {
  const page = await phoneOf('newcomer')
  await openPage(page, 'pages/patientIM/drugRemind/remind?doctorId=2001')
  await tap(page, /配送方式/)
  await inSheet(page, '确定')
  await page.getByText('请选择收货地址').waitFor()
  await inSheet(page, '到店取药')
  await inSheet(page, /东湖店/)
  await inSheet(page, '确定')
  await tap(page, /支付方式/)
  await page.getByRole('button', { name: '线上支付' }).click()

  // The shop has the first package, and not all drugs of the last one.
  await seen(page).getByRole('tab', { name: '急性支气管炎' }).click()
  await tap(page, '提交续方')
  await page.getByText('请选择自提门店').waitFor()
  await seen(page).getByRole('tab', { name: '2型糖尿病', exact: true }).click()
  // The refusal for the other package hasn't wiped the choice of shop: it shows again for the
  // package that the shop can supply.
  await seen(page).getByText('东湖店').waitFor()

  await loseAnswer(page, /saveDiagDrugOrderByPatient/)
  await tap(page, '提交续方')
  await page.getByText('请求失败').waitFor()
  await loseAnswer(page, /payOrder/)
  await tap(page, '提交续方')
  // The order waits for its money in the form's place.
  await arrivesAt(page, '填写预约单')
  await expectErrors(/ERR_FAILED/)
  await tap(page, '立即支付')
  await page.getByRole('button', { name: '支付', exact: true }).click()
  await seen(page).getByText('实付¥94.10').waitFor()
  // `toMatchObject` also compares the length of an array, so this proves that the two submissions,
  // of which the first lost its answer, made a single order. Picked up at the shop, it costs
  // 94.10.
  expect(await ordersOf(page)).toMatchObject([{ orderStatus: 'DIAG_DRUG_ORDER_PAID', deliveryType: 'SELF_RAISE', addressId: 's6', realPayMoney: 94.1 }])
})

test('a booking takes no strange order, address or shop', async () => {
  const [patient, newcomer] = [await phoneOf('patient'), await phoneOf('newcomer')]
  const order = (await ordersOf(patient)).find(({ orderStatus }) => orderStatus === 'DIAG_DRUG_ORDER_SUBMIT')!
  const shops = (await ask(patient, queryShopListByPresc, { prescId: order.prescId! })).map(({ shopId }) => shopId)
  // Starts from a pickup at a shop that has the drugs, and each call spoils one part of it.
  // Success and failure both become text, so that a refusal can be compared instead of ending the
  // test.
  const book = (page: Page, choice: object) =>
    ask(page, saveDiagDrugOrderAddress, { diagDrugOrderId: order.id, deliveryType: 'SELF_RAISE', payMethod: 3, addressId: shops[0], ...choice }).then(() => 'booked', String)

  // Makes sure that s1 fails below for its missing drugs; s99 stands for a shop that doesn't exist
  // at all.
  expect(shops).not.toContain('s1')
  expect(await book(newcomer, {})).toContain('预约单不存在')
  expect(await book(patient, { addressId: 's1' })).toContain('该门店药品不足')
  expect(await book(patient, { addressId: 's99' })).toContain('门店不存在')
  // A shop's id is no address of the patient. It takes another `payMethod` to get this answer:
  // with the default 3, the next line is refused for the way of paying although its address is
  // just as wrong.
  expect(await book(patient, { deliveryType: 'DELIVERY_MAIL', payMethod: 2, addressId: shops[0] })).toContain('收货地址不存在')
  expect(await book(patient, { deliveryType: 'DELIVERY_MAIL' })).toContain('送药到家仅支持在线支付')

  await openPage(patient, `pages/patientIM/drugRemind/submit?id=${order.id}`)
  // Who pays at the shop has until then to book, and longer to pay.
  await seen(patient).getByText(`请在${order.orderPayExpTime}前完成预约`).waitFor()
  await tap(patient, /配送方式/)
  await inSheet(patient, '到店取药')
  await inSheet(patient, '确定')
  // The phone hears of the order before it has the answer.
  const release = await holdAnswer(patient, /saveDiagDrugOrderAddress/)
  await tap(patient, '提交预约单')
  // Gives the news of the changed order time to reach the phone while the answer is still held.
  // Released at once, the answer could come first and the case wouldn't be tested.
  await patient.waitForTimeout(500)
  release()
  await patient.getByRole('alertdialog').waitFor()
  // The form has to stay beneath the dialog until the user has answered it; only then do the
  // details open.
  await arrivesAt(patient, '填写预约单')
  await answer(patient)
  await arrivesAt(patient, '预约单详情')
  const { orderPickExpTime } = await ask(patient, getDiagDrugOrderDetail, { id: order.id })
  await seen(patient).getByText(`请在${orderPickExpTime}内完成取药，逾期自动取消`).waitFor()
  expect(await book(patient, {})).toContain('预约单状态已变更')
})

/**
 * Passes the check of Chinese identity numbers: the weighted sum of the first 17 digits is 197,
 * 197 mod 11 is 10, and that calls for the final 2. The 17th digit, 3, is odd, as for a male.
 */
const BOY = '320101201409160032'

test('the pharmacy learns who takes the drugs, by an identity number that can be theirs', async () => {
  const page = await phoneOf('patient')
  const { id } = (await ordersOf(page)).find(({ orderStatus, idCard }) => orderStatus === 'DIAG_DRUG_ORDER_PAID' && !idCard)!
  // Nothing is known of the organs, and nothing is told of them. The order comes late: what was written is there before it.
  await page.route(`**${getDiagDrugOrderDetail.address}`, async route => {
    await new Promise(done => setTimeout(done, 500))
    const { data, ...reply } = await (await fetchHere(route)).json()
    await route.fulfill({ json: { ...reply, data: { ...data, liverFun: '', kidneyFun: null } } })
  })
  await openPage(page, `pages/patientIM/drugRemind/patientInfo?id=${id}`)
  const number = seen(page).getByLabel('身份证号')
  // Differs from the valid number below only in its check digit: the sum is 151, 151 mod 11 is 8,
  // which calls for 4, not 5.
  await number.fill('110101194912310025')
  await tap(page, '确认')
  await page.getByText('身份证不合法').last().waitFor()
  expect(await number.inputValue()).toBe('110101194912310025')
  // A woman's number, born before the boy's mother.
  await number.fill('110101194912310024')
  await tap(page, '确认')
  await page.getByText('身份证号与性别或出生日期不符').last().waitFor()
  await number.fill(BOY)
  await page.reload()
  // What was typed but not sent survives a reload.
  expect(await number.inputValue()).toBe(BOY)
  const [sent] = await Promise.all([page.waitForRequest(/updateDiagDrugOrderPatient/), tap(page, '确认')])
  const { param } = sent.postDataJSON()
  expect([param.ihospUserPatientId, param.liverFun, param.kidneyFun]).toEqual([expect.stringMatching(/^up/), undefined, undefined])
  await page.getByText('操作成功').waitFor()
  // `ask` fetches from within the page, so its request would run into the route above and get the
  // altered order. Waiting lets a handler that is still running finish first.
  await page.unrouteAll({ behavior: 'wait' })
  expect(await ask(page, getDiagDrugOrderDetail, { id })).toMatchObject({
    userName: '王小明',
    idCard: BOY,
    sex: '1',
    tall: 150,
    patientRelation: 'PATIENT_RELATION_04',
  })
  // The next order needs no asking.
  const { dataList } = await ask(page, queryUserPatientInfoList, { cloudUserId: '', pageNo: 1, pageSize: 0 })
  expect(dataList).toContainEqual(expect.objectContaining({ userName: '王小明', idCard: BOY, tall: 150 }))
})

test('who has left before the payment is ready is asked for no money above another page', async () => {
  const [page, doctor] = [await phoneOf('patient'), await phoneOf('doctor')]
  await ask(doctor, saveDiagDrugOrder, { ...adviceOf('g10'), ...unread })
  const [{ id }] = await ordersOf(page)
  const path = `pages/patientIM/drugRemind/submit?id=${id}`
  await openPage(page, path)
  await tap(page, /配送方式/)
  await inSheet(page, '确定')
  const release = await holdAnswer(page, /payOrder/)
  // Waiting starts before the tap, since a request that is already out would be missed. The phone
  // may leave only once it has asked, otherwise no late answer would exist.
  const asked = page.waitForRequest(/payOrder/)
  await tap(page, '提交预约单')
  await asked
  await page.goBack()
  const answered = page.waitForResponse(/payOrder/)
  release()
  await answered
  await seen(page).getByRole('button', { name: '在线购药' }).waitFor()
  await openPage(page, path)
  await seen(page).getByRole('button', { name: '立即支付' }).waitFor()
  // `count` doesn't wait, so it says something only after the page has shown its button for
  // paying.
  expect(await page.getByRole('button', { name: '支付失败' }).count()).toBe(0)
})

test('whoever pays after the time reads that the order is gone, and isn’t asked for the money again', async () => {
  const [page, doctor] = [await phoneOf('patient'), await phoneOf('doctor')]
  await ask(doctor, saveDiagDrugOrder, { ...adviceOf('g07'), ...unread })
  const [{ id }] = await ordersOf(page)
  await openPage(page, `pages/patientIM/drugRemind/submit?id=${id}`)
  await tap(page, /配送方式/)
  await inSheet(page, '确定')
  await tap(page, '提交预约单')
  const pay = page.getByRole('button', { name: '支付', exact: true })
  await pay.waitFor()
  // The time runs out while the payment dialog is already open, so only the tap on 支付 can bring
  // the news.
  await outside('预约超时')
  await pay.click()
  await page.getByRole('alertdialog').getByText('预约单已取消').waitFor()
  await answer(page, '确认')
  await openPage(page, `pages/patientIM/drugRemind/detail?id=${id}`)
  await seen(page).getByText('超时未支付').waitFor()
})

test('a package that its doctor changes meanwhile is paid once its patient has read what it is now', async () => {
  const [patient, doctor] = [await phoneOf('patient'), await phoneOf('doctor')]
  await openPage(patient, 'pages/patientIM/drugRemind/remind?doctorId=2001')
  await tap(patient, /配送方式/)
  await inSheet(patient, '确定')
  await seen(patient).locator('.pay-bar').getByText('94.10').waitFor()
  const { dataList } = await ask(doctor, queryNormalSvcDiagDrugList, { doctorId: '2001', pageNo: 1, pageSize: 1 })
  const [{ detailList, ...template }] = dataList!
  const dtList = detailList.map(({ drugId, drugMethod, dosage, dosageUnit, frequency }) => ({ drugId, drugMethod, dosage, dosageUnit, frequency, drugNum: 3 }))
  // Saves the same package with 3 of each drug. The change stays on the server, so a test added
  // below this one meets the new price.
  await ask(doctor, saveNormalSvcDiagDrug, { ...template, svcFee: 0, hasSvcFeeFlag: 0, doctorId: '2001', dtList } as never)
  await tap(patient, '提交续方')
  await patient.getByText('价格或运费有变动，请核对后重新提交').waitFor()
  // The first submission is refused and only refreshes the total from 94.10 to 183.90. The second
  // one agrees to what is now shown.
  await seen(patient).locator('.pay-bar').getByText('183.90').waitFor()
  await tap(patient, '提交续方')
  await patient.getByRole('button', { name: '支付', exact: true }).click()
  await seen(patient).getByText('实付¥183.90').waitFor()
})
