/*
 * Checks how typed text is matched: `finds` takes parts and initials, `isExactly` only the whole,
 * and `askedFor` tidies what is sent on.
 */
import { expect, test } from 'vitest'
import { askedFor, finds, isExactly } from './search'

// Initials match anywhere in a name, as 'ejsg' does, but need two letters, so 'x' finds nothing.
// Blanks alone are no filter, whereas '·' is something typed that leaves nothing to look for.
test.each([
  ['anna', ['Anna Schmidt'], true],
  ['137 0001 0388', ['张伟', '13700010388'], true],
  ['１３７-0001', ['13700010388'], true],
  ['维生素c', ['维生素C片'], true],
  ['二甲双胍 ', ['盐酸二甲双胍片'], true],
  ['盐酸 二甲双胍', ['盐酸二甲双胍片'], true],
  ['ejsg', ['盐酸二甲双胍片'], true],
  ['wssc', ['维生素C片'], true],
  ['xl', ['王秀兰'], true],
  ['格华止', ['盐酸二甲双胍片', '格华止'], true],
  ['阿依努尔买买提', ['阿依努尔·买买提'], true],
  ['x', ['王秀兰'], false],
  ['阿莫西林', ['阿司匹林', undefined, null, ''], false],
  ['  ', ['阿司匹林'], true],
  ['·', ['阿司匹林'], false],
])('"%s" is looked for among %j', (typed, texts, isFound) => expect(finds(typed, ...texts)).toBe(isFound))

test('who may find only what they know needs the whole of it', () => {
  expect([isExactly('137 0001 0388', '13700010388'), isExactly('1370001', '13700010388'), isExactly('', '')]).toEqual([true, false, false])
  expect(['+86 137 0001 0388', ' 王秀兰 '].map(askedFor)).toEqual(['13700010388', '王秀兰'])
})
