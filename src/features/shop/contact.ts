import { ref } from 'vue'
import { messageOf } from '@/common/request'
import { serviceTelephone } from '@/common/settings'
import { $navigateTo, $simpleToast } from '@/common/ui'
import { dial } from '@/platform/device'
import { loading } from '@/platform/notices'
import { actionSheet } from '@/platform/ownQuestions'
import { whileHere } from '@/platform/page'
import { getShopPhoneNumber } from './api'
import type { Shop } from './records'

// The ways to reach the chain's pharmacies.

/** The numbers for questions about orders, for everything else, and for one pharmacy. */
const contacts = { orders: 'CONTACT_US_ORDER_COMMON', common: 'CONTACT_US_COMMON', shop: ({ id }: Pick<Shop, 'id'>) => (id ? `CONTACT_US_SHOP_${id}` : contacts.common) }

/** The numbers as a text, for pages that name them; empty when they can't be had. */
const contactText = (applied: string = contacts.common) => getShopPhoneNumber({ applied }).catch(() => '')

/** The numbers for everything, as a page names them; the app's own until the server has answered. */
export function useContactText() {
  const numbers = ref(serviceTelephone)
  void contactText().then(text => (numbers.value = text || serviceTelephone))
  return numbers
}

/** Dials the number for a purpose; of several the user chooses one. */
async function call(applied: string, title: string) {
  const isHere = whileHere()
  const done = loading()
  try {
    const numbers = ((await getShopPhoneNumber({ applied })) || serviceTelephone).split(',')
    if (!isHere()) return
    const chosen = numbers.length > 1 ? await actionSheet(numbers, title) : numbers[0]
    if (chosen) await dial(chosen)
  } catch (error) {
    $simpleToast(messageOf(error))
  } finally {
    done()
  }
}

export const phoneTab = () => call(contacts.orders, '服务热线')
export const callShop = (shop: Shop) => call(contacts.shop(shop), shop.shopName)

/** Shows where a pharmacy is. */
export const $openLocation = (shop: Shop) => $navigateTo('/pages/online-shop/map', { ...shop })
