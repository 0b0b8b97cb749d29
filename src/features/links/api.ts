import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { BoundPharmacist } from '@/store/user'

/** The customer's own pharmacist; a record without `doctorUserId` when there is none. */
export const getUserBingDoctor = post<{ id: string }, Partial<BoundPharmacist> | null>(base.getUserBingDoctor)

/** Doctors' posts have requests of their own. */
export type FavoriteType = 'DRUG' | 'SHOP' | 'ARTICLE' | 'DOCTOR_DYNAMIC'

export interface Favorite {
  favObjectId: string
  favoriteType: FavoriteType
  userId: string
}

export const checkUserFavor = post<Favorite, boolean>(base.checkUserFavor)
export const addFavor = post<Favorite, null>(base.addFavor)
export const delFavor = post<Favorite, null>(base.delFavor)
/** How many favourites the user has; without a type those of all kinds. */
export const getUserFavorCount = post<{ favoriteType?: FavoriteType; userId: string }, number>(base.getUserFavorCount)
