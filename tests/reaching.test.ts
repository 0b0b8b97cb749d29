/*
 * Drives several phones at once through group messages, posts and articles, and checks on one what
 * was done on another. Most steps go through the pages, and the outcome is read on the other phone
 * or asked of the API; the test of who may write for whom uses the API alone. The texts typed into
 * the forms, such as 停诊 or 饭前嚼服, serve later as filters for rows and posts, so they mustn't occur
 * in data that is already there.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { queryDoctorRemindList } from '@/features/messages/api'
import {
  addDoctorDynamic,
  addDoctorSendInfo,
  delDoctorDynamic,
  editArticleShowFlag,
  getDoctorSendinfo,
  getIhospCmsArticleById,
  type NewSend,
  queryDoctorSendList,
  queryMyDynamicList,
} from '@/features/outreach/api'
import { accounts, answer, arrivesAt, ask, backAt, expectErrors, loseAnswer, openPage, openPhone, phoneOf, seen, smsCode, tap, useApp } from './app'

useApp()

/**
 * Pages that lie below can still be in the document with title bars of their own, so the last bar
 * is taken.
 */
const bar = (page: Page, name: string) => page.locator('.title-bar').last().getByRole('button', { name }).click()
const reminders = (page: Page, words: string) => seen(page).locator('.reminder-row', { hasText: words })

/** Chooses a patient by name on the page of the recipients. */
async function choosePatient(page: Page, name: string, entry: RegExp) {
  await tap(page, entry)
  await seen(page).getByPlaceholder('搜索患者姓名或手机号').fill(name)
  await seen(page).getByRole('checkbox', { name }).click()
  await bar(page, '完成')
  // The count is fixed at one, so this helper only fits a page on which nobody has been chosen
  // yet.
  await seen(page).getByText(`已选1人：${name}`).waitFor()
}

test('a message reaches each patient once, at once, and goes out again in another form', async () => {
  const [doctor, patient] = [await phoneOf('doctor'), await phoneOf('patient')]
  await openPage(patient, 'pages/new-message/doctorRemind')
  // An older reminder shows that the list has loaded. What is sent from here on has to arrive on
  // the open page, without a reload.
  await reminders(patient, '饮食课').waitFor()

  await openPage(doctor, 'pages/doctorIM/message/send')
  // A missing text is refused before missing recipients are, so it takes two taps to see both
  // warnings.
  await tap(doctor, '立即群发')
  await doctor.getByText('请填写发送内容').waitFor()
  await seen(doctor).getByPlaceholder('请输入').fill('下周二<b>停诊</b>一天')
  await tap(doctor, '立即群发')
  await doctor.getByText('请先选择患者').waitFor()
  await seen(doctor).getByText('发送到:').click()
  await choosePatient(doctor, '王秀兰', /从通讯录选择/)
  await bar(doctor, '完成')
  await seen(doctor).getByText('王秀兰').waitFor()

  // What was written and chosen outlives a reload; a lost answer and a second tap send nothing twice.
  await backAt(doctor, 1)
  await doctor.reload()
  // Set after the reload and before the tap, so that the answer that gets lost is the one to the
  // sending.
  await loseAnswer(doctor, /addDoctorSendInfo/)
  await tap(doctor, '立即群发')
  await doctor.getByText('消息将发送给1位患者：王秀兰').waitFor()
  await answer(doctor, '发送')
  await doctor.getByText('请求失败').waitFor()
  // The form has to survive the failure, as nothing is filled in again before this second attempt.
  await seen(doctor).getByRole('button', { name: '立即群发' }).dblclick()
  await answer(doctor, '发送')
  await doctor.getByText('发送成功').waitFor()
  await reminders(patient, '停诊').waitFor()
  // Two attempts, the second with a double click, lie behind this one row. If both had been
  // stored, two rows would match and the test would fail.
  expect(await reminders(patient, '停诊').count()).toBe(1)
  const [sent] = (await ask(doctor, queryDoctorSendList, { pageNo: 1, pageSize: 20 })).dataList!
  expect(sent.sendUserList).toMatchObject([{ toUserName: '王秀兰' }])
  // The same message read by a recipient carries no list of recipients, so a patient doesn't learn
  // who else was written to.
  expect((await ask(patient, getDoctorSendinfo, { id: sent.id })).sendUserList).toBeUndefined()

  await openPage(doctor, 'pages/doctorIM/message/his')
  // A click needs a single match, and more than one message may have gone to one person.
  await seen(doctor)
    .getByRole('button', { name: /已发送\(1人\)/ })
    .first()
    .click()
  await bar(doctor, '重新编辑')
  await seen(doctor).getByPlaceholder('请输入').fill('改为下周三停诊')
  await tap(doctor, '发送消息')
  await answer(doctor, '发送')
  await reminders(patient, '改为下周三').waitFor()
  await arrivesAt(doctor, '消息详情')
  // The lost answer appears in the browser as a failed request, which this test brings about
  // itself.
  await expectErrors(/ERR_FAILED/)
})

