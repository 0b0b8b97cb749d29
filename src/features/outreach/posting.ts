/*
 * Names the kinds of post and turns a chosen drug, broadcast, service or article into the line
 * that a post carries. Each builder puts the record's id in `dataId` and pairs `dynamicType` with
 * its matching data field, which `isThere` and `openLine` rely on.
 */
import { toDrug, type CatalogDrug } from '@/features/shop/records'
import type { LiveBroadcast } from '@/features/articles/records'
import type { DoctorService } from '@/features/doctors/records'
import type { DoctorArticle, DynamicLine, DynamicType } from './records'

/** What a doctor can post. All but pictures are chosen first. */
export type PostKind = 'img' | 'mkbs' | 'service' | 'article' | 'drug'

/**
 * As a full `Record` it won't compile if a `PostKind` has no entry.
 */
export const postKinds: Record<PostKind, { name: string; dynamicType: DynamicType }> = {
  img: { name: '图文', dynamicType: 'IMG_TEXT' },
  mkbs: { name: '直播', dynamicType: 'BROADCAST' },
  service: { name: '服务', dynamicType: 'SERVICE' },
  article: { name: '文章', dynamicType: 'ARTICLE' },
  drug: { name: '药品', dynamicType: 'DRUG' },
}

// What was chosen, as the line of the post that will carry it.

const NEW = 'new'

export function lineOfDrug(record: CatalogDrug): DynamicLine {
  const { id, drugName, spec, factoryName, otcType, picture: drugImgUrl, price } = toDrug(record)
  // New lines all share the same `id`, so `dataId` has to tell them apart.
  return { id: NEW, dataId: id, dynamicType: 'DRUG', drugData: { id, drugName, spec, factoryName, otcType, drugImgUrl, price } }
}
/**
 * Copies just the fields of `PostedBroadcast`, leaving out the rest of the live record.
 */
export const lineOfLive = ({ id, broadcastCoverImgUrl, broadcastStartDate, broadcastEndDate, broadcastIntroduce, broadcastSubject }: LiveBroadcast): DynamicLine => ({
  id: NEW,
  dataId: id,
  dynamicType: 'BROADCAST',
  broadcastData: { broadcastCoverImgUrl, broadcastEndDate, broadcastIntroduce, broadcastStartDate, broadcastSubject },
})
export const lineOfService = (serviceData: DoctorService): DynamicLine => ({ id: NEW, dataId: serviceData.id, dynamicType: 'SERVICE', serviceData })
export const lineOfArticle = (articleData: DoctorArticle): DynamicLine => ({ id: NEW, dataId: articleData.id, dynamicType: 'ARTICLE', articleData })
