/*
 * Checks `scaleFor` from nothing sold to thousands: 9 / 4 is 2.25, so the step is 5.
 */
import { expect, test } from 'vitest'
import { scaleFor } from './figures'

test.each([
  [0, [0, 1]],
  [3, [0, 1, 2, 3]],
  [9, [0, 5, 10]],
  [38, [0, 10, 20, 30, 40]],
  [12_345.6, [0, 5000, 10_000, 15_000]],
])('a chart up to %d', (most, lines) => expect(scaleFor(most)).toEqual(lines))
