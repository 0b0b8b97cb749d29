/*
 * Answers the endpoints for articles, live broadcasts and charity lists by filtering imported
 * tables and mostly handing the result to pageOf. The one thing that changes here is the store of
 * likes: the thumbs-up handler writes to it, and seenBy reads it back into the articles. Reading
 * goes through answerAnyone, where the caller may be undefined; liking goes through answer,
 * because a like is stored under the caller's id.
 */
import { finds } from '@/common/search'
import * as api from '@/features/articles/api'
import type { CmsArticle } from '@/features/articles/records'
import { likes } from '../engines/marks'
import { articleCategories, articles, broadcasts } from '../tables/articles'
import { charityMedicines, charityOrgs } from '../tables/charity'
import { personOf, type Person } from '../tables/people'
import { answer, answerAnyone, gone, pageOf } from '../wiring/answer'
import { count, filled, flag, paging, text } from '../wiring/fields'

/** An article with everybody's likes, and whether the reader is among them. */
function seenBy(reader: Person | undefined, article: CmsArticle): CmsArticle {
  // These two fields have to equal those that cmsArticleThumbUp stores a like under, or the like
  // would never be found again.
  const marked = { favoriteType: 'ARTICLE', favObjectId: article.id } as const
  // The table's number is a base: 12 there and 3 stored likes give 15, and a missing number counts
  // as 0. The sum goes into a copy, so that reading an article twice doesn't add the likes twice.
  // Without a reader the flag is '0'.
  return { ...article, thumbUps: (article.thumbUps ?? 0) + likes.count(marked), thumbUpFlag: reader && likes.has(reader.id, marked) ? '1' : '0' }
}

answerAnyone(api.queryArticleCategorylist, () => articleCategories)
// The category has to be equal, so an empty catalogId doesn't mean all categories.
answerAnyone(api.queryArticleList, { catalogId: text, keyword: text, ...paging }, ({ catalogId, keyword, ...query }, caller) =>
  pageOf(
    articles.filter(({ categoryId, title }) => categoryId === catalogId && finds(keyword, title)),
    query,
    article => seenBy(caller, article),
  ),
)
answerAnyone(api.getArticle, { id: filled }, ({ id }, caller) => seenBy(caller, articles.find(article => article.id === id) ?? gone('资讯不存在')))
answer(api.cmsArticleThumbUp, { cmsId: filled, thumbUpFlag: flag }, ({ cmsId, thumbUpFlag }, caller) =>
  likes.set(caller.id, { favoriteType: 'ARTICLE', favObjectId: cmsId }, thumbUpFlag === '1'),
)
// The pictures here are small already.
answerAnyone(api.getThumbnail, { id: text }, ({ id }) => id)

/**
 * Any other status counts as not over, so a broadcast falls on exactly one side of this test.
 */
const isOver = ({ broadcastStatus }: (typeof broadcasts)[number]) => broadcastStatus === 'BROADCAST_FINISH'
// Filtering comes before cutting, so finished broadcasts take up no places: with topNum 2 and a
// table of finished, open, open, both open ones are returned, in the table's order.
answerAnyone(api.queryWeixinLiveBroadcastTopList, { topNum: count }, ({ topNum }) => broadcasts.filter(broadcast => !isOver(broadcast)).slice(0, topNum))
answerAnyone(api.queryWeixinLiveBroadcastHistoryList, paging, query => pageOf(broadcasts.filter(isOver), query))
answerAnyone(api.getWeixinLiveBroadcastDetail, { id: text }, ({ id }) => broadcasts.find(broadcast => broadcast.id === id) ?? gone('直播不存在'))

/**
 * A broadcast is matched by the user's name inside broadcastUserInfo, not by id. For an unknown
 * user a full-width space is looked for, since an empty string is contained in every string and
 * would match each broadcast that has the field.
 */
const by = (userId: string) => broadcasts.filter(({ broadcastUserInfo }) => broadcastUserInfo?.includes(personOf(userId)?.userName ?? '　'))
answerAnyone(api.queryLiveBroadcastListByUser, { userId: text, ...paging }, ({ userId, ...query }) =>
  pageOf(
    by(userId).filter(broadcast => !isOver(broadcast)),
    query,
  ),
)
answerAnyone(api.queryLiveBroadcastHistoryListByUser, { userId: text, ...paging }, ({ userId, ...query }) => pageOf(by(userId).filter(isOver), query))

const searched = { keyword: text, ...paging }
answerAnyone(api.queryCharityMedicineList, searched, ({ keyword, ...query }) =>
  pageOf(
    charityMedicines.filter(({ name, illFun }) => finds(keyword, name, illFun)),
    query,
  ),
)
answerAnyone(api.queryCharityOrgList, searched, ({ keyword, ...query }) =>
  pageOf(
    charityOrgs.filter(({ name }) => finds(keyword, name)),
    query,
  ),
)
// An id that matches nothing ends in gone, so the handler never returns undefined.
answerAnyone(api.getCharityMedicineDetail, { id: filled }, ({ id }) => charityMedicines.find(medicine => medicine.id === id) ?? gone('援助药品不存在'))
