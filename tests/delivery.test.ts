/*
 * Follows deliveries from the shop's list to their end: signed for, handed to a colleague or
 * refused. Most steps go through the screen; direct calls stand in for a second phone that changes
 * the same order, or try what the server has to refuse. A test goes on with the state its earlier
 * steps left, so the trace codes come before 开始配送, and receipt or refusal happens under 待收货. Where
 * a button must be gone, the test first waits for something that shows the page is up to date,
 * because counting does not wait.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { editDltTraceCode } from '@/features/delivery/api'
import { answer, arrivesAt, ask, expectErrors, holdAnswer, loseAnswer, openPage, openPhone, phoneOf, pickPictures, seen, signIn, tap, useApp } from './app'

useApp()

/**
 * Fills the number up to twenty characters with eights on the left: 1 becomes nineteen eights and
 * a 1. Numbers made of eights alone, such as 8 and 88, would give the same code, so they can't
 * serve as different ones.
 */
const code = (number: number) => String(number).padStart(20, '8')
/**
 * Opens the first entry that mentions the patient. The entry must hold exactly one button, or
 * Playwright refuses the click.
 */
const open = (phone: Page, patient: string) => seen(phone).getByRole('article').filter({ hasText: patient }).first().getByRole('button').click()

test('a clerk gathers the codes of all packages, brings the drugs, and has them signed for', async () => {
  const clerk = await phoneOf('shop')
  await tap(clerk, '我的配送')
  await open(clerk, '王秀兰')
  await arrivesAt(clerk, '订单详情')
  // nth counts from zero, so this is the second drug of the order, the one that the call below
  // names ps1-2.
  await seen(clerk).getByRole('button', { name: '追溯码' }).nth(1).click()
  const codes = clerk.getByRole('dialog', { name: '录入追溯码' })
  await tap(clerk, '确定')
  await clerk.getByText('请输入追溯码').waitFor()

  // The line holds two packages: the first is scanned, the second can't be scanned as the same.
  const scan = async (place: number, text: string) => {
    await codes.getByRole('button', { name: `扫描第${place}个追溯码` }).click()
    await arrivesAt(clerk, '扫一扫')
    await seen(clerk).getByLabel('手动输入码上的内容').fill(text)
    await tap(clerk, '确定')
  }
  await scan(1, code(1))
  await scan(2, code(1))
  await clerk.getByText('追溯码已存在，请勿使用重复的追溯码').waitFor()
  // The clerk looks after another drug, then after another order, and starts the app anew.
  const putAside = async () => {
    // Going back closes the dialog. Waiting until it is gone keeps the next step from finding the
    // old dialog under the same name.
    await clerk.goBack()
    await codes.waitFor({ state: 'detached' })
  }
  await putAside()
  await tap(clerk, '追溯码')
  // What was scanned belongs to its own drug: another one starts with an empty field.
  await expect.poll(() => codes.getByLabel('第1个追溯码', { exact: true }).inputValue()).toBe('')
  await putAside()
  await clerk.goBack()
  await arrivesAt(clerk, '配送订单')
  await clerk.reload()
  await open(clerk, '王秀兰')
  await arrivesAt(clerk, '订单详情')
  await seen(clerk).getByRole('button', { name: '追溯码' }).nth(1).click()
  // The code scanned before the reload is back, while the refused duplicate left the second place
  // free to be marked as having none.
  await expect.poll(() => codes.getByLabel('第1个追溯码', { exact: true }).inputValue()).toBe(code(1))
  await codes.getByRole('button', { name: '第2个无码' }).click()
  // The clerk's other phone has gathered them meanwhile.
  await ask(clerk, editDltTraceCode, { orderMSTId: 'PS20261000', orderDTLId: 'ps1-2', traceCodeList: [code(3), code(4)] })
  // The codes on the server have changed since this dialog was opened, so the first confirmation
  // must show them instead of writing over them.
  await tap(clerk, '确定')
  await codes
    .getByRole('status')
    .getByText(`${code(3)}、${code(4)}`)
    .waitFor()
  // The answer to this save is lost and the user confirms once more. The repeat has to close the
  // dialog and not be refused because the codes are already taken.
  await loseAnswer(clerk, /editDltTraceCode/)
  await tap(clerk, '确定')
  await expect.poll(() => codes.getByRole('button', { name: '确定' }).isEnabled()).toBe(true)
  await expectErrors(/editDltTraceCode/)
  await tap(clerk, '确定')
  await codes.waitFor({ state: 'detached' })
  // The package can't go with another patient's drugs as well.
  await expect(ask(clerk, editDltTraceCode, { orderMSTId: 'PS20261001', orderDTLId: 'ps2-1', traceCodeList: [code(1)] })).rejects.toThrow('追溯码已存在')

  await tap(clerk, '开始配送')
  await answer(clerk)
  await arrivesAt(clerk, '配送订单')
  await seen(clerk).getByRole('tab', { name: '待收货' }).click()
  await open(clerk, '王秀兰')
  await seen(clerk).getByRole('button', { name: '修改' }).nth(1).click()
  // The line holds two packages, so 3 is refused and 1 is accepted. The last field on the page is
  // the one in the dialog that was just opened.
  await clerk.getByPlaceholder('请输入').last().fill('3')
  await tap(clerk, '确定')
  await clerk.getByText('数量不能大于2').waitFor()
  await clerk.getByPlaceholder('请输入').last().fill('1')
  await tap(clerk, '确定')
  await clerk.getByText('修改成功').waitFor()
  await tap(clerk, '签收')
  const receipt = clerk.getByRole('dialog', { name: '确定签收?' })
  await receipt.getByRole('button', { name: '添加图片' }).click()
  await pickPictures(clerk, 'public/static/seed/team-01.png')
  await receipt.locator('img').waitFor()
  await clerk.getByText('医院', { exact: true }).last().click()
  // The departments of a hospital that was tapped before come late: none of them is taken for this one's.
  await clerk.getByRole('radio', { name: '内分泌科', checked: true }).waitFor()
  // The hold is set before the first of two quick taps, so that the departments of the hospital
  // tapped second arrive first.
  const release = await holdAnswer(clerk, /queryDeptByHospitalId/)
  await clerk.getByRole('radio', { name: '澄江大学附属医院' }).click()
  await clerk.getByRole('radio', { name: '澄江市中医院' }).click()
  await clerk.getByRole('radio', { name: '神经内科', checked: true }).waitFor()
  const late = clerk.waitForResponse(/queryDeptByHospitalId/)
  release()
  // Waiting for the whole body makes sure that the late list has really come in before the choice
  // is looked at again.
  await (await late).finished()
  await clerk.getByRole('radio', { name: '神经内科', checked: true }).waitFor()
  await clerk.getByRole('dialog', { name: '医院科室' }).getByRole('button', { name: '确定' }).click()
  await clerk.getByText('澄江市中医院').waitFor()
  await receipt.getByText('神经内科').waitFor()
  // Choosing a hospital must not cost the receipt the picture that was added before.
  await receipt.locator('img').waitFor()
  await tap(clerk, '确定')
  await arrivesAt(clerk, '配送订单')
})

