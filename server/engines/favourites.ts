/*
 * Turns the marks a person has set into rows that carry the marked records. favouritesFor goes
 * through the marks in their order and looks each up by its type; articles take a detour through
 * articleFor, which adds counts and the person's own flags.
 */
import { flagOf } from '@/common/records'
import type { FavoriteArticle, FavoriteRow } from '@/features/account/records'
import { articles } from '../tables/articles'
import { drugsById } from '../tables/drugs'
import { doctorArticles } from '../tables/outreach'
import type { Person } from '../tables/people'
import { shops } from '../tables/shops'
import { favourites, likes } from './marks'
import { isPublished, postsFor } from './outreach'

/**
 * A doctor's article goes before one of the chain with the same id, and counts as missing unless
 * it is published.
 */
function articleFor(userId: string, articleId: string): FavoriteArticle | undefined {
  const byDoctor = doctorArticles.find(({ id }) => id === articleId)
  const ofChain = articles.find(({ id }) => id === articleId)
  const article = byDoctor ?? ofChain
  if (!article || (byDoctor && !isPublished(byDoctor))) return undefined
  const marked = { favoriteType: 'ARTICLE', favObjectId: articleId } as const
  // Only a doctor's article keeps an id; cmsArticleId is set for both. Marks add to the chain's
  // own number: 12 there and 3 likes give 15, while a doctor's article starts from 0.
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
export function favouritesFor(person: Person): FavoriteRow[] {
  // Fetched once for all rows.
  const posts = postsFor(person)
  return favourites.of(person.id).flatMap(({ favoriteType, favObjectId }): FavoriteRow[] => {
    if (favoriteType === 'DOCTOR_DYNAMIC') return posts.filter(({ id }) => id === favObjectId).map(docDynamicResp => ({ favoriteType, docDynamicResp }))
    if (favoriteType === 'SHOP')
      return shops.filter(({ id }) => id === favObjectId).map(shop => ({ favoriteType, shopResp: { ...shop, fileImgs: [{ realAccessUrl: shop.files ?? '' }] } }))
    const [articleResp, drugResp] = [articleFor(person.id, favObjectId), drugsById.get(favObjectId)]
    if (favoriteType === 'ARTICLE') return articleResp ? [{ favoriteType, articleResp }] : []
    // Whatever type is left is taken for a drug.
    return drugResp ? [{ favoriteType, drugResp }] : []
  })
}
