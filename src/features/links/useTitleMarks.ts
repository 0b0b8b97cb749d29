import { watchEffect } from 'vue'
import { onTitleButton, usePage } from '@/platform/page'
import type { FavoriteType } from './records'
import { useFavourite } from './useFavourite'

/** The title bar's buttons of what users keep among their favourites, and where there is a way also share. */
export function useTitleMarks(objectId: () => string | undefined, favoriteType: FavoriteType, share?: () => unknown) {
  const page = usePage()
  const { isFavor, toggle } = useFavourite(objectId, favoriteType)
  watchEffect(() => {
    const favourite = isFavor.value ? { glyph: 'shoucang2', text: '取消收藏', color: 'var(--price)' } : { glyph: 'shoucang1', text: '收藏' }
    page.setButtons(share ? [{ glyph: 'fenxiang', text: '分享' }, favourite] : [favourite])
  })
  onTitleButton(button => (share && !button ? share() : toggle()))
}