test('an order that is handed over moves for nobody until the colleague answers', async () => {
  const clerk = await phoneOf('shop')
  const colleague = await openPhone('colleague')
  await signIn(colleague, '13800000033')
  await tap(clerk, '我的配送')
  await open(clerk, '钱福生')
  await tap(clerk, '转交配送')
  await clerk.getByRole('radio', { name: '跨门店' }).click()
  // The transfer to another shop is refused, so the choice has to fall back to a colleague of the
  // clerk's own shop.
  await clerk.getByText('您不是店长，不能跨店转单').waitFor()
  await clerk.getByRole('radio', { name: '冯丽', checked: true }).waitFor()
  await tap(clerk, '确定')
  await arrivesAt(clerk, '配送订单')
  await seen(clerk).getByRole('article').filter({ hasText: '钱福生' }).getByText('转单中').waitFor()
  await open(clerk, '钱福生')
  await seen(clerk).getByText('刘芳转单给冯丽').waitFor()
  // While the transfer is open the clerk can't start the delivery. The line naming both people is
  // awaited first, which shows that the page has loaded.
  expect(await seen(clerk).getByRole('button', { name: '开始配送' }).count()).toBe(0)

  await tap(colleague, '转单')
  await seen(colleague).getByText('刘芳转入').waitFor()
  await open(colleague, '钱福生')
  await tap(colleague, '接单')
  await answer(colleague)
  await arrivesAt(colleague, '配送转单')
  await seen(colleague).getByRole('tab', { name: '历史转单' }).click()
  await seen(colleague).getByText('冯丽已接受').waitFor()
  await clerk.goBack()
  // The list was opened before the colleague accepted, so it has to drop the order on return.
  await expect.poll(() => seen(clerk).getByText('钱福生').count()).toBe(0)

  // Who had it looks up what became of it, and does nothing with it any more.
  await openPage(clerk, 'pages/shop/order/turnOrder')
  await seen(clerk).getByRole('tab', { name: '历史转单' }).click()
  // The search is kept within this tab's panel, so that an entry for the same patient in another
  // tab can't be opened instead.
  await seen(clerk).getByRole('tabpanel', { name: '历史转单' }).getByRole('article').filter({ hasText: '钱福生' }).getByRole('button').click()
  await seen(clerk).getByText('冯丽已接单').waitFor()
  await seen(clerk).getByRole('heading', { name: '已转出' }).waitFor()
  // The drugs have to be on the page before the buttons are counted; on a page still loading, a
  // count of zero would prove nothing.
  await expect.poll(() => seen(clerk).getByText('药品信息').count()).toBe(1)
  expect(
    await seen(clerk)
      .getByRole('button', { name: /配送|追溯码/ })
      .count(),
  ).toBe(0)
})

