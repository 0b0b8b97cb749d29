/*
 * Carries out whole tasks with the keyboard and checks where the focus ends up. work presses Tab
 * until held reports a matching name and then presses a key on it. After a change of page, opens
 * waits until the new page itself has the focus; tabbing sooner would start from the old one.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { phoneOf, seen, useApp } from './app'

// Whole roads without a finger on the glass.

useApp()

/** What the keyboard is at, as it is read out. */
const held = (page: Page) =>
  page.evaluate(() => {
    const { activeElement } = document
    // A label wins over the text, and line breaks shrink to one space, so a name above its time
    // reads '第1次用药时间 10:15'. An empty string means that nothing has the focus.
    return activeElement === document.body ? '' : activeElement!.getAttribute('aria-label') || (activeElement as HTMLElement).innerText.replace(/\s+/g, ' ')
  })

/** A new page tells its title. */
const opens = (page: Page, title: string) => page.locator(`.page[aria-label="${title}"]:focus`).waitFor()

/** Goes on to what has this name, and works it. */
async function work(page: Page, name: string | RegExp, key: string | undefined = 'Enter') {
  // A string matches anywhere in a name, so '添加' would also stop at '添加用药计划'; hence the anchored
  // patterns. The limit of 80 turns an unreachable control into an error instead of an endless
  // loop. An empty key just leaves the focus there.
  for (let steps = 0; steps < 80; steps++) {
    await page.keyboard.press('Tab')
    if (!(await held(page)).match(name)) continue
    if (key) await page.keyboard.press(key)
    return
  }
  throw new Error(`The keyboard doesn't come to ${name}`)
}

test('a patient sets the time of a dose, and comes back to where the keyboard was', async () => {
  const page = await phoneOf('patient')
  await seen(page).getByRole('button', { name: '用药提醒' }).waitFor()
  await work(page, '用药提醒')
  await opens(page, '用药提醒')
  await work(page, /^添加$/)
  await opens(page, '添加用药计划')
  await work(page, '专业计划', ' ')
  await work(page, '用药时间')
  await opens(page, '用药时间')
  await work(page, '第1次用药时间')
  // One step down takes the hour from 09 to 10, and the next line takes the minutes from 00 to 15,
  // which gives the 10:15 checked below.
  await work(page, '09', 'ArrowDown')
  await work(page, '00', 'ArrowDown')
  await work(page, '确认')
  await expect.poll(() => held(page)).toBe('第1次用药时间 10:15')
  await work(page, '返回')
  await work(page, /^放弃$/)
  await expect.poll(() => held(page)).toMatch(/^用药时间/)
})

test('a chat that is answered moves to the top, and the keyboard with it', async () => {
  const page = await phoneOf('doctor')
  const names = () => page.locator('.conversation-row strong').allInnerTexts()
  await expect.poll(async () => (await names()).length).toBeGreaterThan(1)
  // More than one chat is needed here, or the last would be the first already and its move to the
  // top would prove nothing.
  const last = (await names()).at(-1)!
  await work(page, new RegExp(last))
  await opens(page, last)
  await work(page, /^消息$/, '')
  await page.keyboard.type('好的')
  await page.keyboard.press('Enter')
  await seen(page).getByRole('log').getByText('好的', { exact: true }).waitFor()
  await page.goBack()
  await expect.poll(async () => (await names())[0]).toBe(last)
  await expect.poll(() => held(page)).toMatch(new RegExp(`^${last}.*好的$`))
})

test('a doctor says how an advised drug is taken', async () => {
  const page = await phoneOf('doctor')
  await page.locator('.conversation-row', { hasText: '王秀兰' }).waitFor()
  await work(page, /王秀兰/)
  await opens(page, '王秀兰')
  await seen(page).getByRole('button', { name: '用药建议', exact: true }).waitFor()
  await work(page, /^用药建议$/)
  await opens(page, '用药建议')
  await work(page, /请添加药品/)
  await opens(page, '添加方案')
  await work(page, /^增加.*数量$/)
  await work(page, /^用法用量/)
  const usage = page.getByRole('dialog', { name: '用法用量' })
  await usage.waitFor()
  for (const [part, choice] of Object.entries({ 用法: '口服', 频次: '每日一次', 用量单位: '片' })) {
    // The space after the part keeps 用法 from matching 用法用量, because a part reads as its name, a
    // space and its value.
    await work(page, new RegExp(`^${part} `))
    await page.getByRole('dialog', { name: part, exact: true }).waitFor()
    await work(page, new RegExp(`^${choice}$`))
    await expect.poll(() => held(page)).toBe(`${part} ${choice}`)
  }
  await work(page, '增加用量')
  await work(page, '首剂量加倍', ' ')
  await work(page, '提交')
  await expect.poll(() => usage.count()).toBe(0)
  await expect.poll(() => held(page)).toBe('用法用量：口服，一次2片，每日一次，首剂量加倍')
})
