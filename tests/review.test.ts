/*
 * Drives several phones through the app in a browser, each as another user, and checks that what
 * one side of a consultation or a prescription review does appears on the screens of the others.
 * The screens are worked by taps and by waits for visible text; `ask` sends a request straight
 * from a page where the change has to come from elsewhere or isn't what the test looks at.
 * askForReview and waitsForReview bring a shop to its waiting page, from where the tests go on
 * with the pharmacist. Waiting on one phone for the effect of a tap on the other keeps the two in
 * step.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { getPrescRep, shopCancelInterrogationConnected } from '@/features/counter/api'
import { pharmacistSubmitForDoctorReduce } from '@/features/desk/api'
import { addOrEditUserPatient, getUserPatientInfo } from '@/features/persons/api'
import { getLastPdf, queryRequestUserCommunicationInfoList, queryShopThirdPrescList, submitPrescPharmacistAuthApp } from '@/features/prescRecords/api'
import { duties } from '@/store/diagnoseDoctor'
import { answer, arrivesAt, ask, expectErrors, goOnDuty, loseAnswer, openPage, phoneOf, pickPictures, seen, seesOther, tap, useApp } from './app'
import { passPresc, prescribe } from './prescriptions'

useApp()

/**
 * It has to be wider in proportion than a prescription sheet: askForReview expects blank paper in
 * the corner, which a picture that fills the sheet wouldn't leave.
 */
const PHOTO = 'public/static/seed/article-01.png'

/** The shop asks for a review of a photographed prescription, and waits. */
async function askForReview(shop: Page, pharmacist: string) {
  await openPage(shop, 'pages/remotePresc/ph')
  await tap(shop, `问药师：${pharmacist}`)
  await arrivesAt(shop, '远程审方-选择就诊人')
  await seen(shop).getByPlaceholder('输入患者信息').fill('13900003333')
  await seen(shop)
    .getByText(/钱福|暂无数据/)
    .waitFor()
  // count() answers at once, so the wait for a hit or for the empty message has to come first;
  // counting while the search still runs would give 0 and add the same patient again. The first
  // call adds him, a later one in the same test finds him.
  if (!(await seen(shop).getByText('钱福').count())) {
    await tap(shop, '添加')
    await seen(shop).getByPlaceholder('姓名').fill('钱福')
    await seen(shop).getByPlaceholder('身份证号').fill('110101197506160028')
    await tap(shop, '下一步')
  }
  await seen(shop).getByText('钱福').click()
  await tap(shop, '下一步')
  await shop.getByText('请上传处方图片').waitFor()
  await tap(shop, '拍摄处方')
  await pickPictures(shop, PHOTO)
  // A wide prescription is there as a whole, on a sheet of the usual size.
  const photo = seen(shop).getByAltText('处方照片')
  // An image that hasn't loaded yet has a natural size of 0 by 0, hence the polling.
  await expect.poll(() => photo.evaluate((photo: HTMLImageElement) => [photo.naturalWidth, photo.naturalHeight])).toEqual([948, 1266])
  // A canvas that is given no size measures 300 by 150, so only the top left part of the photo is
  // drawn, which is enough for the pixel at 5, 5. White paper gives 255 for red, green, blue and
  // opacity; a transparent corner would give four zeros.
  const corner = await photo.evaluate((photo: HTMLImageElement) => {
    const context = document.createElement('canvas').getContext('2d')!
    context.drawImage(photo, 0, 0)
    return [...context.getImageData(5, 5, 1, 1).data]
  })
  expect(corner).toEqual([255, 255, 255, 255])
  await shop.goBack()
  await answer(shop, '继续编辑')
  await tap(shop, '下一步')
  await waitsForReview(shop)
}

/** Where another request of this user is still open, it ends on their word. */
async function waitsForReview(shop: Page) {
  const [ends, waits] = [shop.getByRole('button', { name: '改用本次审方' }), seen(shop).getByText('正在等待药师审方')]
  // Either of the two may come first, and both may be there at once: `or` waits for whichever
  // appears, and first() keeps a double match from being an error. Only then does count(), which
  // doesn't wait, tell whether the question was asked.
  await ends.or(waits).first().waitFor()
  if (await ends.count()) await ends.click()
  await waits.waitFor()
}

