import { useEvent } from '@/common/bus'
import { usePage } from '@/platform/page'

/** Hears that the other side has moved an order or a wish, while the page is seen; a page reads its records anyway when it shows. */
export function useShopNews(heard: () => unknown) {
  const page = usePage()
  const hear = () => void (page.visible && heard())
  useEvent('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType }) => templateType === 'CMD_ONLINE_SHOP' && hear())
  useEvent('pushRestored', hear)
}
