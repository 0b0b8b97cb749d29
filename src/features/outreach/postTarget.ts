import { plainText } from '@/common/markup'
import { openLink } from '@/common/ui'
import { sharePage, type SharePayload } from '@/components/shareBar'
import { useSubmit } from '@/components/useSubmit'
import { getWeixinLiveBroadcastDetail } from '@/features/articles/api'
import { livePage, thumbnailOf } from '@/features/articles/openArticle'
import { whileHere } from '@/platform/page'
import type { PageLink } from '@/platform/pages'
import type { DoctorArticle, DoctorDynamic, DynamicLine } from './records'

// Where a doctor's post leads, for those who read it and for those to whom it is forwarded.

export const postPage = ({ id }: Pick<DoctorDynamic, 'id'>): PageLink => ['/pages/patientIM/newDoctor/trendDetail', { id }]
/** The same for those who write in the doctor's name. */
export const ownPostPage = ({ id }: Pick<DoctorDynamic, 'id'>): PageLink => ['/pages/doctorIM/trends/detail', { id }]
export const articlePage = ({ id }: DoctorArticle): PageLink => ['/pages/doctorIM/message/articleDetail', { id }]

const objects: Partial<Record<string, string>> = { BROADCAST: 'broadcastData', DRUG: 'drugData', SERVICE: 'serviceData', ARTICLE: 'articleData' }
/** A drug, a service or an article may be gone since its doctor wrote of it. */
export const isThere = (line: DynamicLine) => line.dynamicType === 'IMG_TEXT' || !!line[objects[line.dynamicType] as keyof DynamicLine]

/** The page of what a post carries; pictures have none. A broadcast may be gone: then its platform says so. */
async function pageOf(line?: DynamicLine): Promise<PageLink | undefined> {
  switch (line?.dynamicType) {
    case 'DRUG':
      return ['/pages/online-shop/patient/product/detail', { id: line.dataId }]
    case 'SERVICE':
      return ['/pages/patientIM/IM/apply/detail', { id: line.serviceData.id, cloudUserId: line.serviceData.doctorId }]
    case 'ARTICLE':
      return articlePage(line.articleData)
    case 'BROADCAST':
      return livePage(await getWeixinLiveBroadcastDetail({ id: line.dataId }))
    default:
      return undefined
  }
}

export const openLine = useSubmit(async (line?: DynamicLine) => {
  const isHere = whileHere()
  const page = await pageOf(line)
  if (page && isHere()) void openLink(page)
})

/** What WeChat shows beside the post's own words. */
function previewOf(line: DynamicLine | undefined, { doctorName }: DoctorDynamic): { title: string; picture?: SharePayload['strShareImageUrl'] } {
  switch (line?.dynamicType) {
    case 'DRUG':
      return { title: line.drugData.drugName }
    case 'SERVICE':
      return { title: line.serviceData.svcName, picture: thumbnailOf(line.serviceData.imgUrl) }
    case 'ARTICLE':
      return { title: line.articleData.title, picture: thumbnailOf(line.articleData.image) }
    case 'BROADCAST':
      return { title: line.broadcastData.broadcastSubject ?? '', picture: '/static/imgs/main/default.png' }
    default:
      return { title: `${doctorName}医生的动态`, picture: line?.thumbnailUrl ?? line?.imgTextUrl }
  }
}

/** Offers to send a post to WeChat, as a link to what it carries, or to the post itself. */
export const forwardPost = useSubmit(async (post: DoctorDynamic) => {
  const isHere = whileHere()
  const line = post.dtlList?.find(isThere)
  const page = await pageOf(line)
  if (!isHere()) return
  const { title, picture } = previewOf(line, post)
  sharePage(page ?? postPage(post), { strShareTitle: title, strShareSummary: plainText(post.dynamicContent), strShareImageUrl: picture })
})