// Four requests follow each other on the same two phones: one passed, one refused, one given up in
// the queue and one given up during the talk. Each starts from the pages on which the one before
// left both phones, so they can't be reordered or cut out singly.
test('a pharmacist seals a prescription on paper, refuses the next, and the shop learns of both', async () => {
  const [shop, pharmacist] = [await phoneOf('shop'), await phoneOf('pharmacist')]
  await goOnDuty(pharmacist, 'pharmacist')

  await askForReview(shop, '赵明华')
  await tap(pharmacist, '开始审方')
  await arrivesAt(pharmacist, '门店审方')
  for (const page of [shop, pharmacist]) await seesOther(page)

  const seal = seen(pharmacist).getByRole('button', { name: '签章位置' })
  const before = await seal.boundingBox()
  await seal.focus()
  for (let step = 0; step < 3; step++) await pharmacist.keyboard.press('ArrowUp')
  await expect.poll(async () => (await seal.boundingBox())!.y).toBeLessThan(before!.y)
  // At the very edge it still has a place: without one it would land elsewhere on the document.
  await seal.hover()
  await pharmacist.mouse.down()
  await pharmacist.mouse.move(0, 300)
  await pharmacist.mouse.up()
  // parseFloat drops the unit behind the number. With one digit of precision a difference below
  // 0.05 passes, so values between about 0.15 and 0.25 are accepted and a plain 0 is not.
  expect(await seal.evaluate(({ style }) => parseFloat(style.left))).toBeCloseTo(0.2, 1)
  // The reload drops what the page held in memory; the shop still has to find its review under
  // way, and to hear of the verdict afterwards.
  await shop.reload()
  await seen(shop).getByText('药师正在审方').waitFor()
  await tap(pharmacist, '审核通过并签名')
  await arrivesAt(shop, '评价')
  await arrivesAt(pharmacist, '视频审方')
  // What the shop opens later carries the seal, and is no longer the photo.
  const { dataList } = await ask(shop, queryRequestUserCommunicationInfoList, { keyword: '', pageNo: 1, pageSize: 1 })
  // One row is asked for, and it has to be the request just passed, so this relies on the newest
  // coming first.
  expect(await ask(shop, getLastPdf, { id: dataList![0].prescId! })).toMatch(/\.pdf$/)
  // The road began at the tabs, whose page has yet to be made after a reload.
  await tap(shop, '完成')
  await arrivesAt(shop, '首页')

  await askForReview(shop, '赵明华')
  await tap(pharmacist, '开始审方')
  await tap(pharmacist, '审核不通过')
  await pharmacist.getByPlaceholder('请输入审核理由').fill('剂量看不清')
  await pharmacist.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await arrivesAt(shop, '评价')

  // The shop gives up while it waits: the pharmacist's queue is empty again.
  await askForReview(shop, '赵明华')
  await tap(shop, '挂断')
  await answer(shop, '取消审方')
  await arrivesAt(shop, '远程审方-药师选择')
  await expect.poll(() => seen(pharmacist).getByRole('button', { name: '开始审方' }).count()).toBe(0)

  // In the middle of the talk: what she has enlarged goes with her page.
  await shop.goBack()
  await askForReview(shop, '赵明华')
  await tap(pharmacist, '开始审方')
  await tap(pharmacist, '放大处方照片')
  const enlarged = pharmacist.getByRole('dialog', { name: '图片' })
  await enlarged.waitFor()
  // Until the call has come, another button of that name stands there.
  await seesOther(shop)
  await shop.getByRole('button', { name: '挂断' }).last().click()
  await answer(shop, '取消审方')
  await answer(pharmacist)
  await arrivesAt(pharmacist, '视频审方')
  // count() doesn't wait, so the check stands behind the arrival on the next page; earlier it
  // could still find the picture of a page about to go.
  expect(await enlarged.count()).toBe(0)
})

