import { getLocation } from '@/common/location'
import { useLoad } from '@/components/useLoad'
import type { PrescriptionShop } from '@/features/shop/records'
import type { Seen } from './api'

/** Pharmacies to choose from: listed at once, and the nearest first as soon as the phone knows where it is. */
export function useShopsNear(find: (place: Seen) => Promise<PrescriptionShop[] | null>) {
  let place: Seen = {}
  const shops = useLoad(async () => (await find(place)) ?? [])
  void shops.reload()
  void getLocation().then(
    ({ latitude, longitude }) => {
      place = { latitude: String(latitude), longitude: String(longitude) }
      return shops.reload()
    },
    () => {},
  )
  return shops
}
