/*
 * Runs addresses through `parseAddress` and `askedBy` with the real page table, so changing a
 * page's `opener` there can fail a row here too.
 */
import { expect, test } from 'vitest'
import table from '@/features/table'
import { parseAddress } from './address'
import { askedBy } from './opener'

// The bare `jiezhen/check` gets "chat" from its table entry; `canBack` is looked at first and
// makes it "page".
test.each([
  ['pages/patientIM/file/add?isOpenChat=true', 'chat'],
  ['pages/doctorIM/file/editor?isOpenChat=true&isOpenGuest=true', 'chat'],
  ['pages/doctorIM/file/editor?isOpenGuest=true', 'board'],
  ['pages/online-shop/patient/product/detail?isOpenChat=true', 'board'],
  ['pages/doctorIM/me/patient/detail?isOpenChat=true&isImChat=true', 'board'],
  ['pages/patientIM/newDoctor/detail?isImChat=true', 'chat'],
  ['pages/patientIM/drugRemind/presc?isopenchat=true', 'chat'],
  ['pages/online-shop/patient/order/orderDetail?isOpenGuest=true', 'board'],
  ['pages/doctorIM/jiezhen/check', 'chat'],
  ['pages/doctorImPublic/jiezhen/check', 'chat'],
  ['pages/doctorImPublic/jiezhen/check?canBack=true', 'page'],
  ['pages/patientIM/newDoctor/detail', undefined],
])('%s is opened by a %s', (address, opener) => {
  const target = parseAddress(`${address}${address.includes('?') ? '&' : '?'}id=1`)
  // `toEqual` ignores undefined fields, so the last row expects `id` alone; a leftover flag would
  // fail.
  expect(askedBy(target, table[target.path])).toEqual({ id: '1', openedBy: opener })
})
