/*
 * Declares the typed requests for articles, live broadcasts and charity aid. Each is built once by
 * `post` from an endpoint, some with a further option, and is then called with the fields of its
 * first type parameter to get the second. Broadcasts use the `mkbs` endpoints, the rest use
 * `base`.
 */
import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import * as mkbs from '@/common/endpoints/mkbs'
import type { Flag, PageQuery, PageResult } from '@/common/records'
import type { ArticleCategory, CharityMedicine, CharityOrg, CmsArticle, LiveBroadcast } from './records'

/**
 * Takes a page query but answers with a plain array, so there is no `PageResult` to unwrap as with
 * the articles.
 */
export const queryArticleCategorylist = post<PageQuery, ArticleCategory[]>(base.queryArticleCategorylist)
export const queryArticleList = post<PageQuery & { catalogId: string; keyword?: string }, PageResult<CmsArticle>>(base.queryArticleList)
export const getArticle = post<{ id: string }, CmsArticle>(base.getArticle, 'userId')
/**
 * The article is named by `cmsId` here, where `getArticle` takes `id`.
 */
export const cmsArticleThumbUp = post<{ cmsId: string; thumbUpFlag: Flag; cloudUserId: string }, boolean>(base.cmsArticleThumbUp)
/** The path of a small copy of a stored picture. */
export const getThumbnail = post<{ id: string }, string>(base.getThumbnail, 'fullUrlRequest')

type BroadcastsOf = { businessSysCode: string }
/**
 * `topNum` takes the place of paging: the answer is a plain array, while the history below comes
 * in pages.
 */
export const queryWeixinLiveBroadcastTopList = post<BroadcastsOf & { topNum: number }, LiveBroadcast[]>(mkbs.queryWeixinLiveBroadcastTopList)
export const queryWeixinLiveBroadcastHistoryList = post<BroadcastsOf & PageQuery, PageResult<LiveBroadcast>>(mkbs.queryWeixinLiveBroadcastHistoryList)
export const getWeixinLiveBroadcastDetail = post<{ id: string }, LiveBroadcast>(mkbs.getWeixinLiveBroadcastDetail, '$mkbsRequest')

/** The broadcasts of one speaker: those to come with the one on air, and those that are over. */
type BroadcastsBy = PageQuery & { sysIds: ''; userId: string }
/**
 * Both lists of a speaker take the same query, so only the endpoint decides which broadcasts come
 * back.
 */
export const queryLiveBroadcastListByUser = post<BroadcastsBy, PageResult<LiveBroadcast>>(mkbs.queryLiveBroadcastListByUser, '$mkbsRequest')
export const queryLiveBroadcastHistoryListByUser = post<BroadcastsBy, PageResult<LiveBroadcast>>(mkbs.queryLiveBroadcastHistoryListByUser, '$mkbsRequest')

type Searched = PageQuery & { keyword: string }
export const queryCharityMedicineList = post<Searched, PageResult<CharityMedicine>>(base.queryCharityMedicineList)
export const queryCharityOrgList = post<Searched, PageResult<CharityOrg>>(base.queryCharityOrgList)
export const getCharityMedicineDetail = post<{ id: string }, CharityMedicine>(base.getCharityMedicineDetail)
