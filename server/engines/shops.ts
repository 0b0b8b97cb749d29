import { finds } from '@/common/search'
import type { PrescriptionShop, Shop } from '@/features/shop/records'
import type { Position } from '@/platform/position'
import { shops } from '../tables/shops'
import { gone } from '../wiring/answer'
import { text } from '../wiring/fields'

// The chain's pharmacies, as near as they are to whoever asks.

const EARTH_RADIUS = 6_371_000
const radians = (degrees = 0) => (degrees * Math.PI) / 180

/** Metres between two places. */
function metresBetween(one: Partial<Position>, other: Partial<Position>) {
  const [latitude, otherLatitude] = [radians(one.latitude), radians(other.latitude)]
  const x = (radians(other.longitude) - radians(one.longitude)) * Math.cos((latitude + otherLatitude) / 2)
  return Math.round(EARTH_RADIUS * Math.hypot(x, otherLatitude - latitude))
}

/** Where the phone is; empty where the user keeps it. */
export const seen = { latitude: text, longitude: text }
export const positionOf = ({ latitude, longitude }: Record<keyof typeof seen, string>) =>
  latitude && longitude ? { latitude: Number(latitude), longitude: Number(longitude) } : undefined

/** Without a position nobody knows how far a shop is. */
const seenFrom = (shop: Shop, position?: Position): PrescriptionShop => ({ ...shop, shopId: shop.id, distance: position ? metresBetween(position, shop) : '' })

export const shopSeenFrom = (id: string, position?: Position) => seenFrom(shops.find(shop => shop.id === id) ?? gone('门店不存在'), position)

/** The shops within so many metres whose name or address holds the keyword, the nearest first. */
export const shopsNear = (position?: Position, keyword = '', within = '') =>
  shops
    .filter(({ shopName, address }) => finds(keyword, shopName, address))
    .map(shop => seenFrom(shop, position))
    .filter(({ distance }) => Number(distance) <= (Number(within) || Infinity))
    .sort((one, other) => Number(one.distance) - Number(other.distance))
