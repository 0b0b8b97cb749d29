/*
 * Takes a delivery address through adding, changing and deleting, then checks which address an
 * order shows. What the screen says is compared with the list from queryMailAddressList. Answers
 * are lost on purpose, because a second tap must neither add an address twice nor fail on one that
 * is already gone.
 */
import { expect, test } from 'vitest'
import { deleteMailAddress, queryMailAddressList } from '@/features/addresses/api'
import { answer, arrivesAt, ask, backAt, expectErrors, loseAnswer, openPage, phoneOf, seen, tap, useApp } from './app'

useApp()

test('an address is added once, becomes the default, is changed, and is deleted', async () => {
  const page = await phoneOf('patient')
  // Puts each address into one line with the default flag in front, as in "1 东城区 建国门内大街18号". A
  // single comparison then covers order, default and duplicates.
  const places = async () =>
    (await ask(page, queryMailAddressList, { cloudUserId: '', pageNo: 1, pageSize: 0 })).dataList!.map(
      ({ defaultFlag, areaName, addressDetail }) => `${defaultFlag} ${areaName} ${addressDetail}`,
    )
  await openPage(page, 'pages/online-shop/address/index')
  await tap(page, '添加收货地址')
  await arrivesAt(page, '编辑收货地址')
  await seen(page).getByLabel('姓名').fill('欧阳娜娜')
  // Typed with country code and spaces, which saving has to accept.
  await seen(page).getByLabel('手机号').fill('+86 139 1234 5678')
  await seen(page).getByLabel('详细地址').fill('建国门内大街18号')
  await tap(page, '保存')
  await page.getByText('请选择区域', { exact: true }).last().waitFor()

  const region = seen(page).getByRole('button', { name: '所在区域' })
  await region.click()
  await page.getByText('确认', { exact: true }).waitFor()
  // Going back closes the region picker and not the form, and must choose nothing: the field still
  // reads 请选择区域.
  await page.goBack()
  await backAt(page, 2)
  expect(await region.innerText()).toContain('请选择区域')
  await region.click()
  await page.getByText('确认', { exact: true }).click()
  await region.getByText('北京市-北京市-东城区').waitFor()
  // The form isn't saved yet, so region and street have to survive the reload as a draft.
  await page.reload()
  await region.getByText('北京市-北京市-东城区').waitFor()
  expect(await seen(page).getByLabel('详细地址').inputValue()).toBe('建国门内大街18号')
  await seen(page).getByRole('switch').click()

  await loseAnswer(page, /editMailAddress/)
  await tap(page, '保存')
  await page.getByText('请求失败').waitFor()
  await expectErrors(/ERR_FAILED/)
  // The same address is sent a second time. Three lines in the list instead of four show that it
  // counted once.
  await tap(page, '保存')
  await arrivesAt(page, '地址管理')
  expect(await places()).toEqual(['1 东城区 建国门内大街18号', '0 朝阳区 建国路66号', '0 江阴市 人民路128号3幢502室'])

  await tap(page, '编辑建国门内大街18号')
  await region.getByText('北京市-北京市-东城区').waitFor()
  const remove = async () => {
    await seen(page).getByText('删除收货地址').click()
    await answer(page, '删除')
  }
  await loseAnswer(page, /deleteMailAddress/)
  await remove()
  await page.getByText('请求失败').last().waitFor()
  await expectErrors(/ERR_FAILED/)
  // The app can't know whether the first deletion took effect, so repeating it has to lead to the
  // list either way.
  await remove()
  await arrivesAt(page, '地址管理')
  await seen(page).getByText('建国门内大街18号').waitFor({ state: 'detached' })
  expect(await places()).toHaveLength(2)
})

test('an order goes to no other address than its buyer has read or chosen', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/online-shop/patient/order/index?id=g31')
  const row = seen(page).locator('.address-row')
  const [first, second] = (await ask(page, queryMailAddressList, { cloudUserId: '', pageNo: 1, pageSize: 0 })).dataList!
  await row.getByText(first.addressDetail).waitFor()
  const leaveAndReturn = async () => {
    await row.getByRole('button').click()
    await arrivesAt(page, '地址管理')
    await page.goBack()
  }
  // Deletes the address on show without the order page's doing. The row must then ask for a choice
  // and not slip on to the second address, not even after a reload.
  await ask(page, deleteMailAddress, { id: first.id })
  await leaveAndReturn()
  await row.getByText('请选择地址').waitFor()
  await page.reload()
  await row.getByText('请选择地址').waitFor()
  await row.getByRole('button').click()
  await seen(page).getByText(second.addressDetail).click()
  await row.getByText(second.addressDetail).waitFor()
})
