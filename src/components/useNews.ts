import { useEvent } from '@/common/bus'
import { usePage } from '@/platform/page'

/** Hears that others have moved something, while the page is seen; a page reads its records anyway when it shows. */
export function useNews(command: string, heard: () => unknown) {
  const page = usePage()
  const hear = () => void (page.visible && heard())
  useEvent('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType }) => templateType === command && hear())
  useEvent('pushRestored', hear)
}
