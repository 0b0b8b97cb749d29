import type { Flag } from '@/common/records'
import type { FavoriteArticle, FavoriteRow } from '@/features/account/records'
import { articles } from '../tables/articles'
import { drugs } from '../tables/drugs'
import { doctorArticles } from '../tables/outreach'
import type { Person } from '../tables/people'
import { shops } from '../tables/shops'
import { favourites, likes } from './marks'
import { postsFor } from './outreach'

const flagOf = (set: boolean): Flag => (set ? '1' : '0')

function articleFor(userId: string, articleId: string): FavoriteArticle | undefined {
  const byDoctor = doctorArticles.find(({ id }) => id === articleId)
  const ofChain = articles.find(({ id }) => id === articleId)
  const article = byDoctor ?? ofChain
  if (!article) return undefined
  const marked = { favoriteType: 'ARTICLE', favObjectId: articleId } as const
  return {
    ...article,
    id: byDoctor?.id,
    cmsArticleId: articleId,
    thumbUps: (ofChain?.thumbUps ?? 0) + likes.count(marked),
    thumbUpFlag: flagOf(likes.has(userId, marked)),
    favoriteCount: favourites.count(marked),
    favoriteFlag: flagOf(favourites.has(userId, marked)),
  }
}

/** What a person keeps, the newest first, each with its record. What is gone since is left out. */
export const favouritesFor = (person: Person) =>
  favourites.of(person.id).flatMap(({ favoriteType, favObjectId }): FavoriteRow[] => {
    const isMarked = ({ id }: { id: string }) => id === favObjectId
    const [docDynamicResp, articleResp, drugResp, shop] = [postsFor(person).find(isMarked), articleFor(person.id, favObjectId), drugs.find(isMarked), shops.find(isMarked)]
    if (favoriteType === 'DOCTOR_DYNAMIC') return docDynamicResp ? [{ favoriteType, docDynamicResp }] : []
    if (favoriteType === 'ARTICLE') return articleResp ? [{ favoriteType, articleResp }] : []
    if (favoriteType === 'DRUG') return drugResp ? [{ favoriteType, drugResp }] : []
    return shop ? [{ favoriteType, shopResp: { ...shop, fileImgs: [{ realAccessUrl: shop.files ?? '' }] } }] : []
  })
