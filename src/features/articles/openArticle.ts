import { $navigateTo } from '@/common/ui'
import { loading } from '@/platform/notices'
import { getThumbnail } from './api'
import type { CmsArticle, LiveBroadcast } from './records'

/** Opens an article where it is read: in the app, as a video, or on the web site that holds it. */
export async function openArticle({ id, link, categoryId, categoryName, title, image = '', thumbUpFlag, thumbUps }: CmsArticle) {
  if (!link) return $navigateTo('/pages/normal/article/detail', { id })
  if (categoryId === 'his_video') return $navigateTo('/pages/normal/article/detail-video', { id })
  const done = loading()
  const img = (image && (await getThumbnail({ id: image }).catch(() => ''))) || image
  done()
  return $navigateTo('/pages/normal/article/detail-web-view', { linkUrl: link, name: categoryName, articletitle: title, img, id, thumbUpFlag, thumbUps })
}

export const openLive = ({ id, businessSysCode, businessSystemCode }: Pick<LiveBroadcast, 'id' | 'businessSysCode' | 'businessSystemCode'>) =>
  $navigateTo('/pages/web-view/live', { id, businessSysCode: businessSysCode ?? businessSystemCode })
