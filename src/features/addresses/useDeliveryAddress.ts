import { computed, shallowRef, watch, type ComputedRef } from 'vue'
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
  /** Nothing until the user has chosen, and null once that was deleted. An address is one value: nobody puts another together from two. */
  address?: MailAddress | null
}

export interface DeliveryAddress {
  address: ComputedRef<MailAddress | undefined>
  addresses: Loaded<MailAddress[]>
  choose: () => unknown
}

interface AddressedForm {
  words: Addressed
  renew: (part: Addressed) => void
}

/**
 * Where an order is to go: the address that the user chooses for it, until then the one that it has, the default one, else the first.
 * Nobody sends it elsewhere than they have read: where that address was deleted, they choose another.
 */
export function useDeliveryAddress(form: AddressedForm, own: () => MailAddress | undefined = () => undefined): DeliveryAddress {
  const { userId: cloudUserId } = useUser()
  const addresses = useLoad(async () => rowsOf(await queryMailAddressList({ cloudUserId, pageNo: 1, pageSize: MOST })))
  onShow(addresses.reload)

  const sameAs = (other?: MailAddress | null) => addresses.data?.find(({ id }) => id === other?.id)
  const proposed = shallowRef<MailAddress>()
  watch(
    () => addresses.data,
    known => {
      const shown = form.words.address ?? (own() ? undefined : proposed.value)
      // One that is no longer there was deleted, unless it lies beyond those asked for.
      if (known && known.length < MOST && shown && !sameAs(shown)) form.renew({ address: null })
      proposed.value ??= known?.find(({ defaultFlag }) => defaultFlag === '1') ?? known?.[0]
    },
  )

  return {
    address: computed(() => (form.words.address === null ? undefined : (sameAs(form.words.address) ?? form.words.address ?? own() ?? sameAs(proposed.value)))),
    addresses,
    choose: useChoice('/pages/online-shop/address/index', chosen => void (form.words.address = chosen)),
  }
}
