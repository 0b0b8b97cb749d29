import type { FeedDrug, ShopAdvert } from '../records'

export type FeedItem = FeedDrug | ShopAdvert

export const isAdvert = (item: FeedItem): item is ShopAdvert => 'advertiseContentType' in item

/** Puts each advert into its place among the drugs; one whose place lies beyond them comes last. Without drugs there are no adverts. */
export function withAdverts(drugs: FeedDrug[], adverts: ShopAdvert[] = []): FeedItem[] {
  const items: FeedItem[] = [...drugs]
  const sorted = [...adverts].sort((one, other) => (one.showPosition ?? Infinity) - (other.showPosition ?? Infinity))
  if (drugs.length) for (const advert of sorted) items.splice((advert.showPosition ?? Infinity) - 1, 0, advert)
  return items
}

/** So many items of a feed are drawn together. */
export const STRETCH = 10
