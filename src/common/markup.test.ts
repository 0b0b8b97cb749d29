/*
 * Checks where typed text ends and editor markup begins, since a comparison such as ALT<ULN can
 * look like a tag.
 */
import { expect, test } from 'vitest'
import { hasMarkup, toMarkup, withoutTags } from './markup'

test.each([
  '若ALT<ULN，继续服药；若ALT>3倍ULN，立即停药',
  '空腹<6.1mmol/L，餐后<7.8',
  'Ccr<Scr 且 AST>ULN',
  'a<ULN>b',
  'P<S and T>U',
  '<img src=http://elsewhere/x.png',
  'R&D、A&B，x&y',
  '第一行\n第二行 <_< <3',
  '</ULN><a b>',
])('what is typed is text: %s', typed => {
  expect(hasMarkup(typed)).toBe(false)
  expect(withoutTags(typed)).toBe(typed)
  // Undoing the two escapes must give back exactly what was typed, so nothing is lost or escaped
  // twice.
  expect(toMarkup(typed).replaceAll('&lt;', '<').replaceAll('&amp;', '&')).toBe(typed)
  expect(toMarkup(typed)).not.toContain('<')
})

test.each([
  ['<p>当天<b>就诊</b></p>', '当天就诊'],
  ['<p class="a" style=\'color:red\'>ALT&lt;ULN<br/>停药</p >', 'ALT&lt;ULN停药'],
  ['<td nowrap valign=top>1</td><o:p></o:p><!-- x -->', '1'],
  ['<H1>标题</H1><img alt="图 1" src="/static/a.png" />', '标题'],
])('what an editor wrote is markup: %s', (written, words) => {
  expect(hasMarkup(written)).toBe(true)
  expect(toMarkup(written)).toBe(written)
  expect(withoutTags(written)).toBe(words)
})

// The b tags pass unchanged, and only the sign before ULN is escaped.
test('both may stand in one text', () => expect(toMarkup('<b>注意</b>：若ALT<ULN，继续；若ALT>3倍')).toBe('<b>注意</b>：若ALT&lt;ULN，继续；若ALT>3倍'))
