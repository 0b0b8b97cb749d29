import { computed, toValue, type MaybeRefOrGetter } from 'vue'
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

/** Whether the user marked an object as a favourite, read each time the page shows, and the tap that changes it. */
export function useFavourite(objectId: MaybeRefOrGetter<string | undefined>, favoriteType: FavoriteType) {
  const user = useUser()
  const favorite = () => ({ favObjectId: toValue(objectId) ?? '', favoriteType })
  const mark = useLoad(() => checkUserFavor(favorite()), { report: false })

  async function change() {
    pending = undefined
    const wanted = !mark.data
    mark.put(wanted)
    try {
      await (wanted ? addFavor : delFavor)(favorite())
      $simpleToast(wanted ? '已收藏' : '已取消收藏')
    } catch (error) {
      mark.put(!wanted)
      $simpleToast(messageOf(error))
    }
  }

  function toggle() {
    if (!user.userId) return $simpleToast('请先登录')
    if (!pending) return void (pending = setTimeout(change, SECOND_TAP))
    clearTimeout(pending)
    pending = undefined
  }

  onShow(() => user.userId && toValue(objectId) && mark.reload())
  return { isFavor: computed(() => !!mark.data), toggle }
}