test('nobody is counted among the recipients of a message who has left since they were chosen', async () => {
  const [doctor, leaving] = [await phoneOf('doctor'), await phoneOf('newcomer')]
  // 1001 is the patient who stays, 1002 the newcomer who closes the account below, so the number
  // of recipients has to fall from 2 to 1.
  const message = { sendUserId: '2001', msgType: 'IMG_TEXT', msgContent: '请按时复查', sendScopeType: 'PART', scopeUserIdList: ['1001', '1002'] } satisfies NewSend
  await ask(doctor, addDoctorSendInfo, message)
  // A page of one row is enough to fetch the message just sent, as long as the newest comes first.
  const [{ id, sendUserList }] = (await ask(doctor, queryDoctorSendList, { pageNo: 1, pageSize: 1 })).dataList!
  expect(sendUserList).toHaveLength(2)
  await openPage(doctor, `pages/doctorIM/message/editor?id=${id}`)
  // Both have to be counted while both accounts exist; otherwise the 1 at the end could come from
  // a list that never held two.
  await seen(doctor).getByText(/^2人/).waitFor()
  await openPage(leaving, 'pages/me/components/destroyConfirm')
  await tap(leaving, '获取验证码')
  // The countdown shows that a code was requested, and only then is it looked up.
  await seen(leaving).getByText('秒后重新获取').waitFor()
  await seen(leaving)
    .getByPlaceholder('验证码')
    .fill(await smsCode(accounts.newcomer))
  await tap(leaving, '确定')
  await answer(leaving, '注销账号')
  await leaving.getByText('注销成功').waitFor()
  // The editor has stayed open since it showed 2人, so the number in the question has to be worked
  // out anew and not taken from what the page knew.
  await tap(doctor, '发送消息')
  await doctor.getByText('消息将发送给1位患者：王秀兰').waitFor()
})

test('a post is read by everybody and reminds those who were chosen, until it is taken back', async () => {
  const [doctor, patient] = [await phoneOf('doctor'), await phoneOf('patient')]
  await openPage(patient, 'pages/patientIM/trends/main')
  await openPage(doctor, 'pages/doctorIM/trends/main')
  await tap(doctor, '发药品')
  await bar(doctor, '确认')
  await doctor.getByText('请先选择药品').waitFor()
  await seen(doctor).getByRole('tab', { name: '全部药品' }).click()
  // Panels of the other tabs can stay in the document as inert ones, and the same medicine might
  // be listed there, too.
  await seen(doctor).locator('[role=tabpanel]:not([inert])').getByRole('radio', { name: '阿卡波糖片' }).click()
  await bar(doctor, '确认')
  await seen(doctor).getByPlaceholder('请输入').fill('饭前嚼服')
  // Another choice costs nothing of what is written.
  await tap(doctor, '重新选择药品')
  await seen(doctor).getByRole('tab', { name: '全部药品' }).click()
  await seen(doctor).locator('[role=tabpanel]:not([inert])').getByRole('radio', { name: '格列美脲片' }).click()
  await bar(doctor, '确认')
  await seen(doctor).getByText('格列美脲片').waitFor()
  expect(await seen(doctor).getByPlaceholder('请输入').inputValue()).toBe('饭前嚼服')
  // With the reminder switched on, the post can't go out until patients are chosen, which the next
  // tap shows.
  await seen(doctor).getByRole('switch').click()
  await tap(doctor, '发布')
  await doctor.getByText('请先选择患者').waitFor()
  await seen(doctor).getByText('谁可以看').click()
  await seen(doctor)
    .getByRole('radio', { name: /部分患者/ })
    .click()
  await bar(doctor, '完成')
  // getAttribute reads only once, so it is polled until the page of the recipients is in view.
  // Otherwise choosePatient could start on the page that is just closing.
  await expect.poll(() => seen(doctor).getAttribute('aria-label')).toBe('收件人')
  await choosePatient(doctor, '王秀兰', /从我的患者选择/)
  await bar(doctor, '完成')
  await tap(doctor, '发布')
  await doctor.getByText('将提醒1位患者：王秀兰').waitFor()
  await answer(doctor, '发布')
  await arrivesAt(doctor, '我的动态')

  // The patient's page was opened before the post existed, so finding it there also shows that an
  // open list takes in new posts.
  const post = (page: Page) => seen(page).locator('.post-item', { hasText: '饭前嚼服' })
  await post(patient).getByRole('button', { name: '点赞' }).click()
  // The click returns before the like has reached the server, so the count is asked for until it
  // is 1.
  await expect.poll(async () => (await ask(doctor, queryMyDynamicList, { doctorIds: '2001', pageNo: 1, pageSize: 1 })).dataList![0].thumbUpCnt).toBe(1)
  // Reminders without a post are dropped by the optional chaining. The rest are counted, not just
  // searched for, so a post that reminds twice would give 2.
  const reminded = async () =>
    (await ask(patient, queryDoctorRemindList, { id: '1001', pageNo: 1, pageSize: 0 })).dataList!.filter(({ docDynamicResp }) => docDynamicResp?.dynamicContent === '饭前嚼服')
      .length
  expect(await reminded()).toBe(1)

  await post(doctor).getByRole('button', { name: '删除动态' }).click()
  // Without exact the name would also match 删除动态, the button that led to this question.
  await doctor.getByRole('button', { name: '删除', exact: true }).click()
  await post(doctor).waitFor({ state: 'detached' })
  // Nobody touches the patient's phone here: the post has to vanish from a page that is already
  // open, and its reminder goes with it.
  await post(patient).waitFor({ state: 'detached' })
  expect(await reminded()).toBe(0)
})

