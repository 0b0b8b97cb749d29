import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { BoundPharmacist } from '@/store/records'
import type { FavoriteType } from './records'

/** The customer's own pharmacist; a record without `doctorUserId` when there is none. */
export const getUserBingDoctor = post<{ id: string }, Partial<BoundPharmacist> | null>(base.getUserBingDoctor)

/** Doctors' posts are kept by requests of their own. */
export interface Favorite {
  favObjectId: string
  favoriteType: FavoriteType
}

export const checkUserFavor = post<Favorite, boolean>(base.checkUserFavor, 'userId')
export const addFavor = post<Favorite, boolean>(base.addFavor, 'userId')
export const delFavor = post<Favorite, boolean>(base.delFavor, 'userId')
/** How many favourites the user has; without a type those of all kinds. */
export const getUserFavorCount = post<{ favoriteType?: FavoriteType }, number>(base.getUserFavorCount, 'userId')
