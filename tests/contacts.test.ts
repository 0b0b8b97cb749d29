/*
 * Works through the contact lists of a doctor, an assistant and a pharmacist: finding people,
 * grouping them, giving them remarks and going on to a chat. The helpers at the top return
 * Playwright locators, which are looked up anew on each use, so they serve the contact tab as well
 * as the pages for picking and showing a group. Steps build on one another across phones: the
 * assistant opens the group that the doctor made and finds Kevin there under the doctor's remark.
 * Held answers are released only after the user has moved on, to show that a late one changes
 * nothing.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { getDoctorUserInfo } from '@/features/contacts/api'
import { addLeaveMsg } from '@/store/boardApi'
import { answer, arrivesAt, ask, holdAnswer, openPage, phoneOf, seen, tap, useApp } from './app'

useApp()

const openContacts = (page: Page) => page.locator('.tab-bar').getByRole('button', { name: '通讯录' }).click()
const rows = (page: Page) => seen(page).locator('.contact-row')
/**
 * The name is matched as a part of the row's text, so 张 fits many rows. Without first() Playwright
 * would refuse to click when more than one matches.
 */
const person = (page: Page, name: string) => rows(page).filter({ hasText: name }).first()
const box = (page: Page) => seen(page).getByPlaceholder('搜索患者姓名或手机号')

test('a doctor finds some among hundreds and puts them into a group, which the patient’s page and the assistant show', async () => {
  const doctor = await phoneOf('doctor')
  await openContacts(doctor)
  await rows(doctor).first().waitFor()
  await tap(doctor, 'Z')
  // Gives the distance of a letter's heading from the top of the window. It is read at one moment,
  // so a caller that has just caused scrolling has to poll it.
  const top = async (letter: string) => (await seen(doctor).getByRole('heading', { name: letter, exact: true }).boundingBox())!.y
  await expect.poll(() => top('Z')).toBeLessThan(150)
  await person(doctor, '张').waitFor()
  // Gives the middle of a letter's button: one at x 350, y 200 that is 20 wide and 16 high yields
  // 360 and 208.
  const place = async (letter: string) => {
    const { x, y, width, height } = (await seen(doctor).getByRole('button', { name: letter, exact: true }).boundingBox())!
    return [x + width / 2, y + height / 2] as const
  }
  // Dragging from B to M has to bring up M. The move to T comes after the button is released and
  // must not scroll any more, which would carry the heading of M upwards out of view.
  await doctor.mouse.move(...(await place('B')))
  await doctor.mouse.down()
  await doctor.mouse.move(...(await place('M')))
  await person(doctor, '马').waitFor()
  await doctor.mouse.up()
  await doctor.mouse.move(...(await place('T')))
  expect(await top('M')).toBeGreaterThan(100)
  // Of the hundreds of patients just a part may be in the document at a time.
  expect(await rows(doctor).count()).toBeLessThan(150)
  await box(doctor).fill('13700010291')
  await expect.poll(() => rows(doctor).allInnerTexts()).toEqual([expect.stringContaining('阿强')])
  await tap(doctor, '清除')

  await tap(doctor, '分组管理')
  await tap(doctor, '添加分组')
  await seen(doctor).getByPlaceholder('请输入分组名称').fill('<b>出院</b>随访')
  await seen(doctor).getByRole('button', { name: '确认' }).dblclick()
  // The pattern is tied to the start alone because more follows the name, such as the number of
  // members in （2） below. The tags in it have to show as text.
  const group = seen(doctor).getByRole('button', { name: /^<b>出院<\/b>随访/ })
  await group.waitFor()
  expect(await group.count()).toBe(1)
  await group.click()
  await seen(doctor).getByText('暂无患者,请添加').waitFor()

  await tap(doctor, '添加患者')
  // Saving with nobody chosen must be refused and leave the user on the page.
  await tap(doctor, '保存')
  await doctor.getByText('请先选择患者').waitFor()
  await person(doctor, '阿强').click()
  await box(doctor).fill('Kevin')
  await person(doctor, 'Kevin').click()
  // Two people are picked, the second under a search, and the reload must keep both. One checked
  // box is in the document at this point; that the other choice survived shows in the two rows of
  // the saved group.
  await doctor.reload()
  await person(doctor, '阿强').waitFor()
  expect(await seen(doctor).getByRole('checkbox', { checked: true }).count()).toBe(1)
  await tap(doctor, '保存')
  await arrivesAt(doctor, '分组详情')
  await expect.poll(() => rows(doctor).count()).toBe(2)

  await person(doctor, 'Kevin').click()
  await seen(doctor).getByText('<b>出院</b>随访').waitFor()
  // A record that arrives late takes nothing from whoever is writing.
  await tap(doctor, /^设置分组/)
  await arrivesAt(doctor, '设置分组')
  // The hold has to be in place before going back, because the return is what asks for the record
  // again.
  const release = await holdAnswer(doctor, /getDoctorUserInfo/)
  await doctor.goBack()
  await arrivesAt(doctor, '患者详情')
  await tap(doctor, '设置备注')
  await seen(doctor).getByPlaceholder('请输入备注').fill('凯文')
  // The wait is set up before the release, so the answer can't slip past. The remark is confirmed
  // only after the late record has come in, when it could have overwritten the field.
  const answered = doctor.waitForResponse(/getDoctorUserInfo/)
  release()
  await answered
  await tap(doctor, '确认')
  await seen(doctor).getByText('凯文').waitFor()

  const assistant = await phoneOf('assistant')
  await openContacts(assistant)
  await seen(assistant).getByRole('tab', { name: '分组' }).click()
  await tap(assistant, '<b>出院</b>随访（2）')
  await person(assistant, '凯文').click()
  await tap(assistant, '发起会话')
  await assistant.getByText('直接与患者聊天').click()
  await answer(assistant)
  // The chat bears the patient's own name, though the list showed the doctor's remark.
  await arrivesAt(assistant, 'Kevin')
})