test('nobody writes in the name of another doctor, nor to the patients of another', async () => {
  const [assistant, second] = [await phoneOf('assistant'), await phoneOf('secondDoctor')]
  const message = { msgType: 'IMG_TEXT', msgContent: '您好', sendScopeType: 'PART' } as const
  const post = { dynamicContent: '您好', dynamicType: 'IMG_TEXT', scopeType: 'PUBLIC', scopeUserIdList: [], remindFlag: '0', dataList: [] } as const
  // 70010 belongs to the doctor whom the assistant serves, and to no other.
  await ask(assistant, addDoctorSendInfo, { ...message, sendUserId: '2001', scopeUserIdList: ['70010', '70010'] })
  // The call before this one went through, even with the patient listed twice. What matters here
  // is the other sender: the assistant may write for 2001 but not for 2005.
  await expect(ask(assistant, addDoctorSendInfo, { ...message, sendUserId: '2005', scopeUserIdList: ['70010'] })).rejects.toThrow('您无权')
  await expect(ask(second, addDoctorSendInfo, { ...message, sendUserId: '2001', scopeUserIdList: ['70010'] })).rejects.toThrow('您无权')
  // Now the second doctor writes as 2005, so the check of the sender passes and it is the patient
  // who is refused.
  await expect(ask(second, addDoctorSendInfo, { ...message, sendUserId: '2005', scopeUserIdList: ['70010'] })).rejects.toThrow('不是该医生的患者')
  // The lists are given anew because as const makes those in post readonly, and a readonly list
  // doesn't fit where a mutable array is wanted.
  await expect(ask(second, addDoctorDynamic, { ...post, scopeUserIdList: [], dataList: [], doctorId: '2001' })).rejects.toThrow('您无权')
  await expect(ask(second, delDoctorDynamic, { id: 'dy1' })).rejects.toThrow('您无权删除该动态')
  await expect(ask(second, editArticleShowFlag, { id: 'da1', showFlag: 2 })).rejects.toThrow('您不能修改该文章')
  // What isn't published yet is read by those who look after it.
  const draft = { id: 'da6', releasedFlag: '0' } as const
  expect(await ask(assistant, getIhospCmsArticleById, draft)).toMatchObject({ editableFlag: '0' })
  // The refusal is the one a patient reads in the next test, so a doctor who has no part in the
  // article is treated like other readers.
  await expect(ask(second, getIhospCmsArticleById, draft)).rejects.toThrow('该文章已取消发布')
})

