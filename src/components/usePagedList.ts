import { reactive, toRaw } from 'vue'
import { rowsOf, type AnyPage, type PageQuery } from '@/common/records'
import { isOutOfReach, messageOf } from '@/common/request'
import { $simpleToast } from '@/platform/notices'
import { keptRecord } from './useLoad'

interface Options<T> {
  pageSize?: number
  /** What makes a row the same row; its id unless given. */
  keyOf?: (row: T) => unknown
  /** The phone keeps the first page under this name, for this user: the next time it is there at once, and renewed in place. */
  keep?: string
}

/** A list as PagedList draws it. */
export interface DrawnRows<T> {
  /** Its rows as they came. Only pages that change are drawn again. */
  readonly pages: T[][]
  readonly rows: T[]
  readonly status: 'more' | 'loading' | 'noMore'
  /** Why the last request failed; the next scroll to the end asks again. */
  readonly error: string
  /** What it belongs to is gone, or is no longer this user's to read. */
  readonly isGone?: boolean
  /** The first page has arrived. */
  readonly ready: boolean
  /** How many rows there are in all, as far as the server tells. */
  readonly total?: number
  keyOf: (row: T) => unknown
  more: () => Promise<void>
}

export interface PagedRows<T> extends DrawnRows<T> {
  /** Starts again with the first page. */
  reload: () => Promise<void>
  /** Reads the rows again that are there, so that nobody loses their place: those in sight now, the others when they come into sight, also in another tab. */
  renew: () => Promise<void>
  /** Goes on with a renewal. */
  renewSeen: () => Promise<void>
  /** Whoever draws the list tells which of its pages are in sight. */
  drawnBy: (pagesInSight?: () => number[]) => void
  /** Takes a row out that the server no longer has. */
  drop: (row: T) => void
}

type Held<T> = { -readonly [Name in keyof PagedRows<T>]: PagedRows<T>[Name] }
type Reply<T> = AnyPage<T> | T[] | null

/** A list that comes whole tells its total itself; in the place of an empty one may be nothing. */
const totalOf = (reply?: Reply<unknown>) => (!reply || Array.isArray(reply) ? (reply?.length ?? 0) : (reply.totalCount ?? reply.totalResults ?? reply.total ?? undefined))

export const idOf = (row: unknown) => (row as { id?: unknown }).id || row

/**
 * A list that grows page by page. A reload keeps the old rows until the new ones are there; replies to an older query
 * are dropped.
 */
export function usePagedList<T>(fetchPage: (query: PageQuery) => Promise<Reply<T>>, { pageSize = 10, keyOf: told = idOf, keep }: Options<T> = {}): PagedRows<T> {
  /** Rows whose key nobody has told are all different ones. */
  const keyOf = (row: T) => told(row) || row
  const kept = keep ? keptRecord<T[]>(keep) : undefined
  let generation = 0
  let asked = { places: [0], anew: true }
  /** Pages that wait for their renewal. */
  const old = new Set<number>()
  const allPages = () => [...list.pages.keys()]
  let inSight: (() => number[]) | undefined
  /** Taken out since the last question: its answer may still hold them. */
  let dropped = new Set<unknown>()

  /** The server tells where the list ends, by its pages or its rows; a short page does where it tells neither. */
  function isWhole(reply: Reply<T>) {
    if (!reply || Array.isArray(reply)) return true
    if (reply.maxPage) return list.pages.length >= reply.maxPage
    const arrived = rowsOf(reply).length
    return list.total === undefined ? arrived < pageSize : list.rows.length >= list.total || !arrived
  }

  /** The pages without these rows, which stand elsewhere now; the others remain the same. */
  function without(rows: T[]) {
    const keys = new Set(rows.map(keyOf))
    const stays = (row: T) => !keys.has(keyOf(row))
    return toRaw(list.pages).map(page => (page.every(stays) ? page : page.filter(stays)))
  }

  async function ask(places: number[], anew = false) {
    const question = ++generation
    asked = { places, anew }
    dropped = new Set()
    list.status = 'loading'
    list.error = ''
    list.isGone = false
    try {
      const replies = await Promise.all(places.map(place => fetchPage({ pageNo: place + 1, pageSize })))
      if (question !== generation) return
      const known = new Set(dropped)
      const found = replies.map(reply => rowsOf(reply).filter(row => !known.has(keyOf(row)) && known.add(keyOf(row))))
      const pages = anew ? [] : without(found.flat())
      places.forEach((place, index) => (pages[place] = found[index]))
      if (anew) old.clear()
      places.forEach(place => old.delete(place))
      list.pages = pages
      list.ready = true
      list.total = totalOf(replies.at(-1))
      if (!places[0]) kept?.keep(found[0])
      list.status = isWhole(replies.at(-1)!) ? 'noMore' : 'more'
      if (list.status === 'noMore') list.total ??= list.rows.length
    } catch (error) {
      if (question !== generation) return
      list.status = 'more'
      list.error = messageOf(error)
      list.isGone = isOutOfReach(error)
      if (list.isGone) {
        list.pages = []
        kept?.forget()
      }
      $simpleToast(list.error)
    }
  }

  const list = reactive<Held<T>>({
    pages: kept?.last ? [kept.last] : [],
    get rows() {
      return toRaw(list.pages).flat()
    },
    status: 'more',
    error: '',
    isGone: false,
    ready: false,
    keyOf,
    async more() {
      if (list.status === 'more') await (list.error ? ask(asked.places, asked.anew) : ask([list.ready ? list.pages.length : 0]))
    },
    reload: () => ask([0], true),
    async renew() {
      // One that nobody has seen loads when it is.
      if (!list.ready) return inSight && list.reload()
      allPages().forEach(place => old.add(place))
      const places = (inSight ?? allPages)()
      if (places.length) await ask(places)
    },
    async renewSeen() {
      const places = old.size && list.status !== 'loading' && !list.error ? (inSight ?? allPages)().filter(place => old.has(place)) : []
      if (places.length) await ask(places)
    },
    drawnBy: pagesInSight => void (inSight = pagesInSight),
    drop(row) {
      dropped.add(keyOf(row))
      list.pages = without([row])
    },
  }) as Held<T>
  return list
}