test('an assistant sees the patients of the doctor who is chosen, whatever answer comes late', async () => {
  const page = await phoneOf('assistant')
  // The list asked for on opening is held back until another doctor has been chosen and that
  // doctor's patients are shown.
  const release = await holdAnswer(page, /queryDoctorBindUserList/)
  await openContacts(page)
  await tap(page, '林晓雯')
  // Just two digits fit: 42位患者 matches, 142位患者 does not.
  await seen(page).getByText(/^\d\d位患者$/).waitFor()
  const answered = page.waitForResponse(/queryDoctorBindUserList/)
  release()
  await answered
  // This search runs after the late answer. Had that answer replaced the list, 阿强 would be found
  // here, as happens once 陈志远 is chosen.
  await box(page).fill('阿强')
  await seen(page).getByText('没有找到相关患者').waitFor()
  await tap(page, '陈志远')
  await person(page, '阿强').waitFor()
  // The server has to refuse as well, not just the list leave the patient out.
  await expect(ask(page, getDoctorUserInfo, { cloudUserId: '70004', doctorId: '2002' })).rejects.toThrow('没有找到该患者')
})

test('what a pharmacist writes of a customer waits through a reload, and is kept once it has a name', async () => {
  const page = await phoneOf('pharmacist')
  await openContacts(page)
  await person(page, '阿强').click()
  await seen(page).getByPlaceholder('请填写描述').fill('对价格敏感')
  // Without a remark nothing is saved, so what the reload brings back is the unfinished entry.
  await tap(page, '完成')
  await page.getByText('请输入备注').first().waitFor()
  await page.reload()
  await expect.poll(() => seen(page).getByPlaceholder('请填写描述').inputValue()).toBe('对价格敏感')
  await seen(page).getByPlaceholder('请输入备注').fill('强哥')
  // Leaving for the chat has to keep the remark too; 完成 has not been tapped since it was written.
  await tap(page, '发送消息')
  await arrivesAt(page, '强哥')
  await page.goBack()
  await tap(page, '完成')
  await arrivesAt(page, '通讯录')
  // The search still finds the customer by the original name, while the row shows the remark.
  await box(page).fill('阿强')
  await person(page, '强哥').waitFor()

  // Who writes to a pharmacist and has no other is a customer from then on.
  const newcomer = await phoneOf('newcomer')
  await ask(newcomer, addLeaveMsg, { fromUserId: '1002', toUserId: '2101', doctorId: '2101', msgType: 'LEAVE_MSG_TYPE_TXT', msgJson: '请问有货吗' })
  // The message was sent from another phone after this list was loaded; the reload fetches the
  // list anew.
  await page.reload()
  await box(page).fill('李建国')
  await person(page, '李建国').click()
  await seen(page).getByPlaceholder('请输入备注').fill('老李')
  await tap(page, '完成')
  await openPage(page, 'pages/doctorIM/messageBoard')
  await seen(page).getByText('老李').first().waitFor()
})
