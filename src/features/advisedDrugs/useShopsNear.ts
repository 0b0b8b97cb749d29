import { useLoad, type Loaded } from '@/components/useLoad'
import type { PrescriptionShop } from '@/features/shop/records'
import { usePlace } from '@/features/shop/usePlace'
import type { Seen } from './api'

/** Pharmacies to choose from, the nearest first: the list doesn't change under the user's finger. */
export function useShopsNear(find: (place: Seen) => Promise<PrescriptionShop[] | null>) {
  const place = usePlace(() => shops.reload())
  const shops: Loaded<PrescriptionShop[]> = useLoad(async () => (await find(await place())) ?? [])
  void shops.reload()
  return shops
}
