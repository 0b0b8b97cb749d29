/*
 * Checks what patients see of doctors: the searchable list, following, unread messages and the
 * page of a single doctor with its services, posts and broadcasts. Lists and pages stay open
 * underneath while something changes, through a tap, a direct call or another phone, and have to
 * show the change when they are seen again or even while they are looked at. Expected numbers
 * follow from the steps before them, so a new step in between can shift those after it.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { getDoctorServiceList, updateIhospDoctorSvcShowFlag, userInterestEdit } from '@/features/doctors/api'
import { arrivesAt, ask, expectErrors, fetchHere, openPage, phoneOf, seen, tap, useApp, write } from './app'

useApp()

const doctors = (page: Page) => seen(page).locator('.doctor-line')
/**
 * Builds both ids from one digit: place 5 gives 52005 and 2005. A place of two digits would make
 * longer ids of another form, such as 520010.
 */
const openDoctor = (page: Page, place: number) => openPage(page, `pages/patientIM/newDoctor/detail?id=5200${place}&cloudUserId=200${place}`)

test('a patient narrows the list of doctors down, page by page, and finds a way out of an empty one', async () => {
  const page = await phoneOf('newcomer')
  await openPage(page, 'pages/patientIM/newDoctor/index')
  await tap(page, '更多')
  await expect.poll(() => doctors(page).count()).toBe(10)
  // Reaching the end of the body asks for the next page: ten doctors at first, then eight more
  // make 18.
  await seen(page)
    .locator('.page-body')
    .evaluate(body => body.scrollTo(0, body.scrollHeight))
  await expect.poll(() => doctors(page).count()).toBe(18)

  // The picker is found by how its name begins, whatever follows; the choice has to match whole,
  // so that a longer entry containing it isn't taken.
  const choose = async (picker: RegExp, choice: string) => {
    await seen(page).getByRole('button', { name: picker }).click()
    await page.getByRole('dialog').getByRole('button', { name: choice, exact: true }).click()
  }
  await choose(/^医院等级/, '二级甲等')
  await expect.poll(() => doctors(page).count()).toBe(4)
  // A hospital that a doctor keeps back is not named, and neither is its level.
  expect(await doctors(page).filter({ hasText: '顾婉清' }).getByText('二级甲等').count()).toBe(0)
  await choose(/^科室/, '肿瘤科')
  // Both filters together leave nobody. The way out has to lift the two of them, which shows in a
  // full first page of ten.
  await tap(page, '查看全部专家')
  await expect.poll(() => doctors(page).count()).toBe(10)

  await seen(page).getByPlaceholder('医生,科室,医院').fill('心血管')
  await seen(page).getByPlaceholder('医生,科室,医院').press('Enter')
  await seen(page).getByText('魏长青').click()
  // The description is in a frame of its own, which locators on the page don't look into.
  await seen(page).frameLocator('iframe').getByText('心脏瓣膜病').waitFor()
})

test('whoever follows a doctor counts once, and every open list knows', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/patientIM/doctor/myDoctor')
  await expect.poll(() => doctors(page).count()).toBe(3)
  await openDoctor(page, 5)
  await seen(page).getByText('1830粉丝').waitFor()
  // The double tap has to add one follower, from 1830 to 1831, and not follow and unfollow in
  // turn.
  await seen(page).getByRole('button', { name: '关注', exact: true }).dblclick()
  await seen(page).getByText('1831粉丝').waitFor()
  // A second follow from the same phone, under another cloudUserId, must add nothing: after a
  // single unfollow the figure is back at 1830.
  await ask(page, userInterestEdit, { cloudUserId: '1002', toUserId: '2005', interestFlag: '1' })
  await expect(ask(page, userInterestEdit, { cloudUserId: '1001', toUserId: '1002', interestFlag: '1' })).rejects.toThrow('没有找到该医生')

  await page.goBack()
  // The list was opened with three doctors before the follow and now has to show the fourth on
  // return.
  await expect.poll(() => doctors(page).count()).toBe(4)
  await doctors(page).filter({ hasText: '马建平' }).getByRole('button', { name: '取消关注' }).click()
  await expect.poll(() => doctors(page).count()).toBe(3)
  await openDoctor(page, 5)
  await seen(page).getByText('1830粉丝').waitFor()
})

