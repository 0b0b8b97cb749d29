/*
 * Follows what doctors send out to many people: posts, reminders, group messages and broadcasts,
 * and what readers do with them. The tests act on the screen and compare it with the server's own
 * counts, fetched through ask. Several of them delay, abort or rewrite replies, because the point
 * is what the page shows when an answer is lost or its data has grown old. Such routes are set
 * just before the step they are meant for.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { getUserFavorCount } from '@/features/links/api'
import { queryDoctorGrpUserList, saveDoctorGrpUsers } from '@/features/contacts/api'
import { getMessageGroupCnt } from '@/features/messages/api'
import { addDoctorSendInfo, getDoctorSendinfo, getDynamicInfo } from '@/features/outreach/api'
import { answer, arrivesAt, ask, backAt, expectErrors, fetchHere, loseAnswer, openPage, openPhone, phoneOf, seen, tap, useApp } from './app'

useApp()

const post = (page: Page, words: string) => seen(page).locator('.post-item', { hasText: words })

test('a like counts once for each user, however often it is tapped and whatever answer is lost', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/patientIM/trends/main')
  const newest = post(page, '天气转凉')
  const like = newest.getByRole('button', { name: '点赞' })
  // The label carries the count and aria-pressed the user's own state; read as a pair, they must
  // change together.
  const looks = async () => [await like.getAttribute('aria-label'), await like.getAttribute('aria-pressed')]

  // The list isn't read again, which would tell what became of the lost answer.
  await like.waitFor()
  // A handler that does nothing leaves the request pending, so the list on screen stays as it was.
  await page.route(/queryViewableDynamicList/, () => {})
  await loseAnswer(page, /thumbupDoctorDynamic/)
  await like.click()
  await page.getByText('请求失败').waitFor()
  // With its answer lost, the like isn't shown: the page goes back to the state that it knows.
  expect(await looks()).toEqual(['点赞 18', 'false'])
  // The delay of 300 ms lets the second tap fall while the first one is still under way.
  await page.route(/thumbupDoctorDynamic/, route => setTimeout(() => route.continue(), 300), { times: 1 })
  await like.click()
  await like.click()
  // One more than 18, despite the lost attempt and the double tap.
  await expect.poll(looks).toEqual(['点赞 19', 'true'])
  await newest.getByRole('button', { name: '收藏' }).click()
  await page.getByText('已收藏').waitFor()

  const other = await phoneOf('newcomer')
  // Three readings by the newcomer leave the views at 321, and the patient's reading makes it 322:
  // views count by user. The totals for likes are the same for both, while the flags tell each
  // reader's own state.
  for (let times = 0; times < 2; times++) await ask(other, getDynamicInfo, { id: 'dy1' })
  expect(await ask(other, getDynamicInfo, { id: 'dy1' })).toMatchObject({ thumbUpCnt: 19, thumbUpFlag: '0', collectCnt: 7, collectFlag: '0', viewCnt: 321 })
  expect(await ask(page, getDynamicInfo, { id: 'dy1' })).toMatchObject({ thumbUpCnt: 19, thumbUpFlag: '1', collectCnt: 7, collectFlag: '1', viewCnt: 322 })

  // The like can still be withdrawn, which brings the count back to 18 and not to 17.
  await like.click()
  await expect.poll(looks).toEqual(['点赞 18', 'false'])
  await expectErrors(/ERR_FAILED/)
})

test('the feed searches words, not markup, and unfolds what is long', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/patientIM/trends/main')
  const long = post(page, '换季咳嗽')
  const height = async () => (await long.locator('.rich-text').boundingBox())!.height
  await long.getByRole('button', { name: '展开' }).click()
  const unfolded = await height()
  await long.getByRole('button', { name: '收起' }).click()
  // Measured after folding, as the folded text is what has the two-lines class. Unfolded, it must
  // be more than twice as high.
  expect(unfolded).toBeGreaterThan((await long.locator('.two-lines').boundingBox())!.height * 2)
  // A text that fits has nothing to unfold and offers no button.
  expect(await post(page, '天气转凉').getByRole('button', { name: '展开' }).count()).toBe(0)

  const box = seen(page).getByPlaceholder('搜索关键字')
  const count = () => seen(page).locator('.post-item').count()
  // The search for a tag must find nothing, though the posts are drawn as rich text.
  for (const [words, found] of [
    ['血压', 3],
    ['<p>', 0],
  ] as const) {
    await box.fill(words)
    await box.press('Enter')
    await expect.poll(count).toBe(found)
  }
  await seen(page).getByText('暂无数据').waitFor()
  await seen(page).getByRole('button', { name: '清除' }).click()
  await post(page, '天气转凉').waitFor()
  // Bringing the footer into view loads further posts. The limit of 20 keeps a feed that stops
  // growing from scrolling forever; the wait after it then fails instead.
  for (let scrolls = 0; (await count()) < 12 && scrolls < 20; scrolls++) await seen(page).locator('.footer').scrollIntoViewIfNeeded()
  await seen(page).getByText('没有更多了').waitFor()
  await post(page, '换季咳嗽').getByText('夜里憋醒').click()
  await arrivesAt(page, '动态详情')
})

/** Each with its card, the page that it stands for, and words of its text. */
const offers = [
  ['dy9', '.post-card', '/pages/online-shop/patient/product/detail?id=g21', '湿疹反复'],
  ['dy10', '.post-card', '/pages/patientIM/IM/apply/detail?id=svc-2001-4&cloudUserId=2001', '血糖解读'],
  ['dy11', '.live-card', '/pages/web-view/live?id=live4&businessSysCode=MYZB', '失眠门诊'],
  ['dy12', '.post-card', '/pages/doctorIM/message/articleDetail?id=da2', '在家量血压'],
] as const

