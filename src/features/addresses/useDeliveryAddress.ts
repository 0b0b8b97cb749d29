import { computed } from 'vue'
import { $navigateTo } from '@/common/ui'
import { useLoad } from '@/components/useLoad'
import { onShow } from '@/platform/page'
import { useOnlineShop } from '@/store/onlineShop'
import { useUser } from '@/store/user'
import { queryMailAddressList } from './api'

/** Where an order is to go: the address that the user chooses for it, until then the default one, else the first. */
export function useDeliveryAddress() {
  const shop = useOnlineShop()
  const { userId: cloudUserId } = useUser()
  const addresses = useLoad(async () => (await queryMailAddressList({ cloudUserId, pageNo: 1, pageSize: 10 })).dataList ?? [])
  /** Chosen for another order. */
  const former = shop.address
  onShow(addresses.reload)

  const address = computed(() => {
    const known = addresses.data ?? []
    const chosen = shop.address !== former ? shop.address : undefined
    return known.find(({ id }) => id === chosen?.id) ?? chosen ?? known.find(({ defaultFlag }) => defaultFlag === '1') ?? known[0]
  })
  return { address, addresses, choose: () => $navigateTo('/pages/online-shop/address/index') }
}
