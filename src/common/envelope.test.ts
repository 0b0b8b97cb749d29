/*
 * Pins the exact text that the envelope builders hash, since a change in key order, kept values or
 * time format gives another signature. The expected hash is made from a text written out by hand
 * plus the salt from the settings. The clock stands still at a moment built from local parts, as
 * the stamps are, so the texts hold in any time zone.
 */
import { md5 } from 'js-md5'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ApiMkbsStr, buildEnvelope, buildPaddedEnvelope, type ApiEnvelope } from './envelope'
import { signingSalt } from './settings'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 2, 5, 9, 7, 2) }))
afterEach(() => void vi.useRealTimers())

const form = () => ({ pageSize: 0, name: '', list: [{ b: 2, a: null }], flag: false, id: '7' })

test('the signed text holds the cleaned parameters, and the caller keeps the form as it was', () => {
  const param = form()
  const envelope = buildEnvelope(param, 1001)
  // Year to minute without padding: 2024, 3, 5, 9 and 7 give 20243597.
  const text = 'param={"id":"7","list":[{"b":2}],"pageSize":0}|signType=MD5|transactionId=20243597|transactionTime=20243597|userId=1001'
  expect(envelope.sign).toBe(md5(`${text}|${signingSalt}`))
  expect(JSON.stringify(envelope)).toContain('"param":{"id":"7","list":[{"b":2}],"pageSize":0}')
  expect(param).toEqual(form())
})

test('the padded form keeps what lists hold and drops zeros', () => {
  const envelope = buildPaddedEnvelope(form(), 1001) as ApiEnvelope
  const text = 'param={"id":"7","list":[{"b":2,"a":null}]}|signType=MD5|transactionId=2024_03_05_09_07_02|transactionTime=2024_03_05_09_07_02|userId=1001'
  expect(envelope.sign).toBe(md5(`${text}|${signingSalt}`))
  expect(buildPaddedEnvelope('a text')).toBe('a text')
})

test('without a user none is signed, and the live platform knows only the app', () => {
  expect(Object.keys(JSON.parse(JSON.stringify(buildEnvelope({}))))).toEqual(['transactionId', 'transactionTime', 'signType', 'param', 'sign'])
  // A list counts as a record too, so [1] inside a list is cleaned into { 0: 1 }, while null
  // passes through.
  expect(ApiMkbsStr({ list: [null, [1]] })).toMatchObject({ userId: '84931', param: { list: [null, { 0: 1 }] } })
})
