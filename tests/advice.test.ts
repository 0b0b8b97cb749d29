/*
 * Plays doctor, assistant and patient on phones of their own and follows an advice from the draft
 * to the card in the chat. Most tests begin a draft from the often-used list, change its drugs,
 * submit it and then check the other phone or the orders that queryDiagDrugOrderList returns.
 * Others start from a patient's request for drugs. Lost answers, repeated taps and reloads are
 * mixed in to show that drafts survive and that nothing is issued twice.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { queryDiagDrugOrderList } from '@/features/advisedDrugs/api'
import { answer, arrivesAt, ask, expectErrors, loseAnswer, openPage, phoneOf, seen, tap, useApp } from './app'

useApp()

/**
 * Pages lying under the top one carry the class covered and are left out. hasText looks at the
 * whole row, so a part of the last message finds it as well as a name.
 */
const conversation = (page: Page, name: string) => page.locator('.page:not(.covered) .conversation-row', { hasText: name })
/**
 * The heading must be exactly 用药建议, so cards with a longer title don't count.
 */
const cards = (page: Page) =>
  seen(page)
    .getByRole('log')
    .locator('.card-frame', { has: page.getByRole('heading', { name: '用药建议', exact: true }) })
/**
 * Needs exactly one element with the whole text: waitFor fails if several match.
 */
const said = (page: Page, text: string) => page.getByText(text, { exact: true }).waitFor()
const rowOf = (page: Page, drugName: string) => seen(page).locator('.deletable-row', { hasText: drugName })
/**
 * Reads the first ten at most. A caller that compares lengths before and after can see a new order
 * only while there are fewer than ten.
 */
const issued = async (page: Page, keyword: string) => (await ask(page, queryDiagDrugOrderList, { pageNo: 1, pageSize: 10, keyword })).dataList ?? []

/** Chooses what the doctor often advises for a diagnosis. */
async function begin(page: Page, diagnosisName: string) {
  // Part of the name will do: 伴高血压 leads to 2型糖尿病伴高血压.
  await seen(page).getByLabel('诊断').fill(diagnosisName)
  await seen(page).getByRole('list', { name: '常用建议' }).getByRole('button').first().click()
}

/** Says how a drug is taken: one at a time, in a way that the lists offer. */
async function setUsage(page: Page) {
  const usage = page.getByRole('dialog', { name: '用法用量' })
  await usage.getByRole('button', { name: '增加用量' }).click()
  for (const [part, choice] of [
    ['用法', '口服'],
    ['频次', '每日一次'],
    ['用量单位', '片'],
  ]) {
    await usage.getByText(part, { exact: true }).click()
    // Looked up on the whole page and not inside the dialog, because the choices needn't be part
    // of it.
    await page.getByRole('button', { name: choice, exact: true }).click()
  }
  // The dialog is handed back still open, and the caller ends it with 取消 or 提交.
  return usage
}

