/*
 * Checks that people who save the same record neither overwrite each other unseen nor lose a
 * choice.
 */
import { expect, test } from 'vitest'
import type { Versioned } from '@/common/agreed'
import { rechosen, rewrite } from './versions'

interface Note extends Versioned {
  text?: string
  file?: string[]
}

test('words that rest on an older version are refused, unless they are there already', () => {
  const note: Note = {}
  rewrite(note, { text: '青霉素过敏' }, '0')
  expect(() => rewrite(note, { text: '无' }, '0')).toThrow('内容刚刚被更新过')
  expect(note.text).toBe('青霉素过敏')
  // Its answer was lost.
  rewrite(note, { text: '青霉素过敏' }, '0')
  // The repeated save left the version at "1", because equal words return before the version is
  // checked. This one makes it "2", and the next, which names no version, "3".
  rewrite(note, { text: '青霉素过敏，头孢可用', file: ['a'] }, note.version)
  rewrite(note, { file: ['a', 'b'] })
  expect(note).toEqual({ text: '青霉素过敏，头孢可用', file: ['a', 'b'], version: '3' })
})

// In the third row 1 stays and 3 is new, but 2 was in `former` and has gone from `now`, so it
// isn't brought back: "13".
test.each([
  ['each adds one', '12a', '12b', '12', '12ab'],
  ['each takes one out', '2', '1', '12', ''],
  ['one adds whom the other takes out', '1', '123', '12', '13'],
  ['both fill an empty group', 'a', 'b', '', 'ab'],
  ['nobody knows how it was', '12a', 'b', undefined, 'b'],
])('of what two people chose, nothing gets lost: %s', (_, now, chosen, former, left) => {
  expect([...rechosen([...now], [...chosen], former === undefined ? undefined : [...former])].sort().join('')).toBe(left)
})
