/*
 * Checks how a declared endpoint turns its parameters into a request: where `placed` puts them,
 * what is added about the caller, and whether the call counts as reading. A transport that only
 * records stands in for the network.
 */
import { expect, test } from 'vitest'
import { actsOn, del, get, placed, post, setTransport } from './api'
import { setCaller } from './caller'

// A name that the address uses up is taken out of the rest, so `orderId` isn't repeated in the
// query, and its encoded slashes can't alter the path. An empty value is sent, an undefined one
// isn't.
test.each([
  [
    'named parameters in the path, others in the query',
    get('/find/:orderId'),
    { orderId: 'a/../b?', size: 10, state: '', none: undefined },
    '/find/a%2F..%2Fb%3F?size=10&state=',
    {},
  ],
  ['a fixed query beside the given one', get('/hot?size=10'), { word: '感冒&咳嗽' }, '/hot?size=10&word=%E6%84%9F%E5%86%92%26%E5%92%B3%E5%97%BD', {}],
  ['a DELETE like a GET', del('/history/:userId'), { userId: '1' }, '/history/1', {}],
  ['a POST with a body', post('/save'), { id: '1' }, '/save', { id: '1' }],
  ['a POST with its page in the address', post('/list?current=:current'), { current: 2, phone: '138' }, '/list?current=2', { phone: '138' }],
])('a call sends %s', (_, endpoint, param, address, body) => expect(placed(endpoint, param)).toEqual({ address, param: body }))

test('a call tells who asks where its endpoint wants that, whoever signed in meanwhile', async () => {
  const sent: unknown[] = []
  setTransport(async (_, param) => sent.push(param))
  setCaller(() => ({ userId: '1001' }))
  const list = post<{ pageNo: number }, unknown>('/list', 'userId', 'fullUrlRequest', 'enterpriseId')
  expect(list.via).toBe('fullUrlRequest')
  await list({ pageNo: 1 })
  // The caller is looked up at each call, not when `post` declares the endpoint, so the same
  // `list` now sends 1002.
  setCaller(() => ({ userId: '1002' }))
  await list({ pageNo: 2 })
  expect(sent).toEqual([
    { pageNo: 1, userId: '1001', enterpriseId: '1' },
    { pageNo: 2, userId: '1002', enterpriseId: '1' },
  ])
})

// By its name `getOrderBack` would pass for reading; `actsOn` overrides that, as `acts` does for
// the code.
test.each([
  ['a record', post('/getOrder'), true],
  ['a code that is sent each time', post('/getSmsCheckCode', 'acts'), false],
  ['a step', actsOn('shopOrders').postOnce('/getOrderBack'), false],
])('%s is asked for again unasked only where nothing changes', (_, { onlyReads }, isReading) => expect(onlyReads).toBe(isReading))

// The types refuse an answer whose fields are declared in another form than the app reads them in.
// @ts-expect-error A code is a text.
post<object, { rows: { orderStatus?: number }[] }>('/orders')
// @ts-expect-error What is counted is a number.
post<object, { drugCnt: string }>('/order')
// This one has to compile: a code as text and a count as number leave the address a plain string.
post<object, { orderStatus: string; drugCnt: number; videoRoomId: number }>('/order')