test('what a doctor advises in a consultation stands in the patient’s chat at once, and can be booked as it was written', async () => {
  const [doctor, patient] = [await phoneOf('doctor'), await phoneOf('patient')]
  await conversation(doctor, '王秀兰').click()
  await patient.getByRole('button', { name: '消息' }).click()
  await conversation(patient, '陈志远').click()
  // Both chats stand open before anything is written, so the card has to reach the patient's
  // without a reload.
  for (const page of [doctor, patient]) await seen(page).getByRole('log').waitFor()
  const before = await cards(patient).count()

  await tap(doctor, '用药建议')
  await begin(doctor, '伴高血压')
  await seen(doctor).getByText('¥102.40').waitFor()
  // The tags are typed as text. The order checked below must hold them unchanged.
  await rowOf(doctor, '二甲双胍片').getByPlaceholder('请输入').fill('随早晚餐 <b>服用</b>')
  // This advice has one pack of the drug, so a single tap brings it to 0 and takes it out: the
  // order below no longer lists it.
  await rowOf(doctor, '氨氯地平片').getByRole('button', { name: '减少氨氯地平片数量' }).click()
  await tap(doctor, '请添加药品')
  // mtl are the first pinyin initials of 美托洛尔.
  await seen(doctor).getByPlaceholder('请输入药品名称或拼音码').fill('mtl')
  await doctor.keyboard.press('Enter')
  await tap(doctor, '增加美托洛尔缓释片数量')
  await tap(doctor, '完成')
  // The first 完成 leaves the choice of drugs. This one tries to submit and is refused, because the
  // added drug has no usage yet.
  await tap(doctor, '完成')
  await said(doctor, '请先完善用法用量')

  // Only what is submitted counts, and a number alone is no dose.
  const [closed, submitted] = ['取消', '提交']
  // The first pass fills in everything and then cancels, which must ask and leave the row at 请选择.
  // The second pass fills it in again and submits.
  for (const end of [closed, submitted]) {
    await rowOf(doctor, '美托洛尔缓释片')
      .getByRole('button', { name: /用法用量/ })
      .click()
    await (await setUsage(doctor)).getByRole('button', { name: end }).click()
    if (end === closed) await answer(doctor, '放弃')
    await rowOf(doctor, '美托洛尔缓释片')
      .getByText(end === closed ? '用法用量：请选择' : '用法用量：口服，一次1片，每日一次')
      .waitFor()
  }

  // 10 passes through 0 on its way to 1.
  const count = rowOf(doctor, '美托洛尔缓释片').getByRole('spinbutton')
  await count.fill('10')
  await count.blur()
  // Step by step: 10 loses its first digit and is 0, typing 1 makes it 10 again, and the last
  // Delete leaves 1. If a typed 0 removed the row as the minus button does, the drug would be gone
  // halfway.
  for (const key of ['Home', 'Delete', '1', 'Delete']) await count.press(key)

  // The patient's card asks for itself how it stands until it knows.
  await loseAnswer(patient, /getDiagDrugOrderDetailByDiagId/)
  await loseAnswer(doctor, /editOrderSvcDiagDrug/)
  await tap(doctor, '完成')
  await said(doctor, '请求失败')
  await tap(doctor, '完成')
  await arrivesAt(doctor, '王秀兰')
  await cards(patient).last().getByText('¥120.90').waitFor()
  // 完成 was tapped twice because the first answer was lost, yet only one card may be added.
  expect(await cards(patient).count()).toBe(before + 1)
  await cards(patient).last().getByText('待预约').waitFor()

  // What can't be opened says so.
  await patient.route('**/judgeImDiagDrugDtlPage', route => route.abort())
  await cards(patient).last().getByRole('button', { name: '查看详情' }).click()
  await said(patient, '请求失败')
  // Lifted again so that the order can be opened further down.
  await patient.unroute('**/judgeImDiagDrugDtlPage')
  await expectErrors(/net::ERR/)

  const [order] = await issued(patient, '伴高血压')
  // 110.90 for the drugs and 10 for the service make the 120.90 on the card.
  expect(order).toMatchObject({ orderStatus: 'DIAG_DRUG_ORDER_SUBMIT', userName: '王秀兰', amountSum: 110.9, svcFee: 10, orderMoney: 120.9 })
  expect(order.dtList.map(({ drugName, drugNum, freqDetail }) => [drugName, drugNum, freqDetail])).toEqual([
    ['二甲双胍片', 2, '随早晚餐 <b>服用</b>'],
    ['美托洛尔缓释片', 1, ''],
  ])

  // The consultation's own page tells that it waits for the patient, and leads on.
  await tap(patient, /图文咨询.*进行中/)
  await seen(patient).getByRole('tab', { name: '用药建议' }).click()
  const sheet = seen(patient).locator('article', { hasText: '美托洛尔缓释片' })
  await sheet.getByText('待预约').waitFor()
  await sheet.getByText('¥120.90').waitFor()
  await sheet.getByRole('button', { name: '预约药品' }).click()
  await arrivesAt(patient, '填写预约单')
})

test('who writes an advice learns before it goes out what a colleague has advised since', async () => {
  const [doctor, assistant] = [await phoneOf('doctor'), await phoneOf('assistant')]
  await conversation(doctor, '王秀兰').click()
  await openPage(assistant, 'pages/doctorIM/main/index')
  await seen(assistant)
    .getByRole('tab', { name: /接诊中/ })
    .click()
  await tap(assistant, '继续服务')
  // Both drafts are begun before either is sent, so the doctor's can't know of the assistant's.
  for (const page of [doctor, assistant]) {
    await tap(page, '用药建议')
    await begin(page, '甲状腺')
  }
  await tap(assistant, '完成')
  // The assistant is back in the chat before the doctor submits. Otherwise the two could cross and
  // the warning might not come.
  await seen(assistant).getByRole('log').waitFor()
  await tap(doctor, '完成')
  await doctor
    .getByRole('alertdialog')
    .getByText(/已为该患者开具相同的用药建议/)
    .waitFor()
  await answer(doctor)
  // Having read the warning doesn't lift the refusal: an equal advice that still waits to be
  // booked blocks this one.
  await tap(doctor, '完成')
  await said(doctor, '患者已有相同的用药建议待预约，无需重复开具')

  await tap(assistant, '用药建议')
  await begin(assistant, '伴高血压')
  await tap(assistant, '完成')
  await seen(assistant).getByRole('log').waitFor()
  // One more pack makes the advice differ from the assistant's, so it is no longer refused as the
  // same. The question that follows names the second advice, which went out after the first
  // warning.
  await tap(doctor, '增加左甲状腺素钠片数量')
  await tap(doctor, '完成')
  await doctor
    .getByRole('alertdialog')
    .getByText(/2型糖尿病伴高血压：二甲双胍片×2、氨氯地平片×1/)
    .waitFor()
  await answer(doctor, '仍要提交')
  await arrivesAt(doctor, '王秀兰')
})