test("a partner's prescription is reviewed, found again, and its patient comes back to the doctor", async () => {
  const [shop, pharmacist] = [await phoneOf('shop'), await phoneOf('pharmacist')]
  await goOnDuty(pharmacist, 'pharmacist')

  await tap(shop, '三方处方')
  // A locator is looked up anew at each use, so the same one serves for the row after the shop has
  // left the list and come back to it.
  const record = seen(shop).getByRole('article').filter({ hasText: '韩美玲' })
  await record.getByRole('button', { name: '发起审方' }).click()
  await waitsForReview(shop)
  await tap(pharmacist, '开始审方')
  await seen(pharmacist).getByText(/^1\./).waitFor()
  // She judges by its date whether it still counts.
  await seen(pharmacist).getByText('开方时间').waitFor()
  await seen(shop).getByText('药师正在审方').waitFor()
  // Her word arrives, though neither its answer nor what became of it reaches her at first.
  await loseAnswer(pharmacist, new RegExp(pharmacistSubmitForDoctorReduce.address))
  // Only the first try is cut off; a second one gets through. Both failures have to be set up
  // before the tap, or the requests would be gone already.
  await pharmacist.route(`**${getPrescRep.address}`, route => route.abort(), { times: 1 })
  await tap(pharmacist, '审核通过并签名')
  await pharmacist.getByText('提交成功').waitFor()
  await expectErrors(/ERR_FAILED/)
  await arrivesAt(shop, '评价')
  await tap(shop, '完成')
  await arrivesAt(shop, '三方处方记录')
  await record.getByText('审核通过').waitFor()
  // Zero buttons would also be counted while the list is still loading, so the verdict has to be
  // seen in the row first.
  expect(await record.getByRole('button', { name: '发起审方' }).count()).toBe(0)
  await record.getByRole('button').first().click()
  await seen(shop).getByRole('button', { name: '药师盖章' }).waitFor()

  // What was prescribed long ago has a document, too; without its doctor on duty nobody is kept waiting.
  await openPage(shop, 'pages/remotePresc/presc/recordPresc')
  await seen(shop)
    .getByRole('button', { name: /^王秀兰/ })
    .first()
    .click()
  await seen(shop).getByRole('button', { name: '医生盖章' }).waitFor()
  await seen(shop).getByRole('button', { name: '药师盖章' }).waitFor()
  await tap(shop, '一键复诊')
  await shop.getByText('医生已离线，请选择其他医生').waitFor()
})

// The same patient's prescription is sent for review three times: the first ends through the
// user's own request elsewhere, the second because the pharmacist goes off duty, the third with a
// verdict. That it can be sent again shows that the earlier request is closed.
test("shops see their places in a pharmacist's queue, and ask again when nobody reviews any more", async () => {
  const [shop, otherShop, pharmacist] = [await phoneOf('shop'), await phoneOf('manager'), await phoneOf('pharmacist')]
  await goOnDuty(pharmacist, 'pharmacist')
  await tap(shop, '三方处方')
  // Whatever ends a review brings the shop back to its list.
  const review = async () => {
    await arrivesAt(shop, '三方处方记录')
    await seen(shop).getByRole('article').filter({ hasText: '陶志强' }).getByRole('button', { name: '发起审方' }).click()
    await waitsForReview(shop)
  }
  await review()
  // The same user asks for another review on another phone: nobody waits here any more.
  await ask(shop, submitPrescPharmacistAuthApp, { prescId: 'tp2', terminalId: '', version: '' })
  await shop.getByText('门店其它终端强制取消').waitFor()
  await answer(shop)

  await review()
  await askForReview(otherShop, '赵明华')
  // The first shop is ahead, which makes 1. When the pharmacist takes its request the number falls
  // to 0, though that verdict is still open.
  await seen(otherShop).getByText('当前排队人数 1 人').waitFor()
  await tap(pharmacist, '开始审方')
  await arrivesAt(pharmacist, '门店审方')
  await seen(otherShop).getByText('当前排队人数 0 人').waitFor()
  await pharmacist.goBack()
  await arrivesAt(pharmacist, '视频审方')
  await tap(pharmacist, '点击离线休息')
  await answer(pharmacist, '离线休息')
  for (const page of [shop, otherShop]) await answer(page)

  await tap(pharmacist, '点击上线审方')
  await review()
  await tap(pharmacist, '开始审方')
  await tap(pharmacist, '审核通过并签名')
  await arrivesAt(shop, '评价')
})

