import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { answer, arrivesAt, backAt, openPage, phoneOf, seen, tap, useApp } from './app'

useApp()

/** Two taps of an unsteady finger, whatever the first one does. */
async function tapTwice(page: Page, target: Locator, pause = 80) {
  await target.click({ trial: true })
  const { x, y, width, height } = (await target.boundingBox())!
  await page.touchscreen.tap(x + width / 2, y + height / 2)
  await page.waitForTimeout(pause)
  await page.touchscreen.tap(x + width / 2 + 8, y + height / 2 - 5)
}

test('the second of two taps meets neither the next row, nor the page below, nor the next one', async () => {
  const page = await phoneOf('patient')
  const wishes = seen(page).locator('[role=tabpanel]:not([inert]) article.card')
  for (const wish of ['眼药水', '护肝片']) {
    await openPage(page, 'pages/online-shop/patient/demand/photo')
    await seen(page).getByLabel('联系电话').fill('13800000001')
    await seen(page).getByLabel('需求描述').fill(wish)
    await tap(page, '发送给药师')
    await arrivesAt(page, '赵明华')
  }
  await openPage(page, 'pages/online-shop/patient/demand/index')
  await wishes.first().waitFor()
  const before = await wishes.count()
  await tapTwice(page, wishes.first().getByRole('button', { name: '取消愿望单' }))
  await expect.poll(() => wishes.count()).toBe(before - 1)
  await page.waitForTimeout(500)
  expect(await wishes.count()).toBe(before - 1)

  await openPage(page, 'pages/online-shop/address/index')
  await tapTwice(page, seen(page).getByRole('button', { name: '添加收货地址' }))
  await arrivesAt(page, '编辑收货地址')
  await seen(page).getByLabel('姓名').fill('欧阳娜娜')
  await seen(page).getByLabel('手机号').fill('13912341234')
  await seen(page).getByLabel('详细地址').fill('建国门内大街18号')
  await seen(page).getByRole('button', { name: '所在区域' }).click()
  await page.getByText('确认', { exact: true }).click()
  await tapTwice(page, seen(page).getByRole('button', { name: '保存' }))
  await seen(page).getByText('建国门内大街18号').waitFor()
  await page.waitForTimeout(500)
  await arrivesAt(page, '地址管理')

  await openPage(page, 'pages/patientIM/newDoctor/beforeDiagnosis?id=52001')
  await tapTwice(page, seen(page).getByRole('button', { name: '立即问诊' }), 150)
  await page.waitForTimeout(500)
  await arrivesAt(page, '为谁咨询')
})

test('the mark before a group offers what can be done with it', async () => {
  const page = await phoneOf('doctor')
  await openPage(page, 'pages/doctorIM/me/patient/group/manage')
  await seen(page)
    .getByRole('button', { name: /^编辑或删除/ })
    .first()
    .click()
  const rename = seen(page)
    .getByRole('button', { name: /^编辑(?!或)/ })
    .first()
  await expect.poll(async () => (await rename.boundingBox())!.x).toBeLessThan(375 - 44)
  await rename.click()
  await page.getByRole('dialog', { name: '修改名称' }).waitFor()
})

test('the back key closes the question whether to leave a page, and never leads further', async () => {
  const page = await phoneOf('shop')
  await openPage(page, 'pages/stocking/add')
  await seen(page).getByLabel('备注').fill('饭后')
  const question = page.getByRole('alertdialog', { name: '离开页面' })
  for (let times = 0; times < 2; times++) {
    await page.goBack()
    await question.waitFor()
    await page.goBack()
    await expect.poll(() => question.count()).toBe(0)
    await backAt(page, 1)
  }
  expect(await seen(page).getByLabel('备注').inputValue()).toBe('饭后')
  await page.goBack()
  await answer(page)
  await arrivesAt(page, '首页')
})
