/*
 * Checks how a module address splits into path and parameters: paging values become numbers, other
 * values stay text, still percent-encoded.
 */
import { expect, test } from 'vitest'
import { $getUrlParamsObject } from './serverModules'

test.each([
  ['/api/banner?pageNo=2&pageSize=10&type=A%20B', { url: '/api/banner', param: { pageNo: 2, pageSize: 10, type: 'A%20B' } }],
  ['/api/banner', { url: '/api/banner', param: {} }],
])('the request behind the module address %s', (address, request) => {
  expect($getUrlParamsObject(address)).toEqual(request)
})
