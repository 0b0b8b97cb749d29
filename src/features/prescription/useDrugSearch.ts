import { usePagedList } from '@/components/usePagedList'
import { loading } from '@/platform/notices'
import { queryShopdrugList } from './api'

/** A search among a shop's drugs. The list stays empty until something is searched for. */
export function useDrugSearch(shopId: () => string, pageSize = 5) {
  let drugName = ''
  const list = usePagedList(page => queryShopdrugList({ ...page, drugName, shopId: shopId() }), { pageSize, keyOf: ({ dimDrugId }) => dimDrugId })
  Object.assign(list, { ready: true, status: 'noMore' })

  async function search(text: string) {
    drugName = text.trim()
    const done = loading('加载中....')
    await list.reload()
    done()
  }

  return { list, search }
}