test('a shop reads when its pharmacist has left their talk for the next one', async () => {
  const [shop, otherShop, pharmacist] = [await phoneOf('shop'), await phoneOf('manager'), await phoneOf('pharmacist')]
  await goOnDuty(pharmacist, 'pharmacist')
  // The pharmacist leaves each talk without a verdict, so both requests stay open and both shops
  // are still there for hangUp.
  for (const page of [shop, otherShop]) {
    await askForReview(page, '赵明华')
    await tap(pharmacist, '开始审方')
    await seesOther(page)
    await pharmacist.goBack()
    await arrivesAt(pharmacist, '视频审方')
  }
  const hangUp = async (page: Page) => {
    await page.getByText('对方已离开视频').waitFor()
    await page.getByRole('button', { name: '挂断' }).last().click()
    await answer(page, '取消审方')
    await arrivesAt(page, '远程审方-药师选择')
  }
  await hangUp(shop)
  // Nor does it look on while a prescription is reviewed without a talk.
  const id = await ask(shop, submitPrescPharmacistAuthApp, { prescId: 'tp2', terminalId: '', version: '' })
  await tap(pharmacist, '开始审方')
  await hangUp(otherShop)
  await ask(shop, shopCancelInterrogationConnected, { id, userId: id })
  await answer(pharmacist)
})

test('a shop whose request got no answer hears of the verdict, and reads it', async () => {
  const [shop, pharmacist] = [await phoneOf('shop'), await phoneOf('pharmacist')]
  await ask(pharmacist, duties.pharmacist.goOn, { id: '2101', appId: 'APP' })
  await tap(shop, '三方处方')
  await loseAnswer(shop, new RegExp(submitPrescPharmacistAuthApp.address))
  await seen(shop).getByRole('article').filter({ hasText: '钱福生' }).getByRole('button', { name: '发起审方' }).click()
  await expectErrors(/ERR_FAILED/)
  await shop.goBack()
  // The page never got the id of its request. That the row carries a communicationId shows that
  // the server took the request all the same, and passPresc gives the verdict on it.
  const { dataList } = await ask(shop, queryShopThirdPrescList, { patientName: '钱福生', shopId: 's1', authModel: 0, pageNo: 1, pageSize: 1 })
  await passPresc(pharmacist, dataList![0].communicationId!)
  await shop.getByText('钱福生的处方已通过审核').waitFor()
  await answer(shop, '查看')
  await arrivesAt(shop, '问诊详情')
  await seen(shop).getByText('钱福生').waitFor()
})

test('a patient is registered with an outpatient doctor once both are there, and the doctor reads the hospital’s code of the drug', async () => {
  const [shop, clerk, doctor] = [await phoneOf('shop'), await phoneOf('clerk'), await phoneOf('doctor')]
  await openPage(shop, 'pages/remotePresc/remoteInquiry/registration?shopId=s1')
  await seen(shop).getByText('挂号员未在线').waitFor()
  // Each news follows from the state before: with nobody there the clerk is missing, with the
  // clerk there the doctor is, and with both a queue of 0 shows. The order of the pairs therefore
  // matters.
  for (const [page, news] of [
    [clerk, '问诊医生未在线'],
    [doctor, '0人等待'],
  ] as const) {
    await goOnDuty(page, 'doctor')
    await seen(shop).getByText(news).waitFor()
  }
  await tap(shop, '挂号：吴倩')
  await seen(shop).getByText('张桂芳').click()
  await tap(shop, '药品清单')
  await shop.getByPlaceholder('请输入药品名称').fill('二甲双胍')
  await tap(shop, '搜索')
  await tap(shop, '选择二甲双胍片')
  await tap(shop, '完成')
  await seen(shop).getByLabel('医院药品编码').fill('H0001')
  await tap(shop, '2型糖尿病')
  await tap(shop, '下一步')
  await seen(shop).getByText('正在等待医生接诊').waitFor()
  await tap(clerk, '开始问诊')
  await clerk.getByRole('button', { name: '缩小' }).click()
  await seen(clerk).getByText('磺胺类药物过敏').waitFor()
  await tap(clerk, '挂号')
  // Doctors come and go while the clerk chooses.
  const offDuty = clerk.getByRole('dialog', { name: '选择医生' }).getByRole('article').filter({ hasText: '陈志远' }).getByText('离线')
  await ask(doctor, duties.doctor.goOff, { id: '2001' })
  await offDuty.waitFor()
  await ask(doctor, duties.doctor.goOn, { id: '2001', appId: 'APP' })
  // `detached` waits until the word is gone, so the doctor is chosen only after the open dialog
  // has followed the return to duty.
  await offDuty.waitFor({ state: 'detached' })
  await clerk
    .getByRole('button', { name: /陈志远/ })
    .last()
    .click()
  await answer(clerk)
  await tap(doctor, '开始问诊')
  await doctor.getByRole('button', { name: '缩小' }).click()
  await seen(doctor).getByText('医院药品编码：H0001').waitFor()
  // Nobody asked about the liver at the counter.
  expect(await seen(doctor).getByRole('region', { name: '已知健康信息' }).innerText()).not.toContain('肝功能')
  await tap(doctor, '结束问诊')
  await answer(doctor, '结束问诊')
  await seen(doctor).getByText('今日开方数').waitFor()
})

