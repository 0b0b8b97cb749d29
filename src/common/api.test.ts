import { expect, test } from 'vitest'
import { del, get, placed, post } from './api'

test.each([
  ['named parameters in the path, others in the query', get('/find/:orderId'), { orderId: 'a/../b?', size: 10, state: '', none: undefined }, '/find/a%2F..%2Fb%3F?size=10&state=', {}],
  ['a fixed query beside the given one', get('/hot?size=10'), { word: '感冒&咳嗽' }, '/hot?size=10&word=%E6%84%9F%E5%86%92%26%E5%92%B3%E5%97%BD', {}],
  ['a DELETE like a GET', del('/history/:userId'), { userId: '1' }, '/history/1', {}],
  ['a POST with a body', post('/save'), { id: '1' }, '/save', { id: '1' }],
  ['a POST with its page in the address', post('/list?current=:current'), { current: 2, phone: '138' }, '/list?current=2', { phone: '138' }],
])('a call sends %s', (_, endpoint, param, address, body) => expect(placed(endpoint, param)).toEqual({ address, param: body }))
