/*
 * Drives written consultations through the app's pages on several phones at once and checks what
 * each side gets to see. The partner hospital's side is played by `outside`, while the chain's own
 * doctor and pharmacist have phones of their own. `ask` calls an API function directly from a
 * phone, for setting things up, for refusals and for values such as the unread count. Both tests
 * are one long sequence: each step builds on the state left by those before it, so steps can't be
 * reordered freely.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { getDivuduImChatLog, queryMsgList, sendDoctorMsg, sendMsg } from '@/features/chat/api'
import { applyInquiry, getCommunicationById, type NewTask } from '@/features/counter/api'
import { addDoctorPrescByPrescId } from '@/features/prescRecords/api'
import { duties } from '@/store/diagnoseDoctor'
import { answer, arrivesAt, ask, backAt, expectErrors, goOnDuty, loseAnswer, openPage, openPhone, outside, phoneOf, pickPictures, pocket, seen, signIn, tap, useApp } from './app'

// Consultations without a call: at the partner hospital, and with one of the chain's own doctors.

useApp()

/**
 * Returns once the button is tapped, not once the message has arrived, so callers go on to wait
 * with `said` or a poll, often on the other phone.
 */
async function write(page: Page, text: string) {
  await seen(page).getByLabel('消息', { exact: true }).fill(text)
  await tap(page, '发送')
}
/**
 * Takes the last match, since a text may stand in the log more than once and Playwright refuses to
 * wait on several elements. It shows that the text is there, not that it is new.
 */
const said = (page: Page, text: string | RegExp) => seen(page).getByRole('log').getByText(text).last().waitFor()

test('a shop follows its inquiry at the partner hospital from the request to the prescription', async () => {
  const shop = await phoneOf('shop')
  await openPage(shop, 'pages/remotePresc/doctor')
  await arrivesAt(shop, '远程问诊中心')
  const request = {
    shopId: 's1',
    patientId: 'cp1',
    patientName: '张桂芳',
    patientPhone: '13800000031',
    patientIdcard: '110105195503122348',
    patientSaid: '口渴<b>三天</b>',
    diagnosisName: '2型糖尿病',
    wantDrugList: [{ drugId: 'g01', drugNum: 2 }],
  }
  const { mvrxCommunicationId: id } = (await ask(shop, applyInquiry, request as unknown as NewTask))!
  await openPage(shop, `pages/remotePresc/divuduChat/index?id=${id}`)
  // The tags must appear as typed. If the log rendered them as markup, this text would not be
  // found.
  await said(shop, '口渴<b>三天</b>')
  // Counts the progress steps marked as current: 1 after the request, 3 once the hospital's doctor
  // has taken it, 4 once there is a prescription. Until the doctor comes, the shop has no field to
  // write in.
  const done = () => seen(shop).locator('[aria-current=step]').count()
  expect([await done(), await seen(shop).getByLabel('消息', { exact: true }).count()]).toEqual([1, 0])

  await outside('合作医院接诊')
  // The hospital acts outside the page, which catches up in its own time, so the count is polled
  // instead of read once.
  await expect.poll(done).toBe(3)
  await write(shop, '没有其他不适')
  await said(shop, '没有其他不适')
  // Who has left hears that the hospital's doctor has written.
  await shop.goBack()
  await arrivesAt(shop, '远程问诊中心')
  await outside('合作医院回复')
  await shop.getByText('张桂芳的医生发来新消息').waitFor()
  await answer(shop, '查看')
  const marked = seen(shop).getByRole('article').filter({ hasText: '医生发来1条新消息' })
  await marked.getByRole('button', { name: '咨询记录' }).click()
  await said(shop, /服用多久/)
  await outside('合作医院开方')
  await said(shop, '已开方')
  await expect.poll(done).toBe(4)
  await seen(shop).getByText('正在等待药师审核').waitFor()
  // Who can't be told that a pharmacist is still to read it isn't told that all is done.
  await shop.route(/getCommunicationById/, route => route.abort())
  await shop.reload()
  // The exact name matters: the longer label tapped further down, which promises a review result,
  // begins with the same words and would match too.
  await seen(shop).getByRole('button', { name: '关闭对话框', exact: true }).waitFor()
  const retry = seen(shop).getByRole('button', { name: '咨询状态获取失败，点此重试' })
  await retry.waitFor()
  await shop.unroute(/getCommunicationById/)
  // On a slow phone the connection comes back only now, and the app asks again by itself.
  await retry.click({ timeout: 3000 }).catch(() => {})
  await expectErrors(/net::ERR/)
  // The request carries the user id under which the shop writes, yet the manager is refused:
  // naming that id is not enough to read the log.
  await expect(ask(await phoneOf('manager'), getDivuduImChatLog, { outOrderId: id, loginUserId: '3001', prescReqSystem: 'MVRX', pageNo: 1, pageSize: 15 })).rejects.toThrow(
    '您无权查看该问诊',
  )
  await tap(shop, '关闭对话框，稍后查看审核结果')
  await arrivesAt(shop, '远程问诊中心')
  // Without the centre below, the way back leads past the records to the tabs.
  await shop.goBack()
  await backAt(shop, 0)
  await openPage(shop, 'pages/remotePresc/presc/recordPresc')
  await seen(shop).getByRole('article').filter({ hasText: '张桂芳' }).getByRole('button', { name: '咨询记录' }).click()
  await arrivesAt(shop, '图文问诊')
  await shop.goBack()
  await backAt(shop, 0)

  // One that is never answered can be taken back, and asked for anew.
  const other = { ...request, patientId: 'cp2', patientName: '周德全' } as unknown as NewTask
  await ask(shop, applyInquiry, other)
  await openPage(shop, 'pages/remotePresc/presc/recordPresc')
  const inquiry = seen(shop).getByRole('article').filter({ hasText: '周德全' }).first()
  await inquiry.getByRole('button', { name: '取消问诊' }).click()
  await answer(shop, '取消问诊')
  // Closing has to be complete before the same request is sent again. `ask` rejects when the
  // server refuses, so the second request needs no check of its own.
  await inquiry.getByText('已关闭').waitFor()
  await ask(shop, applyInquiry, other)
})

