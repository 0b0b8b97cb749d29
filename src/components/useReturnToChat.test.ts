/*
 * Looks up each page's `returns` in the table and checks what `openedFrom` makes of it and a
 * query: 'chat', 'board' or undefined. The page decides as much as the query: `isOpenChat` alone
 * gives the chat for `pages/patientIM/file/add`, but the board for
 * `pages/online-shop/patient/product/detail`.
 */
import { expect, test } from 'vitest'
import table from '@/features/table'
import { openedFrom } from './useReturnToChat'

test('each page knows whether it returns to the chat or to the board', () => {
  const cases: [path: string, query: Record<string, string>, from: string | undefined][] = [
    ['pages/patientIM/file/add', { isOpenChat: 'true' }, 'chat'],
    ['pages/doctorIM/file/editor', { isOpenChat: 'true', isOpenGuest: 'true' }, 'chat'],
    ['pages/doctorIM/file/editor', { isOpenGuest: 'true' }, 'board'],
    ['pages/online-shop/patient/product/detail', { isOpenChat: 'true' }, 'board'],
    ['pages/doctorIM/me/patient/detail', { isOpenChat: 'true', isImChat: 'true' }, 'board'],
    ['pages/patientIM/newDoctor/detail', { isImChat: 'true' }, 'chat'],
    ['pages/patientIM/drugRemind/presc', { isopenchat: 'true' }, 'chat'],
    ['pages/online-shop/patient/order/orderDetail', { isOpenGuest: 'true' }, 'board'],
    ['pages/doctorIM/jiezhen/check', {}, 'chat'],
    ['pages/doctorImPublic/jiezhen/check', {}, 'chat'],
    ['pages/doctorImPublic/jiezhen/check', { canBack: 'true' }, undefined],
    ['pages/patientIM/newDoctor/detail', {}, undefined],
  ]
  // The path is the assertion's message, so that a failure tells which page it was; the first one
  // ends the loop.
  for (const [path, query, from] of cases) expect(openedFrom(query, table[path].returns), path).toBe(from)
})
