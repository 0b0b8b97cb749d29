import { ref, toValue, type MaybeRefOrGetter } from 'vue'
import { $simpleToast } from '@/common/ui'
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
  const isFavor = ref(false)
  const favorite = () => ({ favObjectId: toValue(objectId) ?? '', favoriteType })

  async function check() {
    if (user.userId && toValue(objectId)) isFavor.value = await checkUserFavor(favorite()).catch(() => isFavor.value)
  }

  async function change() {
    pending = undefined
    const wanted = (isFavor.value = !isFavor.value)
    try {
      await (wanted ? addFavor : delFavor)(favorite())
      $simpleToast(wanted ? '已收藏' : '已取消收藏')
    } catch {
      isFavor.value = !wanted
    }
  }

  function toggle() {
    if (!user.userId) return $simpleToast('请先登录')
    if (!pending) return void (pending = setTimeout(change, SECOND_TAP))
    clearTimeout(pending)
    pending = undefined
  }

  onShow(check)
  return { isFavor, toggle }
}
