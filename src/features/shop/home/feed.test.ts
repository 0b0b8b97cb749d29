/*
 * Checks the merged order of drugs and adverts by joining their ids.
 */
import { expect, test } from 'vitest'
import type { FeedDrug, ShopAdvert } from '../records'
import { withAdverts } from './feed'

const drugs = (...ids: string[]) => ids.map(id => ({ id }) as FeedDrug)
const advert = (id: string, showPosition?: number) => ({ id, showPosition, advertiseContentType: 'IMAGE_ADVERTISE' }) as ShopAdvert

// Places count in the finished feed: `first` enters at index 0, so `third`, at index 2, lands
// after `a`; 20 exceeds the length and goes last.
test.each([
  ['each in its place, one beyond the drugs last', drugs('a', 'b', 'c'), [advert('far', 20), advert('third', 3), advert('first', 1)], 'first a third b c far'],
  ['one without a place last', drugs('a'), [advert('somewhere')], 'a somewhere'],
  ['none where there are no drugs', [], [advert('first', 1)], ''],
])('adverts among the drugs: %s', (_, found, adverts, expected) => {
  expect(
    withAdverts(found, adverts)
      .map(({ id }) => id)
      .join(' '),
  ).toBe(expected)
})
