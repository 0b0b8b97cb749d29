/*
 * Drives one remote consultation from start to finish across three pages: a shop, a doctor and a
 * pharmacist. The shop registers the patient and describes the complaint, the doctor prescribes
 * during a video call, and the pharmacist approves. Each stage waits for text that another page's
 * action produces, so the steps depend on their order. At the end the stored history is queried
 * through the API to confirm what the screens showed.
 */
import { expect, test } from 'vitest'
import { queryPatientInfoExactList } from '@/features/counter/api'
import { queryPatientCashHistoryList } from '@/features/prescRecords/api'
import { answer, arrivesAt, ask, goOnDuty, look, openPage, phoneOf, seen, seesOther, tap, useApp } from './app'

useApp()

test('a patient at the counter leaves with a sealed and reviewed prescription', async () => {
  const [shop, doctor, pharmacist] = [await phoneOf('shop'), await phoneOf('doctor'), await phoneOf('pharmacist')]
  await goOnDuty(doctor, 'doctor')
  await goOnDuty(pharmacist, 'pharmacist')

  // The clerk asks for the patient.
  await openPage(shop, 'pages/remotePresc/doctor')
  await seen(shop).getByText('在线视频问诊').click()
  await tap(shop, '问医生：陈志远')
  await tap(shop, '添加')
  await seen(shop).getByPlaceholder('姓名').fill('欧阳&小<b>兰')
  await seen(shop).getByPlaceholder('手机号').fill('13900002222')
  await seen(shop).getByPlaceholder('身份证号').fill('11010119680412002X')
  await look(shop, 'new-patient')
  await tap(shop, '下一步')
  // The number is known under another name, which was wrong. Some servers correct nobody's.
  const [choice, name] = process.env.PLAIN ? ['就诊人是王秀兰', '王秀兰'] : ['登记有误，把王秀兰更正为欧阳&小<b>兰', '欧阳&小<b>兰']
  await shop.getByRole('button', { name: choice }).click()
  // By default this name contains an ampersand and a tag, so the text matches only if the page
  // shows it literally; rendered as HTML, the tag would vanish from the text.
  await seen(shop).getByText(name).click()
  await look(shop, 'consent')
  // Polling until exactly one button matches matters because a click on a locator with several
  // matches is rejected.
  await expect.poll(() => shop.getByRole('button', { name: '确认', exact: true }).count()).toBe(1)
  await shop.getByRole('button', { name: '确认', exact: true }).click()
  await tap(shop, '药品清单')
  await shop.getByPlaceholder('请输入药品名称').fill('二甲双胍')
  await tap(shop, '搜索')
  await tap(shop, '选择二甲双胍片')
  await tap(shop, '完成')
  await tap(shop, '下一步')
  await seen(shop)
    .getByPlaceholder(/简要描述病情/)
    .fill('口渴、多饮两周，血糖偏高')
  await tap(shop, '2型糖尿病')
  await look(shop, 'description')
  await tap(shop, '下一步')
  await seen(shop).getByText('正在等待医生接诊').waitFor()
  await look(shop, 'waiting')

  // The doctor takes the patient; the two see each other.
  await look(doctor, 'desk')
  await tap(doctor, '开始问诊')
  for (const page of [shop, doctor]) await seesOther(page)
  await look(shop, 'call')
  await look(doctor, 'call')
  await doctor.getByRole('button', { name: '开方' }).click()
  await seen(doctor).locator('.drug-card').getByText('用法 :').click()
  // Each key serves twice: as the row to tap and as the name of the dialog that opens, so 频次 opens
  // the dialog 频次, where 每日两次 is picked.
  for (const [row, choice] of Object.entries({ 用法: '饭后口服', 频次: '每日两次', 用量单位: '片' })) {
    await seen(doctor).getByText(row, { exact: true }).click()
    await doctor.getByRole('dialog', { name: row }).getByRole('button', { name: choice, exact: true }).click()
  }
  // Exact matching keeps 用量 from also matching the longer 用量单位.
  await seen(doctor).getByLabel('用量', { exact: true }).fill('1')
  await look(doctor, 'usage')
  await tap(doctor, '完成')
  await tap(doctor, '同步处方')
  // The shop must hold the shared draft before the diagnosis is edited below; otherwise the later
  // check could pass without any change having reached it.
  await shop.getByText('二甲双胍片').last().waitFor()
  await look(doctor, 'draft')
  await look(shop, 'draft')
  await seen(doctor).getByLabel('诊断信息').fill('2型糖尿病伴高血压')
  await tap(doctor, '提交处方')
  await answer(doctor, '签章并提交')
  await expect.poll(() => seen(doctor).getByText('等待药师审方').count()).toBe(1)
  // Changed after it was shared, it is read as it was handed in.
  await shop.getByRole('button', { name: '处方信息' }).click()
  await shop.getByText('诊断：2型糖尿病伴高血压').waitFor()
  await look(shop, 'review')

  // The pharmacist reads and seals.
  await tap(pharmacist, '开始审方')
  await seen(pharmacist).getByText('1.二甲双胍片').waitFor()
  await look(pharmacist, 'review')
  await tap(pharmacist, '审核通过并签名')

  // The shop rates, and everybody is free again.
  await seen(shop).getByText('处方审核通过').waitFor()
  await look(shop, 'rating')
  await tap(shop, '完成')
  await shop.getByText('评价成功').waitFor()
  await expect.poll(() => shop.getByRole('region', { name: '视频问诊' }).count()).toBe(0)
  await seen(doctor).getByText('今日开方数').waitFor({ timeout: 10_000 })
  await seen(pharmacist).getByText('今日审方数').waitFor()
  await arrivesAt(shop, '远程问诊中心')

  // The next request may point to it, and to the two that the platform knows under the same identity number.
  const [{ id: patientId }] = (await ask(shop, queryPatientInfoExactList, { keyword: '13900002222', pageNo: 1, pageSize: 10, ignoreNoCardFlag: '1' })).dataList!
  // An array here must match in length and order, so exactly three records are expected, with the
  // edited diagnosis first. Fields other than the two listed are ignored.
  expect(await ask(shop, queryPatientCashHistoryList, { patientId })).toMatchObject(
    ['2型糖尿病伴高血压', '2型糖尿病', '2型糖尿病'].map(diagnosisName => ({ diagnosisName, dataSource: 'MVRX' })),
  )
})
