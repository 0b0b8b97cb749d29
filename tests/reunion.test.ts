import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { duties } from '@/store/diagnoseDoctor'
import { answer, ask, openPage, phoneOf, seen, tap, useApp } from './app'

// Whoever was cut off, or asked somebody who has gone, finds the others again.

useApp()

let shop: Page
let doctor: Page
let second: Page

beforeAll(async () => {
  ;[shop, doctor, second] = await Promise.all((['shop', 'doctor', 'secondDoctor'] as const).map(name => phoneOf(name)))
  await ask(doctor, duties.doctor.goOn, { id: '2001', appId: 'APP' })
  await ask(second, duties.doctor.goOn, { id: '2005', appId: 'APP' })
})

test('a shop whose doctor has gone asks another with the same forms', async () => {
  await openPage(shop, 'pages/remotePresc/doctor')
  await seen(shop).getByText('在线视频问诊').click()
  await tap(shop, '问医生：陈志远')
  await seen(shop).getByText('周德全').click()
  await shop.getByRole('button', { name: '确认', exact: true }).click()
  await tap(shop, '药品清单')
  await shop.getByPlaceholder('请输入药品名称').fill('二甲双胍')
  await tap(shop, '搜索')
  await tap(shop, '选择二甲双胍片')
  await tap(shop, '完成')
  await tap(shop, '下一步')
  const said = seen(shop).getByPlaceholder(/简要描述病情/)
  await said.fill('复诊')
  await tap(shop, '2型糖尿病')
  await tap(shop, '下一步')
  await seen(shop).getByText('正在等待医生接诊').waitFor()

  // While the patient waits.
  await ask(doctor, duties.doctor.goOff, { id: '2001' })
  await shop.getByText('医生离线,请重新发起').waitFor()
  await answer(shop)
  await shop.getByRole('button', { name: '问医生：马建平' }).waitFor()
  await shop.screenshot({ path: '/tmp/calls-shots/others.png' })
  await shop
    .getByRole('button', { name: /关闭|取消/ })
    .first()
    .click()
    .catch(() => {})
  await shop.goBack()
  expect(await said.inputValue()).toBe('复诊')
  await shop.screenshot({ path: '/tmp/calls-shots/form.png' })

  // Before the request.
  await tap(shop, '下一步')
  await shop.getByText('医生已离线，请选择其他医生').waitFor()
  await shop.screenshot({ path: '/tmp/calls-shots/others2.png' })
  await shop.getByRole('button', { name: '问医生：马建平' }).click()
  await seen(shop).getByText('正在等待医生接诊').waitFor()
  await openPage(second, 'pages/mvrxDoctor/main')
  await seen(second).getByRole('article').filter({ hasText: '周德全' }).waitFor()
})
