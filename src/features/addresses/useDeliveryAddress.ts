import { computed, watch } from 'vue'
import { rowsOf } from '@/common/records'
import { useLoad } from '@/components/useLoad'
import { onShow, useChoice, useDraft } from '@/platform/page'
import { useUser } from '@/store/user'
import { queryMailAddressList } from './api'
import type { MailAddress } from './records'

/** So many addresses are asked for; most users have fewer. */
const MOST = 10

/** Where an order is to go: the address that the user chooses for it, until then the default one, else the first. */
export function useDeliveryAddress() {
  const { userId: cloudUserId } = useUser()
  const chosen = useDraft<MailAddress | undefined>('address', undefined)
  const addresses = useLoad(async () => rowsOf(await queryMailAddressList({ cloudUserId, pageNo: 1, pageSize: MOST })))
  onShow(addresses.reload)

  const sameAs = (other?: MailAddress) => addresses.data?.find(({ id }) => id === other?.id)
  /** One that is no longer there was deleted, unless it lies beyond those asked for. */
  watch(
    () => addresses.data,
    (known = []) => {
      if (known.length < MOST && !sameAs(chosen.value)) chosen.value = undefined
    },
  )

  return {
    address: computed(() => sameAs(chosen.value) ?? chosen.value ?? addresses.data?.find(({ defaultFlag }) => defaultFlag === '1') ?? addresses.data?.[0]),
    addresses,
    choose: useChoice('/pages/online-shop/address/index', address => (chosen.value = address)),
  }
}
