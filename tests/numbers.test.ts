/*
 * Types numbers the way people do, with wrong signs, spaces, full-width digits and half-finished
 * entries, and checks what the field shows, what is refused and what the server keeps. The common
 * rule is that a refused entry stays in the field as typed, while a valid one may be rewritten in
 * its plain form. How the text gets in matters: fill sets it at once, press goes key by key
 * through the states between, and a browser session imitates an input method. What was saved is
 * read back with ask, not from the screen.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { createPatientInfo, queryPatientInfoExactList } from '@/features/counter/api'
import { queryUserPatientInfoList } from '@/features/persons/api'
import { answer, arrivesAt, ask, openPage, phoneOf, seen, tap, useApp } from './app'

useApp()

/**
 * Reads the weight from the server's record, so a field that merely looks right doesn't pass. A
 * name that isn't in the list makes this throw.
 */
const weightOf = async (page: Page, name: string) =>
  (await ask(page, queryUserPatientInfoList, { cloudUserId: '', pageNo: 1, pageSize: 0 })).dataList!.find(({ userName }) => userName === name)!.weight

test('a number is kept as it was meant, and what is none keeps the form from being saved', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/patientIM/IM/patient/list')
  const weight = seen(page).getByLabel('体重')
  // The empty entry follows a saved 19.5 and so shows that a weight can be taken away again.
  // Saving returns to the list, which is why the form is opened anew in each round.
  for (const [typed, kept] of [
    ['18,5', 18.5],
    ['１９。５', 19.5],
    ['', ''],
    ['20.5', 20.5],
  ] as const) {
    await tap(page, '编辑王小明')
    await tap(page, '完善更多信息')
    // A fraction, a number with a letter, and one above the limit of 400 must keep the form open
    // and stand there unchanged.
    for (const none of ['1/2', '12a', '1850']) {
      await weight.fill(none)
      await tap(page, '确认')
      await page.getByText(/体重(只能填写数字和小数点|不能大于400)/).waitFor()
      expect(await weight.inputValue()).toBe(none)
    }
    await weight.fill(typed)
    // While the field has the focus the text stays as typed; leaving it turns 18,5 into 18.5.
    expect(await weight.inputValue()).toBe(typed)
    await weight.blur()
    await expect.poll(() => weight.inputValue()).toBe(String(kept))
    await tap(page, '确认')
    await arrivesAt(page, '就诊人管理')
    // A missing weight becomes an empty string, to compare with the row that was cleared. The
    // others must be real numbers, as toBe doesn't take "18.5" for 18.5.
    expect((await weightOf(page, '王小明')) || '').toBe(kept)
  }

  // An input method writes sign by sign: what it still holds belongs to the number, and stays as it is.
  await tap(page, '编辑王小明')
  await tap(page, '完善更多信息')
  await weight.fill('')
  const keyboard = await page.context().newCDPSession(page)
  for (const text of ['１', '１８', '１８。', '１８。５']) {
    // Sets text that is still being composed, with the caret at its end. Were the field rewritten
    // now, the composition would be disturbed.
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
    expect(await weight.inputValue()).toBe(text)
  }
  // Saved with the composition still open and no blur beforehand. The record held 20.5, so the
  // 18.5 below can only come from this entry.
  await tap(page, '确认')
  await arrivesAt(page, '就诊人管理')
  expect(await weightOf(page, '王小明')).toBe(18.5)
})

test('a count holds while another one is typed, and only a 0 asks to take the drug out', async () => {
  const page = await phoneOf('doctor')
  await openPage(page, 'pages/stocking/drug/newAdd')
  const card = seen(page).locator('.drug-card').first()
  await card.getByRole('button', { name: /^增加/ }).click()
  const count = card.getByRole('spinbutton')
  // Single key presses take the field through its states in between, such as empty or 0, which
  // fill would skip.
  const type = async (...keys: string[]) => {
    for (const key of keys) await count.press(key)
  }
  const chosen = seen(page).getByText(/已选药品 \d+ 种/)
  // The count starts at 1. End and 0 make 10; deleting the 1 leaves 0 for a moment, then the 2
  // makes 20. An emptied field falls back to 20 when left. The 0 that is typed last and left
  // standing takes the drug out.
  for (const [keys, kept, kinds] of [
    [['End', '0'], '10', 1],
    // Its 1 goes, a 2 comes.
    [['Home', 'Delete', '2'], '20', 1],
    [['End', 'Backspace', 'Backspace'], '20', 1],
    [['End', 'Backspace', 'Backspace', '0'], '0', 0],
  ] as const) {
    await type(...keys)
    await count.blur()
    // A question is expected just for the final 0. In the other rounds an open dialog would mean
    // that a passing 0 had been taken seriously.
    if (!kinds) await answer(page)
    await expect.poll(() => count.inputValue()).toBe(kept)
    expect(await chosen.innerText()).toContain(`已选药品 ${kinds} 种`)
  }
})

test('a step back takes along the count that is typed, and none that can’t be meant', async () => {
  const page = await phoneOf('doctor')
  await openPage(page, 'pages/stocking/add')
  const count = seen(page).getByRole('spinbutton', { name: '二甲双胍片数量' })
  async function choose() {
    await tap(page, /添加药品/)
    await arrivesAt(page, '选择药品')
  }
  await choose()
  await tap(page, '增加二甲双胍片数量')
  await count.fill('1000')
  // Goes back without leaving the field first, so the step itself must take up the typed count.
  // With 1000 it is held back; with 3 it goes through.
  await page.goBack()
  await page.getByText('二甲双胍片数量不能大于999').waitFor()
  expect(await count.inputValue()).toBe('1000')
  await count.fill('3')
  await page.goBack()
  await seen(page).getByText('×3').waitFor()
  await choose()
  await count.fill('0')
  await page.goBack()
  // A count of 0 is confirmed before the page is left, and the notice then lists no drugs.
  await answer(page)
  await arrivesAt(page, '添加备货通知')
  await seen(page).getByText('已添加(0)').waitFor()
})

