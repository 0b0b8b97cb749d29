import type { Favorite } from '@/features/links/api'

/** What everybody marked as a favourite, the newest first. */
const favourites: Favorite[] = [
  { userId: '1001', favoriteType: 'DRUG', favObjectId: 'g01' },
  { userId: '1001', favoriteType: 'DRUG', favObjectId: 'g10' },
  { userId: '1001', favoriteType: 'SHOP', favObjectId: 's1' },
]

const same = (one: Favorite) => (other: Favorite) => one.userId === other.userId && isOf(one)(other)
const isOf = (one: Omit<Favorite, 'userId'>) => (other: Favorite) => one.favoriteType === other.favoriteType && one.favObjectId === other.favObjectId

export const favouritesOf = (userId: string) => favourites.filter(favorite => favorite.userId === userId)
export const isFavourite = (favorite: Favorite) => favourites.some(same(favorite))
/** How many users keep an object. */
export const keepersOf = (object: Omit<Favorite, 'userId'>) => favourites.filter(isOf(object)).length

export function markFavourite(favorite: Favorite, wanted: boolean) {
  const at = favourites.findIndex(same(favorite))
  if (wanted && at < 0) favourites.unshift(favorite)
  if (!wanted && at >= 0) favourites.splice(at, 1)
}
