/*
 * Makes up sales for the makers' products from 90 days ago to today. soldOn fixes a day's total,
 * the inner loop splits it into small sales spread over shops and hours, and the last steps sort
 * the list and drop what is still to come. Remainders take the place of random numbers.
 */
import { addDays, addMinutes, startOfDay, weekdayOf } from '@/common/dates'
import { sellingShops } from '../engines/sales'
import { drugs } from '../tables/drugs'
import { everybody } from '../tables/people'
import { sales } from '../tables/sales'

const DAYS = 90
/** How many of each product were sold yesterday. */
const yesterday = [128, 64, 0, 211, 37, 92, 18]

/** Weekends are busier, and some days bring nothing. */
const soldOn = (place: number, daysAgo: number) => {
  const usual = yesterday[place % yesterday.length]
  if (daysAgo === 1) return usual
  const busy = weekdayOf(addDays(new Date(), -daysAgo)) > 5 ? 1.4 : 1
  // A usual of 0 counts as 30 here. Place 0 two days ago, on a working day, gives 128 * (0.7 + 3 /
  // 18), rounded to 111; 18 days ago it gives nothing, as 19 % 19 is 0.
  return (daysAgo + place + 1) % 19 ? Math.round((usual || 30) * busy * (0.7 + ((daysAgo * 7 + place * 3) % 11) / 18)) : 0
}

const makers = new Set(
  everybody()
    .map(({ factoryName }) => factoryName)
    .filter(Boolean),
)
const products = [...makers].flatMap(maker => drugs.filter(({ factoryName }) => factoryName === maker).map((drug, place) => ({ drugId: drug.id, place })))
const morning = addMinutes(startOfDay(new Date()), 8 * 60)

for (let daysAgo = 0; daysAgo <= DAYS; daysAgo++) {
  const opening = addDays(morning, -daysAgo).getTime()
  for (const { drugId, place } of products) {
    for (let left = soldOn(place, daysAgo), line = 0; left > 0; line++) {
      // Between 1 and 6, but never more than is left, so the sales add up to the day's total.
      const drugCnt = Math.min(left, 1 + ((line * 5 + place + daysAgo) % 6))
      sales.push({ drugId, shopId: sellingShops[(line + place) % sellingShops.length].id, status: '1', drugCnt, time: opening + ((line * 37 + place * 11) % 720) * 60_000 })
      left -= drugCnt
    }
    // A customer brought some back, and took them again.
    if (daysAgo % 9 === 4)
      for (const status of ['1', '2'] as const) sales.push({ drugId, shopId: sellingShops[0].id, status, drugCnt: 2, time: opening + (status === '1' ? 60 : 300) * 60_000 })
  }
}
// The cut below needs the newest first: it drops everything before the first sale that isn't in
// the future.
sales.sort((one, other) => other.time - one.time)
// Today has come so far.
sales.splice(
  0,
  sales.findIndex(({ time }) => time <= Date.now()),
)
