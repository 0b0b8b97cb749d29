/*
 * Feeds `usePagedList` scripted replies and checks its rows, its status and the page numbers it
 * asks for. Some tests hold back the resolvers of their promises, to choose when and in which
 * order answers arrive. Others cut pages from an array that grows at its front between requests,
 * so that rows move from one page to the next.
 */
import { expect, test, vi } from 'vitest'
import type { AnyPage } from '@/common/records'
import { usePagedList } from './usePagedList'

const toast = vi.hoisted(() => vi.fn())
vi.mock('@/platform/notices', () => ({ $simpleToast: toast }))
vi.mock('@/common/request', () => ({ messageOf: (error: Error) => error.message, isOutOfReach: () => false }))

const rows = (...ids: number[]) => ids.map(id => ({ id }))

test('a failed page is asked for again, and no row comes twice', async () => {
  const replies = [rows(1, 2), new Error('没有网络'), rows(2, 3), []]
  const asked: number[] = []
  const list = usePagedList<{ id: number }>(
    async ({ pageNo }) => {
      asked.push(pageNo)
      const reply = replies[asked.length - 1]
      if (reply instanceof Error) throw reply
      return { dataList: reply }
    },
    { pageSize: 2 },
  )
  // Page 1 brings 1 and 2, page 2 fails, and the third round asks for page 2 again. Its row 2
  // replaces the one on the first page. The empty page 3 ends the list, so the last two rounds ask
  // nothing.
  for (let round = 0; round < 6; round++) await list.more()
  expect(asked).toEqual([1, 2, 2, 3])
  expect(toast).toHaveBeenCalledWith('没有网络')
  expect(list).toMatchObject({ rows: rows(1, 2, 3), status: 'noMore' })
})

test('a row that was taken out stays out, whatever an older answer tells', async () => {
  const answers: ((reply: AnyPage<{ id: number }>) => void)[] = []
  const list = usePagedList<{ id: number }>(() => new Promise(resolve => answers.push(resolve)))
  const held = { dataList: rows(1, 2), totalCount: 2 }
  // The first round only fills the list. The second drops row 1 after the request went out: each
  // request empties the set of dropped rows when it starts, so an earlier drop wouldn't count
  // against its answer.
  for (const end of [() => {}, () => list.drop({ id: 1 })]) {
    const renewed = list.reload()
    end()
    answers.pop()!(held)
    await renewed
  }
  expect(list.rows).toEqual(rows(2))
  // It may come back later.
  const renewed = list.renew()
  answers.pop()!(held)
  await renewed
  expect(list.rows).toEqual(rows(1, 2))
})

test('the reply to an older query is dropped', async () => {
  const answers: ((reply: AnyPage<{ id: number }>) => void)[] = []
  const list = usePagedList<{ id: number }>(() => new Promise(resolve => answers.push(resolve)), { pageSize: 1 })
  const both = [list.reload(), list.reload()]
  answers[1]({ dataList: rows(2), totalCount: 1 })
  // The older reply comes last and is ignored, its total of 9 included.
  answers[0]({ dataList: rows(1), totalCount: 9 })
  await Promise.all(both)
  expect(list).toMatchObject({ rows: rows(2), total: 1 })
})

test('a renewed list is as long as before, and goes on from there', async () => {
  const held = rows(1, 2, 3, 4, 5)
  const list = usePagedList(async ({ pageNo, pageSize }) => ({ dataList: held.slice((pageNo - 1) * pageSize, pageNo * pageSize), totalCount: held.length }), { pageSize: 2 })
  for (let page = 0; page < 2; page++) await list.more()
  held.unshift({ id: 0 })
  await list.renew()
  expect(list).toMatchObject({ rows: rows(0, 1, 2, 3), status: 'more' })
  // Two pages are held, so this asks for page 3, which now has rows 4 and 5: six rows of six.
  await list.more()
  expect(list).toMatchObject({ rows: rows(0, 1, 2, 3, 4, 5), status: 'noMore' })
})

test('a renewal begins with what is in sight and reads the rest when it comes there', async () => {
  const held = rows(1, 2, 3, 4, 5, 6)
  const asked: number[] = []
  const list = usePagedList(async ({ pageNo, pageSize }) => (asked.push(pageNo), { dataList: held.slice((pageNo - 1) * pageSize, pageNo * pageSize), totalCount: held.length }), {
    pageSize: 2,
  })
  for (let page = 0; page < 3; page++) await list.more()
  asked.splice(0)
  let inSight = [2]
  list.drawnBy(() => inSight)
  held.unshift({ id: 0 })
  // Only the third page is in sight, and it now holds 4 and 5. Row 4 therefore leaves the second
  // page, and row 6 is gone until a fourth page is read.
  await list.renew()
  await list.renewSeen()
  expect(asked).toEqual([3])
  expect(list.rows).toEqual(rows(1, 2, 3, 4, 5))
  inSight = [0, 1]
  await list.renewSeen()
  // Nothing waits for renewal any more, so this call asks for no page.
  await list.renewSeen()
  expect(asked).toEqual([3, 1, 2])
  expect(list).toMatchObject({ rows: rows(0, 1, 2, 3, 4, 5), status: 'more' })
})

// `maxPage` decides before any row count, and a short page ends the list only where neither is
// told. An empty page ends it even with a total of 9, or scrolling would ask forever.
test.each<[string, AnyPage<{ id: number }>, string]>([
  ['pages are left', { dataList: rows(1, 2), currentPage: 1, maxPage: 2 }, 'more'],
  ['the last page', { dataList: rows(1, 2), currentPage: 1, maxPage: 1 }, 'noMore'],
  ['all rows are held', { dataList: rows(1, 2), totalCount: 2 }, 'noMore'],
  ['more results', { dataList: rows(1, 2), totalResults: 3 }, 'more'],
  ['the mall counts', { records: rows(1, 2), total: 2 }, 'noMore'],
  ['a short page of many', { dataList: rows(1), maxPage: 9 }, 'more'],
  ['a short page of many rows', { dataList: rows(1), totalCount: 9 }, 'more'],
  ['a short page without a count', { dataList: rows(1) }, 'noMore'],
  ['nothing more came', { dataList: [], totalCount: 9 }, 'noMore'],
])('the end: %s', async (_, reply, status) => {
  const list = usePagedList(async () => reply, { pageSize: 2 })
  await list.reload()
  expect(list.status).toBe(status)
})

test('rows whose key isn’t told are all different ones', async () => {
  // Without a batch the row object itself is the key, so two empty rows both stay while the second
  // `a` goes.
  const list = usePagedList<{ batch?: string }>(async () => [{}, {}, { batch: 'a' }, { batch: 'a' }], { keyOf: ({ batch }) => batch })
  await list.reload()
  expect(list.rows).toEqual([{}, {}, { batch: 'a' }])
})
