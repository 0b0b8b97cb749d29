import { watchEffect } from 'vue'
import { onTitleButton, usePage } from '@/platform/page'
import type { Favourite } from './useFavourite'

interface Options {
  /** Where there is a way to share it. */
  share?: () => unknown
  /** What there is to mark may be still on its way. */
  isThere?: () => boolean
}

/** The title bar's buttons of what users keep among their favourites. */
export function useTitleMarks({ isFavor, toggle }: Favourite, { share, isThere = () => true }: Options = {}) {
  const page = usePage()
  watchEffect(() => {
    const favourite = isFavor.value ? { glyph: 'shoucang2', text: '取消收藏', color: 'var(--price)' } : { glyph: 'shoucang1', text: '收藏' }
    const buttons = share ? [{ glyph: 'fenxiang', text: '分享' }, favourite] : [favourite]
    page.setButtons(isThere() ? buttons : [])
  })
  onTitleButton(button => (share && !button ? share() : toggle()))
}