test('a request for the same drugs is answered once, as the doctor changed it', async () => {
  const doctor = await phoneOf('doctor')
  await conversation(doctor, '王秀兰').click()
  const request = seen(doctor).locator('.card-frame', { hasText: '申请续方' })
  await request.getByRole('button', { name: '修改' }).click()
  await tap(doctor, /^就诊人/)
  // The request came from this patient, so the person is fixed, unlike in an advice begun from the
  // often-used list.
  await said(doctor, '续方就诊人不能修改')
  await tap(doctor, '增加二甲双胍片数量')
  await tap(doctor, '提交')
  await request.getByText('医生已调整用药，请以新的用药建议为准').waitFor()
  await cards(doctor).last().getByText('¥98.40').waitFor()
})

test('an often-used advice begins one for a patient, without the drugs that have stopped', async () => {
  const doctor = await phoneOf('doctor')
  await openPage(doctor, 'pages/doctorIM/me/drugRemind_often/list')
  await tap(doctor, /^感冒咳嗽/)
  await tap(doctor, '去开药')
  await tap(doctor, '提交')
  await said(doctor, '请先选择就诊人')
  await tap(doctor, /^就诊人/)
  await seen(doctor)
    .getByPlaceholder(/搜索姓名/)
    .fill('ldh')
  await doctor.keyboard.press('Enter')
  await said(doctor, '共 1 位患者')
  await tap(doctor, /^刘德海/)
  await seen(doctor).getByText('刘德海 男').waitFor()
  await tap(doctor, '提交')
  await said(doctor, '药品中有停用的药品，请先左滑删除停用药品再提交')
  // The button is uncovered by a swipe to the left. dispatchEvent fires the click without
  // Playwright's check that the button can be hit.
  await seen(doctor).getByRole('button', { name: '删除复方甘草片' }).dispatchEvent('click')

  // Another advice is written above this one. Neither takes anything from the other, nor does a start of the app.
  await openPage(doctor, 'pages/doctorIM/drugRedmind/index')
  await tap(doctor, '开药')
  await seen(doctor).getByLabel('诊断').fill('2型糖尿病')
  await seen(doctor).getByRole('list', { name: '常用建议' }).waitFor()
  await tap(doctor, '请添加药品')
  await tap(doctor, '增加二甲双胍片数量')
  // Reloads with the choice of drugs on top. The drug just added and the diagnosis in the form
  // below must both come back.
  await doctor.reload()
  await tap(doctor, '完成')
  await rowOf(doctor, '二甲双胍片').waitFor()
  expect(await seen(doctor).getByLabel('诊断').inputValue()).toBe('2型糖尿病')
  await tap(doctor, '返回')
  await answer(doctor, '放弃')
  await tap(doctor, '返回')
  // Giving up the upper draft must leave the lower one with its drug.
  await rowOf(doctor, '氨溴索').waitFor()

  await tap(doctor, '保存为常用建议')
  const names = doctor.getByRole('dialog', { name: '选择常用建议名称' })
  await names.getByRole('radio', { name: '感冒咳嗽' }).click()
  await names.getByRole('button', { name: '确定' }).click()
  // The name is taken, so saving asks before it replaces what is there. The next attempt uses a
  // new name.
  await doctor.getByText('已有该诊断，确认替换?').waitFor()
  await answer(doctor)
  await said(doctor, '保存成功')

  await tap(doctor, '保存为常用建议')
  await names.getByRole('button', { name: '+新加常用建议名称' }).click()
  await doctor.getByPlaceholder('请输入用药建议名称').fill('冬季')
  await doctor.getByRole('button', { name: '确定', exact: true }).click()
  await names.waitFor({ state: 'detached' })

  await tap(doctor, '提交')
  await arrivesAt(doctor, '用药建议单')
  // toMatchObject compares arrays by length too, so this means one order with one drug: the
  // stopped 复方甘草片 didn't go along.
  expect(await issued(doctor, '急性支气管炎')).toMatchObject([{ userName: '刘德海', orderMoney: 26.5, dtList: [{ drugName: '氨溴索口服溶液' }] }])

  await openPage(doctor, 'pages/doctorIM/me/drugRemind_often/list')
  await seen(doctor).getByRole('button', { name: '冬季(1)' }).waitFor()
  await tap(doctor, '感冒咳嗽(1)')
  await seen(doctor).getByText('氨溴索口服溶液').waitFor()
  expect(await seen(doctor).getByText('复方甘草片').count()).toBe(0)
})