test('an article is read by patients while its author publishes it', async () => {
  const [doctor, patient] = [await phoneOf('doctor'), await phoneOf('patient')]
  await openPage(doctor, 'pages/doctorIM/message/articleDetail?id=da3')
  await tap(doctor, '取消发布')
  await doctor.getByRole('button', { name: '是' }).click()
  // exact keeps this from matching 取消发布, which contains the same word and stood here before.
  await seen(doctor).getByRole('button', { name: '发布', exact: true }).waitFor()
  await openPage(patient, 'pages/doctorIM/message/articleDetail?id=da3')
  const retry = seen(patient).getByRole('button', { name: '该文章已取消发布，点此重试' })
  await retry.waitFor()
  await tap(doctor, '发布')
  await doctor.getByRole('button', { name: '是' }).click()
  await seen(doctor).getByRole('button', { name: '取消发布' }).waitFor()
  // The patient's page still shows the refusal after the article is out again; the retry fetches
  // it without a reload.
  await retry.click()
  await tap(patient, '咨询')
  await arrivesAt(patient, '陈志远')

  // Whoever was sent it has no account yet, and finds it again after the log-in.
  const stranger = await openPhone('stranger', { path: 'pages/doctorIM/message/articleDetail?id=da3' })
  await tap(stranger, '咨询')
  // The log-in borrows the patient's account. What counts is that it leads back to the article
  // with which the phone was opened.
  await seen(stranger).getByPlaceholder('手机号').fill(accounts.patient)
  await seen(stranger).getByPlaceholder('密码').fill('123456')
  await seen(stranger).getByRole('checkbox', { name: '同意用户协议和隐私政策' }).click()
  await tap(stranger, '登录')
  await arrivesAt(stranger, '文章详情')
})

test('a doctor posts an article that is published on the way, and is asked before a message goes to all', async () => {
  const doctor = await phoneOf('doctor')
  await openPage(doctor, 'pages/doctorIM/trends/main')
  await tap(doctor, '发图文')
  await tap(doctor, '发布')
  await doctor.getByText('请填写动态内容或添加图片').waitFor()
  await doctor.goBack()

  await tap(doctor, '发文章')
  const draft = seen(doctor).getByRole('article').filter({ hasText: '[未发布]' })
  // The title is read from the page, so it doesn't matter which article is the unpublished one,
  // but there may be only one, as innerText throws on several matches. The mark is cut off because
  // it goes away on publishing: [未发布]A becomes A.
  const title = (await draft.locator('b').innerText()).replace('[未发布]', '')
  await draft.getByRole('button').click()
  await tap(doctor, '发布')
  await doctor.getByRole('button', { name: '是' }).click()
  await seen(doctor).getByRole('button', { name: '取消发布' }).waitFor()
  await doctor.goBack()
  // The list lay below while the article was published, and it has to have dropped the mark by the
  // time it is in view again.
  await seen(doctor).getByRole('article').filter({ hasText: title, hasNotText: '[未发布]' }).waitFor()
  await seen(doctor).getByRole('radio', { name: title }).click()
  await bar(doctor, '确认')
  await tap(doctor, '发布')
  await arrivesAt(doctor, '我的动态')
  await seen(doctor).locator('.post-item').first().getByText(title).waitFor()

  await openPage(doctor, 'pages/doctorIM/message/send')
  await seen(doctor).getByPlaceholder('请输入').fill('国庆期间停诊')
  await seen(doctor).getByText('发送到:').click()
  await seen(doctor)
    .getByRole('radio', { name: /所有患者/ })
    .click()
  await bar(doctor, '完成')
  await tap(doctor, '立即群发')
  await answer(doctor, '再看看')
  // After 再看看 the newest message must still be another one. The form keeps its text and
  // recipients, so the next tap asks the same question again.
  expect((await ask(doctor, queryDoctorSendList, { pageNo: 1, pageSize: 1 })).dataList![0].msgContent).not.toBe('国庆期间停诊')
  await tap(doctor, '立即群发')
  await answer(doctor, '发送')
  await doctor.getByText('发送成功').waitFor()
})

test('a message keeps its own recipients while its doctor looks at a former one', async () => {
  const doctor = await phoneOf('doctor')
  await openPage(doctor, 'pages/doctorIM/message/send')
  // A locator is looked up anew at each use, so this one finds the button of whichever message is
  // in view: the new one or the former one.
  const recipients = seen(doctor).getByRole('button', { name: /^发送到/ })
  await recipients.click()
  await choosePatient(doctor, '侯芳', /从通讯录选择/)
  // Who goes back has chosen, too.
  await doctor.goBack()
  await recipients.getByText('1人：侯芳').waitFor()
  await bar(doctor, '历史')
  await seen(doctor)
    .getByRole('button', { name: /已发送/ })
    .last()
    .click()
  await bar(doctor, '重新编辑')
  await arrivesAt(doctor, '编辑消息')
  await recipients.waitFor()
  // The former message has to come with the recipients it was sent to, not with the one just
  // chosen for the new message.
  expect(await recipients.innerText()).not.toContain('侯芳')
  // The titles follow the pages from the top down. Each is awaited before the next step back, so
  // that no step hits a page that is still closing.
  for (const title of ['消息详情', '历史群发', '消息群发']) {
    await doctor.goBack()
    await arrivesAt(doctor, title)
  }
  expect(await recipients.innerText()).toContain('1人：侯芳')
})
