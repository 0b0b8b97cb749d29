import { expect, test } from 'vitest'
import { merged, subjectLabels } from './messages'

const rows = (...ids: number[]) => ids.map(id => ({ id, key: 'old' }))
const found = (...ids: number[]) => ids.map(id => ({ id, key: 'new' }))
const shown = (messages: { id: number; key: string }[]) => messages.map(({ id, key }) => (key === 'new' ? `${id}*` : String(id))).join(' ')

test.each([
  ['the first', rows(), found(2, 1), '1* 2*'],
  ['a newer one', rows(1, 2), found(3), '1 2 3*'],
  ['older ones', rows(5, 6), found(3, 4), '3* 4* 5 6'],
  ['one that changed', rows(1, 2, 3), found(2), '1 2* 3'],
  ['those that were missed, with some that arrived alone', rows(1, 2, 5), found(3, 4, 5, 6), '1 2 3* 4* 5* 6*'],
  ['none', rows(1), found(), '1'],
])('messages find their places: %s', (_, held, others, all) => {
  expect(shown(merged(held, others))).toBe(all)
})

test('messages tell of which consultation they are where several run', () => {
  const said = ['old', 'mother', 'mother', 'son', '', 'son'].map(orderId => ({ orderId }))
  const running = new Map([
    ['mother', '王秀兰'],
    ['son', '王小明'],
  ])
  expect(subjectLabels(said, running)).toEqual([undefined, '王秀兰', undefined, '王小明', '其他咨询', '王小明'])
  expect(subjectLabels(said, new Map([['son', '王小明']])).filter(Boolean)).toEqual([])
})
