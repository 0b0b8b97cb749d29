/*
 * Feeds textsIn a kept form and kept chat messages, and checks that just what somebody wrote comes
 * back, trimmed and in order.
 */
import { expect, test } from 'vitest'
import { textsIn } from './textsIn'

test('whatever its shape, what was kept tells what somebody has written', () => {
  // Person and place equal those in `begun` and drop out; `drugId` is skipped by its name, and the
  // number 2 comes back as "2".
  const sheet = {
    words: { patientSaid: '头痛三天', person: { id: 'up1', userName: '王秀兰' }, place: '人民路1号', lines: [{ drugId: 'g01', drugName: '二甲双胍片', drugNum: 2 }] },
    begun: { patientSaid: '', person: { id: 'up1', userName: '王秀兰' }, place: '人民路1号', lines: [] },
    attempt: 'f8a0',
  }
  expect(textsIn({ form: { about: 'up1', open: sheet, version: '0' } })).toEqual(['头痛三天', '二甲双胍片', '2'])
  const photo = { key: 'k2', body: { type: 'IMAGE', content: { url: 'blob:1', width: 1080, height: 1920 } } }
  const message = { key: 'k1', sender: '1001', receiver: { chatId: 'c1' }, time: 5, body: { type: 'TEXT', content: '请问几点开门' } }
  expect(textsIn([{ items: [message, photo] }, { records: { 'message c1': { writtenAt: 5, parts: { text: '还有一事 ' } } } }])).toEqual(['请问几点开门', '还有一事'])
})
