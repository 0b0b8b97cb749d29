import { computed, watch, type ComputedRef } from 'vue'
import { rowsOf } from '@/common/records'
import { useLoad, type Loaded } from '@/components/useLoad'
import { onShow, useChoice } from '@/platform/page'
import { useUser } from '@/store/user'
import { queryMailAddressList } from './api'
import type { MailAddress } from './records'

/** So many addresses are asked for; most users have fewer. */
const MOST = 10

/** What an order says of where it goes, in its form's words. */
export interface Addressed {
  /** Nothing until the user has chosen. An address is one value: nobody puts another together from two. */
  address?: MailAddress
}

export interface DeliveryAddress {
  address: ComputedRef<MailAddress | undefined>
  addresses: Loaded<MailAddress[]>
  choose: () => unknown
}

/** Where an order is to go: the address that the user chooses for it, until then the one that it has, the default one, else the first. */
export function useDeliveryAddress(form: { words: Addressed }, own: () => MailAddress | undefined = () => undefined): DeliveryAddress {
  const { userId: cloudUserId } = useUser()
  const addresses = useLoad(async () => rowsOf(await queryMailAddressList({ cloudUserId, pageNo: 1, pageSize: MOST })))
  onShow(addresses.reload)

  const sameAs = (other?: MailAddress) => addresses.data?.find(({ id }) => id === other?.id)
  /** One that is no longer there was deleted, unless it lies beyond those asked for. */
  watch(
    () => addresses.data,
    (known = []) => {
      if (known.length < MOST && !sameAs(form.words.address)) form.words.address = undefined
    },
  )

  return {
    address: computed(() => sameAs(form.words.address) ?? form.words.address ?? own() ?? addresses.data?.find(({ defaultFlag }) => defaultFlag === '1') ?? addresses.data?.[0]),
    addresses,
    choose: useChoice('/pages/online-shop/address/index', chosen => void (form.words.address = chosen)),
  }
}
