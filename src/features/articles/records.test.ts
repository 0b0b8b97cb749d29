/*
 * Checks that `speakersOf` splits the speakers' text into name, company and office, fills missing
 * parts with empty strings and finds nobody in empty or undefined text.
 */
import { expect, test } from 'vitest'
import { speakersOf } from './records'

const speaker = (name: string, companyName = '', officeName = '') => ({ name, companyName, officeName })

test.each([
  ['陈志远-人民医院-内分泌科,林晓雯-人民医院', [speaker('陈志远', '人民医院', '内分泌科'), speaker('林晓雯', '人民医院')]],
  ['赵明华', [speaker('赵明华')]],
  ['', []],
  [undefined, []],
])('the speakers of %s', (broadcastUserInfo, speakers) => {
  expect(speakersOf({ id: '1', broadcastSubject: '', broadcastStatus: '', broadcastUserInfo })).toEqual(speakers)
})
