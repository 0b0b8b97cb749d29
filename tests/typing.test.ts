/*
 * Types into the app the way a Chinese keyboard does, where unfinished letters already stand in
 * the field, and checks what is sent, searched, limited and shown to others. A small keyboard
 * helper talks to the browser's protocol: one call replaces the text being composed, the other
 * commits text. The later tests look at limits on length and number, and at text that resembles
 * markup on its way from a doctor to patients.
 */
import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDoctorDynamic, addDoctorSendInfo } from '@/features/outreach/api'
import { arrivesAt, ask, openPage, phoneOf, pickPictures, seen, tap, useApp } from './app'

useApp()

/** The keyboard of a phone that writes Chinese: what it composes stands in the field before it is chosen. */
async function keyboardOf(page: Page) {
  const session = await page.context().newCDPSession(page)
  return {
    // Each call replaces the composition before it and puts the caret at its end. Nothing is
    // committed by this.
    compose: (text: string) => session.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length }),
    // Commits text at the caret. If a composition is open, the text takes its place.
    write: (text: string) => session.send('Input.insertText', { text }),
  }
}

test('what is seen in a field is sent, also while the last word is being composed', async () => {
  const page = await phoneOf('patient')
  const { compose, write } = await keyboardOf(page)
  await page.getByRole('button', { name: '消息' }).click()
  await seen(page).locator('.conversation-row', { hasText: '陈志远' }).click()
  await arrivesAt(page, '陈志远')
  const message = seen(page).getByRole('textbox', { name: '消息' })
  await message.click()
  await write('疼的时候吃一片，')
  // The last of the three steps is what stands there, so the field reads 疼的时候吃一片，一天最多两片 while its
  // second half is still uncommitted.
  for (const letters of ['yi', "yi'tian", '一天最多两片']) await compose(letters)
  await tap(page, '发送')
  await seen(page).getByText('疼的时候吃一片，一天最多两片', { exact: true }).waitFor()
  expect(await message.inputValue()).toBe('')
  // A new composition begins in the emptied field. Were remains of the old one kept, more than 好
  // would stand there.
  await compose('好')
  expect(await message.inputValue()).toBe('好')
  await page.goBack()

  await openPage(page, 'pages/online-shop/patient/search/index')
  await seen(page).getByRole('search').getByRole('textbox').click()
  // The wait starts before the typing, or a fast request could be missed. The address carries the
  // Chinese percent-encoded, hence decodeURI. Its ending joins the committed 二甲 and the composed
  // 双胍.
  const asked = page.waitForRequest(request => decodeURI(request.url()).endsWith('/think/二甲双胍'))
  await write('二甲')
  await compose('双胍')
  await asked
})

test('a field that is full says so, and takes nothing from what stood there or is still being composed', async () => {
  const page = await phoneOf('doctor')
  const { compose, write } = await keyboardOf(page)
  await openPage(page, 'pages/doctorIM/trends/send')
  await arrivesAt(page, '发动态')
  const text = seen(page).getByPlaceholder('请输入')
  await text.click()
  // 196 characters and 17 composed letters make 213, over the limit of 200, yet no warning may
  // come: the four characters chosen in the end make exactly 200.
  await write('血'.repeat(196))
  await compose("zhong'hua'ren'min")
  expect(await text.inputValue()).toMatch(/血zhong'hua'ren'min$/)
  expect(await page.getByText('最多200字').count()).toBe(0)
  await write('中华人民')
  await seen(page).getByText('200/200').waitFor()
  // From the start of the text, one more character would push out the last one if the field merely
  // cut its end off. The pattern below proves that 头 was refused and 民 stayed.
  await text.press('Home')
  await write('头')
  await page.getByText('最多200字，超出的部分没有填入').waitFor()
  expect(await text.inputValue()).toMatch(/^血+中华人民$/)

  // What arrived longer than the limit stays whole, and can be corrected.
  const drug = '门冬胰岛素三十注射液（预填充笔芯）三百单位三毫升'
  await openPage(page, `pages/online-shop/patient/search/result?keyword=${drug}`)
  const words = seen(page).getByRole('search').getByRole('textbox')
  await expect.poll(() => words.inputValue()).toBe(drug)
  await words.press('End')
  // The first 装 has to be refused. If it were taken, Backspace would remove it again and 升 would
  // still stand before the second one.
  await write('装')
  await words.press('Backspace')
  await write('装')
  expect(await words.inputValue()).toBe(drug.replace(/升$/, '装'))
  // The search was opened above the unfinished post, which must still be there for the pictures.
  await page.goBack()
  await arrivesAt(page, '发动态')

  await tap(page, '添加图片')
  // Twelve are offered and nine fit, so the notice speaks of three. The count of view buttons
  // confirms that the first nine weren't refused along with them.
  await pickPictures(
    page,
    Array.from({ length: 12 }, (_, index) => ({ name: `${index}.png`, mimeType: 'image/png', buffer: readFileSync('public/static/seed/team-01.png') })),
  )
  await page.getByText('最多选9张，后面3张没有加入').waitFor()
  await expect
    .poll(() =>
      seen(page)
        .getByRole('button', { name: /^查看第/ })
        .count(),
    )
    .toBe(9)
})

test('what a doctor types is what patients read, and fetches nothing from elsewhere', async () => {
  const [doctor, page] = [await phoneOf('doctor'), await phoneOf('patient')]
  // The sign before ULN looks like the start of a tag to an HTML parser, which would swallow the
  // words after it.
  const words = '若ALT<ULN，继续服药；若ALT>3倍ULN，立即停药'
  const picture = 'http://elsewhere.example/reader.png'
  const fetched: string[] = []
  // Listening begins before any of the doctor's text is shown, so that no request of this page
  // escapes the list.
  page.on('request', request => void fetched.push(request.url()))

  // In the reminder the <b> is plain text and must be readable to the letter. In the post below,
  // the picture's tag vanishes and the words before it stay whole.
  await ask(doctor, addDoctorSendInfo, { sendUserId: '2001', msgType: 'IMG_TEXT', msgContent: `${words}<b>`, sendScopeType: 'ALL' })
  const post = { doctorId: '2001', dynamicType: 'IMG_TEXT', scopeType: 'PUBLIC', remindFlag: '0' } as const
  await ask(doctor, addDoctorDynamic, { ...post, dynamicContent: `${words}<img src="${picture}">`, scopeUserIdList: [], dataList: [] })

  // With exact, the whole text of an element has to match, so a cut sentence or a leftover tag
  // makes this fail.
  const reads = (text: string) => seen(page).getByText(text, { exact: true }).first().waitFor()
  await page.getByRole('button', { name: '消息' }).click()
  await reads(`陈志远:${words}`)
  await openPage(page, 'pages/new-message/doctorRemind')
  await reads(`${words}<b>`)
  await tap(page, '查看详情')
  await arrivesAt(page, '医生提醒')
  await reads(`${words}<b>`)
  await openPage(page, 'pages/patientIM/trends/main')
  await reads(words)
  await seen(page).getByText(words).click()
  await arrivesAt(page, '动态详情')
  await reads(words)
  expect(fetched).not.toContain(picture)
})