test('a doctor answers a shop in writing and prescribes; a pharmacist’s refusal brings the draft back', async () => {
  const [shop, doctor] = [await phoneOf('shop'), await phoneOf('secondDoctor')]
  // This consultation is already among the records, with a first message from the patient's side,
  // so nothing has to be applied for here.
  await openPage(shop, 'pages/remotePresc/presc/recordPresc')
  await seen(shop).getByRole('article').filter({ hasText: '冯桂英' }).getByRole('button', { name: '咨询记录' }).first().click()
  await arrivesAt(shop, '马建平--医生')
  await said(shop, /自测血压/)

  await openPage(doctor, 'pages/mvrxDoctor/main')
  await tap(doctor, '开始问诊')
  await arrivesAt(doctor, '图文接诊')
  await said(shop, '医生已接诊')
  await tap(doctor, '沟通患者')
  await write(doctor, '最近头晕吗？')
  await said(shop, '最近头晕吗？')
  // Whose phone lies in a pocket meanwhile still has it to read.
  const unread = async () => (await ask(shop, getCommunicationById, { id: 'written1' })).unReadCnt
  // The page has to be hidden before the doctor writes, or the open chat could count the message
  // as read at once.
  await pocket(shop, 'hidden')
  await write(doctor, '心慌吗？')
  await expect.poll(unread).toBe(1)
  // The poll stops at the first 1 it sees. Reading again after a pause shows that the hidden page
  // doesn't mark the message as read a moment later.
  await shop.waitForTimeout(600)
  expect(await unread()).toBe(1)
  await pocket(shop, 'visible')
  await said(shop, '心慌吗？')
  await expect.poll(unread).toBe(0)
  // What the doctor doesn't have yet is marked in the list until then.
  await shop.route(/sendMsg/, route => route.fulfill({ json: { resultCode: 1, resultMessage: '系统维护中' } }), { times: 1 })
  // Only this first attempt meets the faked refusal. `times: 1` lets the resend below through to
  // the server.
  await write(shop, '不头晕')
  await seen(shop).getByText('系统维护中').waitFor()
  await shop.goBack()
  const record = seen(shop).getByRole('article').filter({ hasText: '[未发送] 不头晕' })
  await record.getByRole('button', { name: '咨询记录' }).click()
  await tap(shop, '点击重发')
  await said(doctor, '不头晕')
  await tap(shop, '发送图片')
  await pickPictures(shop, 'public/static/seed/article-01.png')
  await seen(doctor).getByRole('button', { name: '查看图片' }).waitFor()
  // Whoever works beside the clerk reads it, and why nothing can be written.
  const colleague = await openPhone('beside')
  await signIn(colleague, '13800000033')
  await openPage(colleague, 'pages/remotePresc/presc/recordPresc')
  await seen(colleague).getByRole('article').filter({ hasText: '冯桂英' }).getByRole('button', { name: '咨询记录' }).first().click()
  await said(colleague, '最近头晕吗？')
  await seen(colleague).getByText('该问诊由同事发起，您可以查看，不能发言').waitFor()
  expect(await seen(colleague).getByRole('textbox').count()).toBe(0)

  await doctor.goBack()
  await arrivesAt(doctor, '图文接诊')
  await seen(doctor).getByText('用法 :').click()
  // Each key is both the row to tap and the name of the dialog it opens. With the dose of 1 filled
  // in afterwards, the choices read 饭后口服，一次1片，每日两次, which is checked again after the refusal.
  for (const [row, choice] of Object.entries({ 用法: '饭后口服', 频次: '每日两次', 用量单位: '片' })) {
    await seen(doctor).getByText(row, { exact: true }).click()
    await doctor.getByRole('dialog', { name: row }).getByRole('button', { name: choice, exact: true }).click()
  }
  // Exact, because the label 用量 is also the beginning of 用量单位.
  await seen(doctor).getByLabel('用量', { exact: true }).fill('1')
  await tap(doctor, '完成')
  // The server takes the prescription, but its answer gets lost.
  await loseAnswer(doctor, /submitDiagnosePresc/)
  await tap(doctor, '提交处方')
  await answer(doctor, '签章并提交')
  // The doctor gets past the form although the answer was lost, and the card in the shop's log
  // then shows that the prescription was stored.
  await arrivesAt(doctor, '视频接诊')
  await expectErrors(/ERR_FAILED/)
  await said(shop, '电子处方')
  await said(shop, '高血压')
  await seen(shop).getByText('正在等待药师审核').waitFor()

  const pharmacist = await phoneOf('pharmacist')
  await goOnDuty(pharmacist, 'pharmacist')
  await seen(pharmacist).locator('article', { hasText: '冯桂英' }).getByRole('button').click()
  // The strength stands beside the dose.
  await seen(pharmacist)
    .getByText(/^1\.\S+ \d+mg.*一次1片/)
    .waitFor()
  await tap(pharmacist, '审核不通过')
  await pharmacist.getByPlaceholder('请输入审核理由').fill('剂量过大')
  await pharmacist.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await said(shop, '药师审核未通过：剂量过大')
  // The sealed document would look valid.
  const card = seen(shop).locator('.card-frame', { hasText: '电子处方' }).last()
  await card.getByText('审核不通过').waitFor()
  await card.getByRole('button', { name: '查看详情' }).click()
  await seen(shop).getByText('药师未通过该处方，请勿使用').waitFor()
  await shop.goBack()
  await card.waitFor()
  await seen(doctor).locator('article', { hasText: '冯桂英' }).getByRole('button').click()
  await seen(doctor).getByText('药师审核未通过：剂量过大').waitFor()
  // The dosage chosen before the refusal is still filled in, so the doctor can submit again
  // without entering it anew.
  await seen(doctor).getByText('用法 : 饭后口服，一次1片，每日两次').waitFor()
  await tap(doctor, '重新提交')
  await answer(doctor, '签章并提交')
  await arrivesAt(doctor, '视频接诊')
  await seen(pharmacist).locator('article', { hasText: '冯桂英' }).getByRole('button').click()
  await tap(pharmacist, '审核通过并签名')
  await said(shop, '药师审核已通过')
  // With the approval the consultation is over for the shop: the field for writing disappears.
  await expect.poll(() => seen(shop).getByLabel('消息', { exact: true }).count()).toBe(0)

  // Nobody writes on the other's side, twice the same, or after the end.
  const body = JSON.stringify({ cmd: '5001', content: { msgType: 'txt', msgContent: 'x', cid: 'written2' } })
  const line = { requestId: 'written2', sendUserId: '3001', body }
  await expect(ask(shop, sendDoctorMsg, line)).rejects.toThrow('您无权')
  // Both sends succeed, but they share a key, so the second adds nothing: the total of 2 below
  // includes this line once.
  for (const key of ['1', '1']) await ask(shop, sendMsg, { ...line, key })
  expect((await ask(shop, queryMsgList, { requestId: 'written2', userId: '3001', pageNo: 1, pageSize: 15 })).totalCount).toBe(2)
  await tap(doctor, '开始问诊')
  await tap(doctor, '结束问诊')
  await answer(doctor, '结束问诊')
  await arrivesAt(doctor, '视频接诊')
  // Without a key the line can't pass for a repeat of the earlier one, so it is the end of the
  // consultation that stops it.
  await expect(ask(shop, sendMsg, line)).rejects.toThrow('该问诊已结束')

  // The next visit to this doctor is a call, for which somebody has to be there.
  const former = { clearFlag: '1', prescId: 'pwritten1', patientUserId: '3001', terminalId: '', version: '' } as const
  await expect(ask(shop, addDoctorPrescByPrescId, former)).rejects.toThrow('医生已离线')
  await ask(doctor, duties.doctor.goOn, { id: '2005', appId: 'APP' })
  // The same request as before, so the doctor's going on duty is all that has changed between
  // refusal and success.
  const id = await ask(shop, addDoctorPrescByPrescId, former)
  expect(await ask(shop, getCommunicationById, { id })).toMatchObject({ communicationType: 'VIDEO', connectState: 'WAIT_CONNECT' })
})