test('a post leads to what it carries, by its card, its text, and the link that is forwarded', async () => {
  const page = await phoneOf('patient')
  for (const [id, card, target, words] of offers) {
    await openPage(page, `pages/patientIM/newDoctor/trendDetail?id=${id}`)
    // The card and the text must both lead to the same page.
    for (const place of [card, '.rich-text']) {
      await seen(page).locator(place).click()
      // The hash holds the path without its query, so the target is cut at the question mark. The
      // full address is compared further down, in the forwarded link.
      await expect.poll(() => page.evaluate(() => location.hash)).toBe(`#${target.split('?')[0]}`)
      await page.goBack()
      await arrivesAt(page, '动态详情')
    }
    await tap(page, '转发')
    await page.getByRole('button', { name: '微信', exact: true }).click()
    await page.getByRole('button', { name: '知道了' }).click()
    // Reads the latest recorded call that left the app; its detail holds the link and the text
    // that were handed over.
    const { url, text } = await page.evaluate(() => (window as unknown as { outsideCalls: { detail: Record<string, string> }[] }).outsideCalls.at(-1)!.detail)
    expect([url.split('com.vzk.vitanest')[1], text]).toEqual([target, expect.stringContaining(words)])
    await page.getByRole('button', { name: '取消' }).click()
    // Returns step by step before the next offer, so that leftover pages don't pile up in the
    // history.
    await backAt(page, 1)
    await page.goBack()
    await backAt(page, 0)
  }
})

test('a reminder is read by those who got it, and leads to its doctor', async () => {
  const [page, other] = await Promise.all([phoneOf('patient'), phoneOf('newcomer')])
  // The reminder wasn't sent to this user, and knowing its id isn't enough to read it.
  await expect(ask(other, getDoctorSendinfo, { id: 'ds1' })).rejects.toThrow('没有找到该提醒')
  await openPage(page, 'pages/new-message/doctorRemind')
  await seen(page).locator('.reminder-row', { hasText: '饮食课' }).waitFor()
  // One that comes before the reader's eyes doesn't wait to be read.
  const message = { sendUserId: '2001', msgType: 'IMG_TEXT', msgContent: '记得带上化验单', sendScopeType: 'PART' } as const
  // Sent to the one patient while the list is open on that phone, so it has to appear there
  // without reopening.
  await ask(await phoneOf('doctor'), addDoctorSendInfo, { ...message, scopeUserIdList: ['1001'] })
  await seen(page).getByText('记得带上化验单').waitFor()
  // The server's unread count falls to 0 although nothing was tapped: being shown in the open list
  // is enough.
  await expect.poll(async () => (await ask(page, getMessageGroupCnt, { appId: 'NORMAL', roleId: 'NORMAL' }))!.find(({ typeId }) => typeId === 'DOCTOR_REMIND')!.count).toBe(0)
  await seen(page).locator('.reminder-row', { hasText: '饮食课' }).getByRole('button', { name: '查看详情' }).click()
  await expect
    .poll(() =>
      seen(page)
        .getByRole('button', { name: /张图片/ })
        .count(),
    )
    .toBe(5)
  await tap(page, '咨询医生')
  await arrivesAt(page, '陈志远')
})

