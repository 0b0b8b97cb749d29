/*
 * Checks how found messages are fitted into those already held, and when a message is labelled
 * with the person it is about. Each row carries `old` or `new` as its key, which shows whose copy
 * was kept.
 */
import { expect, test } from 'vitest'
import type { ConsultOrder } from '@/features/consultations/records'
import { merged, subjectLabels } from './messages'

const rows = (...ids: number[]) => ids.map(id => ({ id, key: 'old' }))
const found = (...ids: number[]) => ids.map(id => ({ id, key: 'new' }))
/**
 * A star marks a copy from the found messages: `rows(1, 2, 3)` with `found(2)` reads '1 2* 3'.
 */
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

test('messages tell whom they are about where there are several, also once all is over', () => {
  const names: Record<string, string> = { mother: '王秀兰', again: '王秀兰', son: '王小明' }
  const said = (...ids: string[]) => ids.map(orderId => ({ orderId, subject: names[orderId] ? { userName: names[orderId] } : undefined }))
  const running = (...ids: string[]) => ids.map(id => ({ id, userName: names[id] }) as ConsultOrder)
  const both = said('', 'mother', 'mother', 'son', '', 'again')
  // The labels must not depend on which orders are still open, so the same messages are tried with
  // two, one and none.
  for (const open of [running('mother', 'son'), running('again'), []]) {
    expect(subjectLabels(both, open)).toEqual([undefined, '王秀兰', undefined, '王小明', '其他咨询', '王秀兰'])
  }
  // Two orders for the same name count as one person, so no label is needed.
  expect(subjectLabels(said('mother', '', 'again'), running('again')).filter(Boolean)).toEqual([])
  // A single person is still named when the open order is for somebody else.
  expect(subjectLabels(said('mother'), running('son'))).toEqual(['王秀兰'])
})
