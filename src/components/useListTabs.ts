import { ref, watch, type Ref } from 'vue'
import { onPullDown } from '@/platform/page'
import type { PagedRows } from './usePagedList'

type Lists = Pick<PagedRows<unknown>, 'ready' | 'reload' | 'renew'>

/**
 * Paged lists side by side, as TabPager shows them. They are renewed whenever one of them comes into sight. `begin` is
 * the tab that is shown first, or whoever knows which one is.
 */
export function useListTabs<Tab extends { list: Lists }>(tabs: Tab[], begin: Ref<number> | number | string = 0) {
  const current = typeof begin === 'object' ? begin : ref(tabs[Number(begin)] ? Number(begin) : 0)

  /** What is in sight is read again now, the rest when it comes there: what happens to a row may move it to another list. */
  const renew = () => Promise.all(tabs.map(({ list }) => list.renew()))
  onPullDown(renew)
  watch(current, place => void tabs[place]?.list.renew())

  /** Something else is looked for. A list that nobody has seen yet begins with it. */
  const search = () => Promise.all(tabs.filter(({ list }, place) => list.ready || place === current.value).map(({ list }) => list.reload()))

  return { tabs, current, renew, search }
}
