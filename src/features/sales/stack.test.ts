/*
 * Checks the look for drags either way; `toMatchObject` ignores fields that a row leaves out.
 */
import { expect, test } from 'vitest'
import { lookAt } from './stack'

// At 11, `top` is 280 + 72 × 11/12 = 346; upwards it stays 280.
test.each([
  [2, { front: { opacity: 1 }, waiting: { opacity: 0.8, scale: 0.92, top: 280, zIndex: 9 } }],
  [-7, { front: { opacity: 0.8833 }, waiting: { opacity: 0.9166, scale: 0.9666, top: 280, zIndex: 9 } }],
  [11, { waiting: { zIndex: 9, top: 346 } }],
  [12, { front: { opacity: 0.8 }, waiting: { opacity: 1, scale: 1, top: 352, zIndex: 99 } }],
  [-40, { waiting: { top: 280, zIndex: 99 } }],
])('a card dragged by %i', (offset, look) => expect(lookAt(offset)).toMatchObject(look))