test('a patient reads which of her doctors has written, while she looks at the list', async () => {
  const [patient, doctor] = [await phoneOf('patient'), await phoneOf('doctor')]
  await openPage(patient, 'pages/patientIM/IM/doctor/index')
  const count = doctors(patient).filter({ hasText: '陈志远' }).locator('.count')
  await doctors(patient).filter({ hasText: '陈志远' }).waitFor()
  // The doctor's line is awaited first, because this count doesn't wait and would also be zero on
  // an empty page.
  expect(await count.count()).toBe(0)
  await doctor.locator('.conversation-row', { hasText: '王秀兰' }).last().click()
  await write(doctor, '请多喝水')
  await expect.poll(() => count.innerText()).toBe('1')
})

test('a doctor’s page opened from a board is that of the board’s doctor, and leads back there, also after a reload', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/patientIM/newDoctor/doctorDetail?id=52002&cloudUserId=2002')
  await tap(page, '去留言')
  await seen(page).getByText('最近血压控制得怎么样').waitFor()
  await openPage(page, 'pages/patientIM/newDoctor/detail?id=52005&cloudUserId=2005&isOpenChat=true')
  await seen(page).getByText('副主任医师 | 心血管内科').waitFor()
  // The same title and department are expected before and after the reload, so neither the doctor
  // shown nor the way back to the board can depend on the page's memory.
  await page.reload()
  await seen(page).getByText('副主任医师 | 心血管内科').waitFor()
  await tap(page, '返回')
  await seen(page).getByText('最近血压控制得怎么样').waitFor()
})

test('what failed on a doctor’s page is asked for again, and broadcasts that come late leave the reader’s posts in place', async () => {
  const page = await phoneOf('newcomer')
  // The empty function is replaced as soon as the promise is created, since its executor runs at
  // once. Calling deliver later lets the held broadcasts through.
  let deliver = () => {}
  const late = new Promise<void>(resolve => (deliver = resolve))
  await page.route(/queryLiveBroadcastListByUser/, async route => {
    // The answer is fetched first and merely handed over late, so the page gets the real
    // broadcasts.
    const response = await fetchHere(route)
    await late
    await route.fulfill({ response })
  })
  // Just the first request fails, so the retry gets through to the server. Both routes must be set
  // before the page is opened.
  await page.route(/getDoctorServiceList/, route => route.abort(), { times: 1 })
  await openDoctor(page, 1)
  await tap(page, '请求失败，点此重试')
  await seen(page).getByRole('button', { name: '去咨询：周末门诊答疑' }).waitFor()
  // The service is listed but can't be chosen, so its button is there and disabled.
  expect(await seen(page).getByRole('button', { name: '去咨询：周末门诊答疑' }).isDisabled()).toBe(true)
  await expectErrors(/ERR_FAILED/)

  await seen(page).getByRole('tab', { name: '动态' }).click()
  deliver()
  await seen(page).getByRole('tab', { name: '直播' }).waitFor()
  // The tab for broadcasts appears only once they have come in, and its arrival must not take the
  // selection away from the posts being read.
  expect(await seen(page).getByRole('tab', { name: '动态' }).getAttribute('aria-selected')).toBe('true')
  await seen(page).getByText('天气转凉').waitFor()
  await seen(page).getByRole('tab', { name: '直播' }).click()
  await seen(page).getByText('糖尿病饮食误区大盘点').first().click()
  await arrivesAt(page, '名医直播')
})

test('a doctor’s page offers what there is now when it is seen again', async () => {
  const [patient, doctor] = [await phoneOf('patient'), await phoneOf('doctor')]
  await openDoctor(patient, 1)
  // Takes the first service offered. The doctor needs at least one, or the destructuring fails
  // here.
  const [{ id, svcName }] = (await ask(doctor, getDoctorServiceList, { doctorId: '2001' }))!
  const offer = seen(patient).getByRole('button', { name: `去咨询：${svcName}` })
  await offer.click()
  await arrivesAt(patient, '为谁咨询')
  // The service is hidden while the patient is on the next page, so the doctor's page underneath
  // still holds the old offer and has to drop it on return.
  await ask(doctor, updateIhospDoctorSvcShowFlag, { id, showFlag: '0' })
  await patient.goBack()
  await arrivesAt(patient, '陈志远')
  await offer.waitFor({ state: 'detached' })
})
