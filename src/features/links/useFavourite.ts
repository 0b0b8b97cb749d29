import { computed, toValue, type MaybeRefOrGetter, type Ref } from 'vue'
import { messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { useLoad } from '@/components/useLoad'
import { onShow } from '@/platform/page'
import { useUser } from '@/store/user'
import { addFavor, checkUserFavor, delFavor } from './api'
import type { FavoriteType } from './records'

/** The one tap of the whole app that waits: a second one within this time takes it back. */
const SECOND_TAP = 300
let pending: ReturnType<typeof setTimeout> | undefined

export interface Favourite {
  isFavor: Readonly<Ref<boolean>>
  toggle: () => unknown
}

/** The tap on a favourite: `put` shows what the user wants, and `send` asks the server for it. */
export function favouriteOf(isFavor: Favourite['isFavor'], { put, send }: { put: (wanted: boolean) => unknown; send: (wanted: boolean) => Promise<unknown> }): Favourite {
  async function change() {
    pending = undefined
    const wanted = !isFavor.value
    put(wanted)
    try {
      await send(wanted)
      $simpleToast(wanted ? '已收藏' : '已取消收藏')
    } catch (error) {
      put(!wanted)
      $simpleToast(messageOf(error))
    }
  }

  function toggle() {
    if (!useUser().userId) return $simpleToast('请先登录')
    if (!pending) return void (pending = setTimeout(change, SECOND_TAP))
    clearTimeout(pending)
    pending = undefined
  }

  return { isFavor, toggle }
}

/** Whether the user marked an object as a favourite, read each time the page shows, and the tap that changes it. */
export function useFavourite(objectId: MaybeRefOrGetter<string | undefined>, favoriteType: FavoriteType) {
  const favorite = () => ({ favObjectId: toValue(objectId) ?? '', favoriteType })
  const mark = useLoad(() => checkUserFavor(favorite()), { report: false, insists: true })
  onShow(() => useUser().userId && toValue(objectId) && mark.reload())
  return favouriteOf(
    computed(() => !!mark.data),
    { put: mark.put, send: wanted => (wanted ? addFavor : delFavor)(favorite()) },
  )
}