/** Chooses a drug, and says what ails the patient. */
async function describe(page: Page) {
  // Both callers have just chosen a patient, and the button that confirms this has to be there, or
  // the click waits until it times out.
  await page.getByRole('button', { name: '确认', exact: true }).click()
  await tap(page, '药品清单')
  await page.getByPlaceholder('请输入药品名称').fill('二甲双胍')
  await tap(page, '搜索')
  await tap(page, '选择二甲双胍片')
  await tap(page, '完成')
  await tap(page, '下一步')
  await seen(page)
    .getByPlaceholder(/简要描述病情/)
    .fill('复诊')
  // The form is left unsent: each caller first adds an earlier visit and then taps the last button
  // itself.
  await tap(page, '2型糖尿病')
}

test('an earlier visit that the shop writes down reaches the doctor', async () => {
  const [shop, doctor] = [await phoneOf('shop'), await phoneOf('secondDoctor')]
  await goOnDuty(doctor, 'doctor')
  // `exact` matters here: 未在线 contains the same two characters and says the opposite.
  await seen(doctor).getByText('在线', { exact: true }).waitFor()

  await openPage(shop, 'pages/remotePresc/doctor')
  await seen(shop).getByText('在线视频问诊').click()
  await tap(shop, '问医生：马建平')
  await seen(shop).getByText('周德全').click()
  await describe(shop)
  await seen(shop).getByText('选择历史处方').click()
  await tap(shop, '就诊记录上传')
  await seen(shop).getByText('就诊日期').click()
  await shop.locator('.van-calendar__day:not(.van-calendar__day--disabled)').last().click()
  await seen(shop).getByLabel('就诊医院').fill('和兴社区医院')
  await seen(shop).getByLabel('诊断疾病').fill('糖尿病足')
  await seen(shop).getByRole('button', { name: '上传病历' }).click()
  await pickPictures(shop, PHOTO)
  await seen(shop).getByRole('button', { name: '更换第1张图片' }).waitFor()
  await tap(shop, '确定')
  await seen(shop)
    .getByRole('radio', { name: /糖尿病足/ })
    .click()
  await tap(shop, '完成')
  await seen(shop).getByText('已选择').waitFor()
  await tap(shop, '下一步')
  await seen(shop).getByText('正在等待医生接诊').waitFor()
  await seen(doctor).getByRole('article').filter({ hasText: '周德全' }).getByRole('button').click()
  await doctor.getByText('糖尿病足').first().waitFor()
})

