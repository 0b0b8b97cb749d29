import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { Flag, PageQuery, PageResult } from '@/common/records'
import type { CatalogDrug } from '@/features/shop/records'
import type { ArticlePage, DoctorArticle, DoctorDynamic, DoctorSend, DynamicType, PostedBroadcast, Scope } from './records'

const { postOnce, postChange, postRemoval } = actsOn('outreach')

/** The posts that the signed-in user may see, the newest first: of all doctors, or with `queryFlag` "2" of one. */
export const queryViewableDynamicList = post<PageQuery & { dynamicContent?: string; doctorId?: string; queryFlag?: '2' }, PageResult<DoctorDynamic>>(
  base.queryViewableDynamicList,
  'enterpriseId',
)
export const getDynamicInfo = post<{ id: string }, DoctorDynamic>(base.getDynamicInfo)

/** Sets the user's mark on a post, or takes it away. Without an answer nothing has changed. */
type MarkDynamic = { id: string; flag: Flag }
export const thumbupDoctorDynamic = post<MarkDynamic, boolean>(base.thumbupDoctorDynamic)
export const collectDoctorDynamic = post<MarkDynamic, boolean>(base.collectDoctorDynamic)

export const getDoctorSendinfo = post<{ id: string }, DoctorSend>(base.getDoctorSendinfo)

// --- what doctors post ------------------------------------------------------------------------------

/** The posts of one doctor, or of several by their user ids with commas between. */
export const queryMyDynamicList = post<PageQuery & { doctorIds: string }, PageResult<DoctorDynamic>>(base.queryMyDynamicList, 'enterpriseId')
export const delDoctorDynamic = postRemoval<{ id: string }>(base.delDoctorDynamic)

export interface NewPost {
  doctorId: string
  dynamicContent: string
  dynamicType: DynamicType
  scopeType: 'PUBLIC' | Scope
  scopeUserIdList: string[]
  remindFlag: Flag
  dataList: { dataId: string; dynamicType: DynamicType; broadcastData?: PostedBroadcast }[]
}
export const addDoctorDynamic = postOnce<NewPost, null>(base.addDoctorDynamic, 'enterpriseId')

/** The drugs that the doctor posted or advised lately. */
export const queryIhospDynamicDrugInfoList = post<PageQuery & { keyword: string }, PageResult<CatalogDrug>>(base.queryIhospDynamicDrugInfoList)

// --- what doctors send to their patients ------------------------------------------------------------

export interface NewSend {
  /** The doctor in whose name it goes out. */
  sendUserId: string
  msgType: DoctorSend['msgType']
  msgContent: string
  /** The pictures, or the article, by their ids. */
  dataList?: string[]
  sendScopeType: Scope
  scopeUserIdList?: string[]
}
export const addDoctorSendInfo = postOnce<NewSend, null>(base.addDoctorSendInfo, 'enterpriseId')
export const queryDoctorSendList = post<PageQuery, PageResult<DoctorSend>>(base.queryDoctorSendList, 'userId', 'enterpriseId')

// --- articles ---------------------------------------------------------------------------------------

/** A doctor's own articles (0), or those that all doctors may cite (1). */
type ArticleQuery = PageQuery & { keyword: string; searchType: 0 | 1; authorUserId?: string }
export const queryAppIhospCmsArticlePageList = post<ArticleQuery, PageResult<DoctorArticle>>(base.queryAppIhospCmsArticlePageList, 'enterpriseId')

/** With "1" only what is published is found. */
type ArticleById = { id: string; releasedFlag: Flag }
export const getIhospCmsArticleById = post<ArticleById, ArticlePage>(base.getIhospCmsArticleById)
/** The same by its id in the content system. */
export const getCmsArticleById = post<ArticleById, ArticlePage>(base.getCmsArticleById)
export const editArticleScopeStatus = postChange<{ id: string; scopeStatus: 0 | 1 }, null>(base.editArticleScopeStatus)
export const editArticleShowFlag = postChange<{ id: string; showFlag: 0 | 2 }, null>(base.editArticleShowFlag)