test('what is kept no longer leaves the favourites', async () => {
  const page = await phoneOf('patient')
  // The number comes from the server, so a row that merely vanished from the screen doesn't pass.
  const kept = () => ask(page, getUserFavorCount, {})
  const before = await kept()
  await openPage(page, 'pages/me/collect')
  for (const words of ['换季咳嗽', '在家量血压']) {
    const row = seen(page).locator('article', { hasText: words })
    await row.getByRole('button', { name: /^收藏/, pressed: true }).click()
    await row.waitFor({ state: 'detached' })
  }
  // Cards and server count must agree, which requires the whole list to be on the page.
  expect([await seen(page).locator('.card').count(), await kept()]).toEqual([before - 2, before - 2])
})

test('a message reaches the group as it is when it goes out, or waits until that is known', async () => {
  const page = await phoneOf('doctor')
  await openPage(page, 'pages/doctorIM/message/send')
  await seen(page).getByPlaceholder('请输入').fill('请按时复查')
  await seen(page).getByText('请选择').click()
  await seen(page).getByText('部分患者').click()
  await seen(page).getByText('妊娠期血糖').click()
  await tap(page, '完成')
  await seen(page).getByText(/^20人/).waitFor()
  const members = (await ask(page, queryDoctorGrpUserList, { doctorId: '2001', groupId: 'grp-3', pageNo: 0, pageSize: 0 })).dataList!.map(({ cloudUserId }) => cloudUserId)
  // Drops the first member behind the page's back: the form still says 20, the server now has 19.
  await ask(page, saveDoctorGrpUsers, { doctorId: '2001', groupId: 'grp-3', userIds: members.slice(1).join() })
  await page.route(/queryDoctorGrpUserList/, route => route.abort(), { times: 1 })
  await tap(page, '立即群发')
  await page.getByText('请求失败').waitFor()
  // If the group can't be read, no question may appear, since it would name a number that nobody
  // has confirmed.
  expect(await page.getByRole('alertdialog').count()).toBe(0)
  await tap(page, '立即群发')
  // The second attempt reads the group again and names 19, not the 20 shown when the group was
  // chosen.
  await page.getByText(/^消息将发送给19位患者/).waitFor()
  await answer(page, '发送')
  await page.getByText('发送成功').waitFor()
  await expectErrors(/ERR_FAILED/)
})

test('whoever comes back finds which broadcasts have begun meanwhile', async () => {
  const page = await openPhone('guest', { path: 'pages/normal/article/index' })
  let broadcastStatus = 'BROADCAST_CREATE'
  // The handler looks at broadcastStatus at each request, so setting the variable later changes
  // the replies without a new route.
  await page.route(/queryWeixinLiveBroadcastTopList|getWeixinLiveBroadcastDetail/, async route => {
    const response = await fetchHere(route)
    const { data, ...reply } = await response.json()
    // Replies holding a list and those holding a single broadcast both pass here; either way the
    // status is replaced and the rest kept.
    await route.fulfill({ response, json: { ...reply, data: Array.isArray(data) ? data.map(live => ({ ...live, broadcastStatus })) : { ...data, broadcastStatus } } })
  })
  await seen(page).getByRole('tab', { name: '直播' }).click()
  await seen(page).getByRole('img', { name: '预告' }).first().waitFor()
  // Awaited from before the page opens, or a quick answer could be missed. Only after it does a
  // missing 直播中 mean anything.
  const told = page.waitForResponse(/getWeixinLiveBroadcastDetail/)
  await openPage(page, 'pages/patientIM/trends/main')
  await told
  const announced = seen(page).locator('.live-card')
  await announced.getByText('直播中').waitFor({ state: 'detached' })

  // The status changes unseen by the page. Another page is opened and left again, because coming
  // back is what must make the feed ask anew.
  broadcastStatus = 'BROADCAST_UNDERWAY'
  await openPage(page, 'pages/normal/charity/index')
  await arrivesAt(page, '慈善援助')
  await page.goBack()
  await announced.getByText('直播中').waitFor()
  await page.goBack()
  // The list further down was covered even longer and must catch up in the same way.
  await seen(page).getByRole('img', { name: '直播中' }).first().waitFor()
})
