/*
 * Checks what `plainly` leaves out of a request and of an answer when PLAIN is set.
 */
import { expect, test, vi } from 'vitest'
import { plainly } from './plain'

// Hoisted above the imports, because plain.ts reads the variable just once, while it loads.
vi.hoisted(() => (process.env.PLAIN = '1'))

test('a plain server neither hears of versions nor tells any: whoever saves a record twice is refused for none', () => {
  const sent = { requestKey: 'k', id: 'addr1', addressDetail: '人民路2号', readVersion: '0' }
  expect(plainly('POST /editMailAddress', sent)).toEqual({ id: 'addr1', addressDetail: '人民路2号' })
  expect(plainly('/getMailAddress', { id: 'addr1', version: '3' })).toEqual({ id: 'addr1' })
})
