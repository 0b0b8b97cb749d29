import * as api from '@/features/articles/api'
import { likes } from '../engines/marks'
import { articleCategories, articles, broadcasts } from '../tables/articles'
import { personOf } from '../tables/people'
import { answer, answerAnyone, pageOf, refuse } from '../wiring/answer'
import { count, filled, flag, paging, text } from '../wiring/fields'

answerAnyone(api.queryArticleCategorylist, () => articleCategories)
answerAnyone(api.queryArticleList, { catalogId: text, keyword: text, ...paging }, ({ catalogId, keyword, ...query }) =>
  pageOf(articles.filter(({ categoryId, title }) => categoryId === catalogId && title.includes(keyword)), query),
)
answer(api.cmsArticleThumbUp, { cmsId: filled, thumbUpFlag: flag }, ({ cmsId, thumbUpFlag }, caller) => likes.set(caller.id, { favoriteType: 'ARTICLE', favObjectId: cmsId }, thumbUpFlag === '1'))
// The pictures here are small already.
answerAnyone(api.getThumbnail, { id: text }, ({ id }) => id)

const isOver = ({ broadcastStatus }: (typeof broadcasts)[number]) => broadcastStatus === 'BROADCAST_FINISH'
answerAnyone(api.queryWeixinLiveBroadcastTopList, { topNum: count }, ({ topNum }) => broadcasts.filter(broadcast => !isOver(broadcast)).slice(0, topNum))
answerAnyone(api.queryWeixinLiveBroadcastHistoryList, paging, query => pageOf(broadcasts.filter(isOver), query))
answerAnyone(api.getWeixinLiveBroadcastDetail, { id: text }, ({ id }) => broadcasts.find(broadcast => broadcast.id === id) ?? refuse('直播不存在'))

const by = (userId: string) => broadcasts.filter(({ broadcastUserInfo }) => broadcastUserInfo?.includes(personOf(userId)?.userName ?? '　'))
answerAnyone(api.queryLiveBroadcastListByUser, { userId: text, ...paging }, ({ userId, ...query }) => pageOf(by(userId).filter(broadcast => !isOver(broadcast)), query))
answerAnyone(api.queryLiveBroadcastHistoryListByUser, { userId: text, ...paging }, ({ userId, ...query }) => pageOf(by(userId).filter(isOver), query))
