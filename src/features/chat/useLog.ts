import { computed, ref, shallowRef } from 'vue'
import { useEvent } from '@/common/bus'
import { rowsOf, type PageQuery } from '@/common/records'
import { renewal } from '@/common/renewal'
import { messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { whenLookedAt } from '@/components/whenLookedAt'
import { onShow, useSeen } from '@/platform/page'
import type { Receiver } from '@/store/outgoing'
import { merged, wordingOf, type Sender, type ShownMessage } from './messages'
import { useOutbox } from './useOutbox'

interface Options<Row> {
  receiver: Receiver
  /** In whose name this side writes. */
  self: Sender
  pageSize: number
  /** A page of what was written, the newest first. */
  query: (page: PageQuery) => Promise<Parameters<typeof rowsOf<Row>>[0]>
  /** Nothing for a row that can't be shown. */
  wording: (row: Row) => ShownMessage | undefined
}

/** What was written to a board or in a consultation, kept up to date while its page lives. Call `hear` when there is news. */
export function useLog<Row extends { id: string; key?: string }>({ receiver, self, pageSize, query, wording }: Options<Row>) {
  const rows = shallowRef<Row[]>([])
  const more = ref(true)
  const outbox = useOutbox(() => receiver, { read: rows, wording: ({ key, time, body }) => ({ key, time, body, own: true, sender: self }) })

  async function load(pageNo = 1) {
    const earlier = pageNo === 1 ? outbox.sent.value : []
    const found = rowsOf(await query({ pageNo, pageSize }))
    // So much was written meanwhile that some of it may lie between: the list begins anew.
    const isCutOff = pageNo === 1 && found.length >= pageSize && !found.some(({ id }) => rows.value.some(row => row.id === id))
    rows.value = merged(isCutOff ? [] : rows.value, found)
    outbox.settle(found, earlier)
    if (pageNo > 1 || rows.value.length <= pageSize) more.value = found.length === pageSize
  }

  /** The first page is on its way. */
  let arriving: Promise<void> | undefined
  const older = () => (rows.value.length ? load(Math.floor(rows.value.length / pageSize) + 1) : (arriving ?? load()))

  const refresh = renewal(async () => {
    try {
      await (arriving = load())
    } catch (error) {
      // Without any the list itself offers to ask again.
      if (rows.value.length) throw error
      $simpleToast(messageOf(error))
    } finally {
      arriving = undefined
    }
  }, useSeen())
  onShow(refresh)
  const hear = whenLookedAt(refresh)
  useEvent('messageSent', () => !document.hidden && outbox.sent.value.length && refresh())
  useEvent('pushRestored', hear)

  const words = wordingOf(wording)

  return {
    rows,
    more,
    older,
    outbox,
    hear,
    shown: computed((): ShownMessage[] => [...rows.value.flatMap(row => words(row) ?? []), ...outbox.shown.value]),
  }
}
