/** What a user can keep. */
export type FavoriteType = 'DRUG' | 'SHOP' | 'ARTICLE' | 'DOCTOR_DYNAMIC'