test('a shop that is asked to take an order over reads who of it has answered', async () => {
  const [clerk, colleague] = [await phoneOf('shop'), await openPhone('asked')]
  await signIn(colleague, '13800000033')
  // Both phones have the order open with the button to accept before either answers, so the slower
  // one is left with an offer that no longer stands.
  for (const phone of [clerk, colleague]) {
    await tap(phone, '转单')
    await open(phone, '韩美玲')
    await seen(phone).getByRole('button', { name: '接单' }).waitFor()
  }
  await tap(clerk, '接单')
  await answer(clerk)
  // The page learns of it without being touched. After the reload the same words have to come from
  // loading the order, this time as an alert.
  await seen(colleague).getByRole('status').getByText('刘芳已接单').waitFor()
  expect(await seen(colleague).getByRole('button', { name: '接单' }).count()).toBe(0)
  await colleague.reload()
  await seen(colleague).getByRole('alert').getByText('刘芳已接单').waitFor()
})

test('a patient who refuses is written down with the reason', async () => {
  const clerk = await phoneOf('shop')
  await tap(clerk, '我的配送')
  await seen(clerk).getByRole('tab', { name: '待收货' }).click()
  await open(clerk, '李建国')
  await tap(clerk, '拒收')
  // The reason carries tags and the temperature a decimal; the reason has to read the same in the
  // history.
  await clerk.getByLabel('拒收原因').fill('冰袋<b>已化</b>')
  await clerk.getByLabel('当时温度').fill('12.5')
  await tap(clerk, '确定')
  await answer(clerk)
  await arrivesAt(clerk, '配送订单')
  await seen(clerk).getByRole('tab', { name: '历史配送' }).click()
  await open(clerk, '李建国')
  await seen(clerk).getByText('拒收原因：冰袋<b>已化</b>').waitFor()
})