test('a patient asks once for the drugs of a former order, changed, and the doctor gives them', async () => {
  const [patient, doctor] = [await phoneOf('patient'), await phoneOf('doctor')]
  await openPage(patient, 'pages/patientIM/drugRemind/remindhistory?doctorId=2001')
  await tap(patient, '编辑')
  await tap(patient, '请添加药品')
  await tap(patient, '增加左甲状腺素钠片数量')
  await tap(patient, '完成')
  // Two quick taps must make one request.
  await seen(patient).getByRole('button', { name: '提交续方' }).dblclick()
  await arrivesAt(patient, '王秀兰向陈志远医生申请用药（2）')

  await openPage(patient, 'pages/patientIM/drugRemind/remindhistory?doctorId=2001')
  // This time the former order is asked for unchanged, and it is still refused while the first
  // request is open.
  await tap(patient, '再次购买')
  await patient.getByRole('alertdialog', { name: /提示/ }).getByText('请勿重复提交').waitFor()
  await answer(patient, '取消')

  await conversation(doctor, '申请用药').click()
  const request = seen(doctor).locator('.card-frame', { hasText: '申请续方' })
  // How the former drug is taken stands there; the new one no doctor has advised, whatever its leaflet says.
  await request.getByText('饭后口服，一次1片，每日两次').waitFor()
  await request.getByText('左甲状腺素钠片 患者新增').waitFor()
  // The doctor can't simply agree, since the new drug has no usage. Changing is the only way on,
  // and submitting is refused until the usage is filled in.
  expect(await request.getByRole('button').allInnerTexts()).toEqual(['修改'])
  await request.getByRole('button', { name: '修改' }).click()
  await tap(doctor, '提交')
  await said(doctor, '请先完善用法用量')
  await rowOf(doctor, '左甲状腺素钠片')
    .getByRole('button', { name: /用法用量/ })
    .click()
  await (await setUsage(doctor)).getByRole('button', { name: '提交' }).click()
  await tap(doctor, '提交')
  await cards(doctor).last().getByText('口服，一次1片，每日一次').waitFor()
  await patient.goBack()
  await cards(patient).last().getByText('口服，一次1片，每日一次').waitFor()
})

test('what a doctor was still writing when a consultation ended is named before, and goes out afterwards', async () => {
  const doctor = await phoneOf('doctor')
  // The other one is about a request for drugs.
  await conversation(doctor, '王秀兰').last().click()
  await tap(doctor, '病历')
  await seen(doctor).getByPlaceholder('请填写诊断内容').fill('偏头痛')
  // Leaves the record without submitting it, as happens to the advice further down. That is why
  // the question at the end names both.
  await doctor.goBack()
  await tap(doctor, '用药建议')
  await begin(doctor, '伴高血压')
  // The assistant's waits to be booked already.
  await tap(doctor, '增加二甲双胍片数量')
  await doctor.goBack()
  await tap(doctor, '结束问诊')
  await doctor.getByText('病历、用药建议还没有提交，结束后仍可继续填写').waitFor()
  await answer(doctor, '结束服务')

  await tap(doctor, /用药建议还没有提交/)
  await seen(doctor).getByText('问诊已结束，用药建议将单独发给患者').waitFor()
  // What the doctor often advises is offered here, too.
  await begin(doctor, '伴高血压')
  // The same drugs wait for her already, and one more pack of them.
  await tap(doctor, '增加二甲双胍片数量')
  await tap(doctor, '增加二甲双胍片数量')
  // Counted right before submitting, so that the comparison below sees this one advice only.
  const before = (await issued(doctor, '王秀兰')).length
  await tap(doctor, '完成')
  await seen(doctor).getByText('本次会话已结束').waitFor()
  expect((await issued(doctor, '王秀兰')).length).toBe(before + 1)

  // Whoever has left the chat finds the record with its order; whoever leaves the phone reads that it would be lost.
  await doctor.goBack()
  await openPage(doctor, 'pages/me/set')
  await tap(doctor, '退出登录')
  // Only the record is named now, because the advice has gone out meanwhile.
  await doctor.getByText('是否确认退出登录？尚未提交的病历将被删除').waitFor()
  await answer(doctor, '取消')
  await doctor.goBack()
  await tap(doctor, /咨询订单/)
  await seen(doctor).getByRole('tab', { name: '已完成' }).click()
  const order = seen(doctor).getByRole('article').filter({ hasText: '王秀兰' }).first()
  await order.getByRole('button', { name: '病历', exact: true }).click()
  expect(await seen(doctor).getByPlaceholder('请填写诊断内容').inputValue()).toBe('偏头痛')
  await tap(doctor, '完成')
  await arrivesAt(doctor, '咨询订单')
  // The button goes once the record is handed in. The list may need a moment to follow, hence the
  // poll.
  await expect.poll(() => order.getByRole('button', { name: '病历', exact: true }).count()).toBe(0)
})
