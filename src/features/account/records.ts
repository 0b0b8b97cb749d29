import type { Flag } from '@/common/records'
import type { CmsArticle } from '@/features/articles/records'
import type { DoctorDynamic, PostedDrug } from '@/features/outreach/records'
import type { Shop } from '@/features/shop/records'

/** Who works for the chain is registered there: certificates are issued to that name and number, which nobody changes here, in whichever role. */
export const isRegistered = (roles: { id: string }[] = []) => roles.some(({ id }) => id !== 'NORMAL')

/** An article of the content system, or of a doctor. */
export interface FavoriteArticle extends Pick<CmsArticle, 'title' | 'description' | 'image' | 'link' | 'thumbUps' | 'thumbUpFlag'> {
  /** Only a doctor's article has one. */
  id?: string
  /** The id in the content system, by which the article is liked and kept. */
  cmsArticleId?: string
  categoryId?: string
  categoryName?: string
  favoriteCount?: number
  favoriteFlag?: Flag
}

type FavoriteShop = Pick<Shop, 'id' | 'shopName' | 'address' | 'workTime'> & { fileImgs?: { realAccessUrl: string }[] }

/** A row of the user's favourites, with the record of its kind. */
export type FavoriteRow =
  | { favoriteType: 'DOCTOR_DYNAMIC'; docDynamicResp?: DoctorDynamic }
  | { favoriteType: 'ARTICLE'; articleResp?: FavoriteArticle }
  | { favoriteType: 'DRUG'; drugResp?: PostedDrug }
  | { favoriteType: 'SHOP'; shopResp?: FavoriteShop }