test('a customer scans the code of a shop, consults its doctor there, and asks the same one again', async () => {
  const [shop, customer, doctor, pharmacist] = [await phoneOf('manager'), await phoneOf('patient'), await phoneOf('doctor'), await phoneOf('pharmacist')]
  await ask(doctor, duties.doctor.goOn, { id: '2001', appId: 'APP' })
  await ask(pharmacist, duties.pharmacist.goOn, { id: '2101', appId: 'APP' })
  await openPage(doctor, 'pages/mvrxDoctor/main')
  await openPage(shop, 'pages/remotePresc/doctor')
  await seen(shop).getByText('在线视频问诊').waitFor()
  await tap(shop, '更多')
  await shop.getByRole('button', { name: '门店二维码' }).click()
  // The data URL holds its type before the comma and the picture in base64 behind it; that part is
  // decoded again when the file is handed over.
  const code = await shop.getByRole('img', { name: '二维码' }).evaluate((canvas: HTMLCanvasElement) => canvas.toDataURL().split(',')[1])

  await tap(customer, '扫一扫')
  // Listening starts before the tap and is awaited after it; a chooser that opened before anybody
  // listened would be missed.
  const scanned = customer.waitForEvent('filechooser')
  await tap(customer, '相册')
  await (await scanned).setFiles({ name: 'code.png', mimeType: 'image/png', buffer: Buffer.from(code, 'base64') })
  await arrivesAt(customer, '远程问诊中心')
  await seen(customer).getByText('在线视频问诊').click()
  await tap(customer, '问医生：陈志远')
  await seen(customer).getByText('我的就诊人 1 人').waitFor()
  await seen(customer).getByText('王秀兰').click()
  await describe(customer)
  // The customer's own visits are there to choose from.
  await seen(customer).getByText('选择历史处方').click()
  await seen(customer)
    .getByRole('radio', { name: /2型糖尿病/ })
    .first()
    .click()
  await tap(customer, '完成')
  // Meanwhile her other phone tells of another allergy, which no older form takes back, nor the next visit.
  const own = async () => ask(customer, getUserPatientInfo, { id: 'up1' })
  // Reading the person afresh and changing one field makes this the newer writer, while the open
  // form may still hold the allergy it was loaded with.
  const tell = async (patientAllergy: string) => ask(customer, addOrEditUserPatient, { ...(await own()), patientAllergy })
  await tell('海鲜过敏')
  await tap(customer, '下一步')
  const waits = seen(doctor).getByRole('article').filter({ hasText: '王秀兰' }).getByRole('button', { name: '开始问诊' })
  await waits.click()
  await customer.getByRole('region', { name: '视频问诊' }).waitFor()
  expect(await own()).toMatchObject({ patientAllergy: '海鲜过敏' })
  await tell('花粉过敏')

  const { dataList: tasks } = await ask(customer, queryRequestUserCommunicationInfoList, { keyword: '', pageNo: 1, pageSize: 1 })
  const taskId = tasks![0].communicationId!
  await prescribe(doctor, taskId)
  await passPresc(pharmacist, taskId)
  await arrivesAt(customer, '评价')
  await tap(customer, '完成')
  await arrivesAt(customer, '远程问诊中心')

  await openPage(customer, 'pages/remotePresc/presc/index')
  await seen(customer)
    .getByRole('button', { name: /陈志远.*审核通过/ })
    .first()
    .click()
  await tap(customer, '一键复诊')
  await seen(customer).getByText('正在等待医生接诊').waitFor()
  // The locator from above now finds the new request of the same patient. Only once it is there
  // has the repeated visit been sent, so the allergy is read after it and must be the latest one
  // told.
  await waits.waitFor()
  expect(await own()).toMatchObject({ patientAllergy: '花粉过敏' })
})

test('a shop whose rights or code couldn’t be read asks again, and doesn’t pass for a customer', async () => {
  const shop = await phoneOf('shop')
  // Each pattern is cut off once, so the first try fails and the retry that follows gets through.
  for (const address of [/getLeaderDefaultShop/, /createQRCode/]) await shop.route(address, route => route.abort(), { times: 1 })
  await openPage(shop, 'pages/remotePresc/doctor')
  await tap(shop, '重新加载')
  await seen(shop).getByText('在线视频问诊').waitFor()
  await tap(shop, '更多')
  await shop.getByRole('button', { name: '门店二维码' }).click()
  await shop.getByRole('button', { name: '请求失败，点此重试' }).click()
  await shop.getByRole('img', { name: '二维码' }).waitFor()
  await expectErrors(/net::ERR/)
})