test('an identity number is one, however it is typed, and a wrong one is neither saved nor lost', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/patientIM/IM/patient/list')
  await tap(page, '添加就诊人')
  await seen(page).getByLabel('姓名').fill('孙立')
  const number = seen(page).getByRole('textbox', { name: '身份证号' })
  // The first number fails its check digit: the weighted sum is 197, remainder 10 by 11, which
  // calls for a 2 where a 3 stands. The second is valid (156, remainder 2, an X) but belongs to a
  // patient already listed, which shows once spaces and the small x are evened out.
  for (const [typed, read, word] of [
    ['320101201409160033', '320101201409160033', '身份证不合法'],
    ['110101 19680412 002x', '11010119680412002X', '王秀兰已在您的就诊人中，无需重复添加'],
  ]) {
    await number.fill(typed)
    await number.blur()
    await seen(page).getByText(word).waitFor()
    await tap(page, '确认')
    // The word already stands by the field, so its second occurrence, index 1, is the answer to
    // the tap.
    await page.getByText(word).nth(1).waitFor()
    expect(await number.inputValue()).toBe(read)
  }

  const shop = await phoneOf('shop')
  const patient = { patientName: '孙立', patientPhone: '13900007777' }
  await ask(shop, createPatientInfo, { ...patient, patientIdcard: '11010119590908004X' })
  // Asked directly, past any form: the server itself must see that spaces and a small x make no
  // other number, both when saving and when searching.
  await expect(ask(shop, createPatientInfo, { ...patient, patientIdcard: '110101 19590908 004x' })).rejects.toThrow('该就诊人已存在')
  const { dataList } = await ask(shop, queryPatientInfoExactList, { keyword: '110101 19590908 004x', pageNo: 1, pageSize: 10, ignoreNoCardFlag: '1' })
  expect(dataList!.map(({ userName }) => userName)).toContain('孙立')
})

test('a count that can’t be meant is sent as no other, wherever it is typed', async () => {
  const page = await phoneOf('patient')
  const count = () => seen(page).getByRole('spinbutton').first()
  // Taps the button straight after typing and expects the complaint with the entry untouched.
  async function refuses(button: string, typed: string, word: RegExp) {
    await count().fill(typed)
    await tap(page, button)
    await page.getByText(word).waitFor()
    expect(await count().inputValue()).toBe(typed)
  }
  await openPage(page, 'pages/online-shop/patient/order/index?id=g16')
  await seen(page).getByText('合计：¥').first().waitFor()
  for (const [typed, word] of [
    ['1000', /数量不能大于/],
    ['2.5', /数量只能填写整数/],
    ['2盒', /数量只能填写整数/],
    ['1/2', /数量只能填写整数/],
  ] as const)
    await refuses('立即支付', typed, word)
  // A step counts on from what held until then.
  await tap(page, '增加数量')
  // The refused 1/2 still stood in the field, but the count in force was 1, so one step more gives
  // 2.
  expect(await count().inputValue()).toBe('2')

  // A cart has no form around it.
  await openPage(page, 'pages/online-medicine/demand/index')
  // Something has to be chosen first; the 1 in the button's name is the number of chosen items.
  await seen(page).getByRole('checkbox', { name: /^选择/ }).first().click()
  await refuses('提交（1）', '1000', /数量不能大于999/)
  // Still on the same page, so the order hasn't gone out.
  await arrivesAt(page, '愿望清单')
})

test('a dose that was refused goes on from what stands there, is read anew with its unit, and is never left out', async () => {
  const page = await phoneOf('doctor')
  await openPage(page, 'pages/doctorIM/me/drugRemind_often/list')
  await tap(page, /^甲状腺/)
  await tap(page, '去开药')
  await tap(page, /^用法用量/)
  const usage = page.getByRole('dialog', { name: '用法用量' })
  await usage.getByLabel('用量', { exact: true }).fill('250')
  await usage.getByRole('button', { name: '减少用量' }).click()
  // Unlike the count of an order, a dose steps on from the refused entry itself: 250 becomes 249.
  expect(await usage.getByLabel('用量', { exact: true }).inputValue()).toBe('249')

  await openPage(page, 'pages/doctorIM/me/drugRemind_often/list')
  await tap(page, /^甲状腺/)
  await tap(page, /^诊断1/)
  await arrivesAt(page, '常用建议')
  await tap(page, /^用法用量/)
  const dose = seen(page).getByLabel('用量', { exact: true })
  const unit = seen(page).getByText('用量单位')
  await dose.fill('500')
  // The place of the unit is measured before and after the complaint appears. If the unit moved,
  // the tap that takes the focus from the dose would miss it.
  const place = await unit.boundingBox()
  await dose.blur()
  await seen(page).getByText('不能大于200').waitFor()
  expect(await unit.boundingBox()).toEqual(place)
  // With another unit the same 500 is judged again, and passes as 500mg although it was refused
  // above 200 before.
  await unit.click()
  await page.getByRole('button', { name: 'mg', exact: true }).click()
  await tap(page, '完成')
  await seen(page)
    .getByText(/一次500mg.*备注：早餐前半小时/)
    .waitFor()

  await tap(page, /^用法用量/)
  // An emptied dose may leave the dialog, but saving the advice is refused until it is filled in.
  await dose.fill('')
  await tap(page, '完成')
  await tap(page, '保存')
  await page.getByText('请先完善用法用量').waitFor()
})
