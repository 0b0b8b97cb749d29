/*
 * Replays taps on tests and their parts through `marksAfter`, each result feeding the next tap,
 * and compares the tests left chosen at the end.
 */
import { expect, test } from 'vitest'
import { marksAfter } from './marks'
import type { CheckItem } from './records'

const item = (id: string, ...parts: string[]): CheckItem => ({ id, checkName: id, children: parts.map(part => ({ id: part, checkName: part })) })
const blood = item('blood', 'a', 'b', 'c')
const urine = item('urine')
const breath = item('breath', 'd')

// A tap without a part means the whole test. Tapping `a` after all of blood leaves `b` and `c`,
// still ahead of urine.
test.each<[string, [CheckItem, string?][], CheckItem[]]>([
  ['a test comes with all its parts', [[blood]], [blood]],
  ['a part alone chooses its test', [[blood, 'b']], [item('blood', 'b')]],
  [
    'parts keep the test’s own order',
    [
      [blood, 'c'],
      [blood, 'a'],
    ],
    [item('blood', 'a', 'c')],
  ],
  ['the last part takes its test along', [[urine], [blood, 'b'], [blood, 'b']], [urine]],
  ['a second tap takes a test with some of its parts out', [[blood, 'b'], [blood]], []],
  ['a test stays in its place while its parts change', [[blood], [urine], [breath], [blood, 'a']], [item('blood', 'b', 'c'), urine, breath]],
  ['a test without parts comes and goes', [[urine], [blood], [urine]], [blood]],
])('%s', (_, taps, chosen) => {
  // Starts with nothing chosen; `toEqual` also compares the order of tests and parts.
  expect(taps.reduce((marks, [tapped, part]) => marksAfter(marks, tapped, part), [] as CheckItem[])).toEqual(chosen)
})
