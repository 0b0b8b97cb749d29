import { $navigateTo, openLink } from '@/common/ui'
import type { PageLink } from '@/platform/pages'
import { getThumbnail } from './api'
import type { CmsArticle, LiveBroadcast } from './records'

type Readable = Pick<CmsArticle, 'id' | 'title' | 'link' | 'image' | 'thumbUpFlag' | 'thumbUps'> & Partial<CmsArticle>

/** Opens an article where it is read: in the app, as a video, or on the web site that holds it. */
export function openArticle({ id, link, categoryId, categoryName, title, image: img, thumbUpFlag, thumbUps }: Readable) {
  if (!link) return $navigateTo('/pages/normal/article/detail', { id })
  if (categoryId === 'his_video') return $navigateTo('/pages/normal/article/detail-video', { id })
  return $navigateTo('/pages/normal/article/detail-web-view', { linkUrl: link, name: categoryName, articletitle: title, img, id, thumbUpFlag, thumbUps })
}

/** The small copy of a stored picture, or the picture itself where there is none. */
export const thumbnailOf = async (image = '') => (image && (await getThumbnail({ id: image }).catch(() => ''))) || image

type NamedBroadcast = Pick<LiveBroadcast, 'id' | 'businessSysCode' | 'businessSystemCode'>

export const livePage = ({ id, businessSysCode, businessSystemCode }: NamedBroadcast): PageLink => [
  '/pages/web-view/live',
  { id, businessSysCode: businessSysCode ?? businessSystemCode },
]
export const openLive = (broadcast: NamedBroadcast) => openLink(livePage(broadcast))
