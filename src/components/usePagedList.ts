import { reactive, toRaw } from 'vue'
import type { AnyPage, PageQuery } from '@/common/records'
import { messageOf } from '@/common/request'
import { toast } from '@/platform/notices'
import { keptRecord } from './useLoad'

interface Options<T> {
  pageSize?: number
  /** What makes a row the same row; its id unless given. */
  keyOf?: (row: T) => unknown
  /** The phone keeps the first page under this name, for this user: the next time it is there at once, and renewed in place. */
  keep?: string
}

export interface PagedRows<T> {
  rows: T[]
  status: 'more' | 'loading' | 'noMore'
  /** The last request failed; the next scroll to the end asks again. */
  failed: boolean
  /** The first page has arrived. */
  ready: boolean
  keyOf: (row: T) => unknown
  more: () => Promise<void>
  /** Starts again with the first page. */
  reload: () => Promise<void>
  /** Reads all rows again that are there, so that nobody loses their place. */
  renew: () => Promise<void>
}

const rowsOf = <T>(reply: AnyPage<T> | T[] | null): T[] => (Array.isArray(reply) ? reply : (reply?.dataList ?? reply?.records ?? []))

/** An empty or short page ends the list, and so does whatever count the reply offers. */
function isLast<T>(reply: AnyPage<T> | T[] | null, page: number, arrived: number, pageSize: number) {
  if (!reply || Array.isArray(reply) || arrived < pageSize) return true
  const pages = reply.maxPage ?? Infinity
  const total = reply.totalCount ?? reply.totalResults ?? reply.total ?? Infinity
  return (reply.currentPage ?? page) >= pages || page * pageSize >= total
}

/**
 * A list that grows page by page. A reload keeps the old rows until the new ones are there; replies to an older query
 * are dropped.
 */
export function usePagedList<T>(
  fetchPage: (query: PageQuery) => Promise<AnyPage<T> | T[] | null>,
  { pageSize = 10, keyOf = row => (row as { id?: unknown }).id ?? row, keep }: Options<T> = {},
): PagedRows<T> {
  const kept = keep ? keptRecord<T[]>(keep) : undefined
  let page = 0
  let generation = 0

  async function ask(next: number, size = pageSize) {
    const asked = ++generation
    list.status = 'loading'
    list.failed = false
    try {
      const reply = await fetchPage({ pageNo: next, pageSize: size })
      if (asked !== generation) return
      const rows = rowsOf(reply)
      const held = next === 1 ? [] : toRaw(list.rows)
      const known = new Set(held.map(keyOf))
      list.rows = [...held, ...rows.filter(row => !known.has(keyOf(row)) && known.add(keyOf(row)))]
      page = next * (size / pageSize)
      list.ready = true
      if (next === 1) kept?.keep(rows)
      list.status = isLast(reply, next, rows.length, size) ? 'noMore' : 'more'
    } catch (error) {
      if (asked !== generation) return
      list.status = 'more'
      list.failed = true
      toast(messageOf(error))
    }
  }

  const list = reactive({
    rows: kept?.last ?? [],
    status: 'more',
    failed: false,
    ready: false,
    keyOf,
    more: async () => (list.status === 'more' ? ask(page + 1) : undefined),
    reload: () => ask(1),
    renew: () => ask(1, Math.max(1, page) * pageSize),
  }) as PagedRows<T>
  return list
}
