/*
 * Checks that two users of one dictionary show nothing while its answer is lost, and both get the
 * label once it arrives.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { setTransport } from '@/common/api'
import { useDict } from './useDict'

for (const name of ['addEventListener', 'removeEventListener', 'localStorage']) vi.stubGlobal(name, () => {})

test('a code has no words until its dictionary has arrived, however often the answer gets lost', async () => {
  setActivePinia(createPinia())
  // Counts down 2, 1, 0: two requests fail and the third is answered. A fourth would find -1 and
  // fail again.
  let lost = 2
  const asked = vi.fn(async () => {
    if (lost--) throw new Error('网络出错')
    return [{ value: 'ORDER_WAIT_SELLER_SEND_GOODS', label: '待发货' }]
  })
  setTransport(asked)
  const rows = [useDict('ORDER_STATUS', 'shop'), useDict('ORDER_STATUS', 'shop')]
  const labels = () => rows.map(({ label }) => label('ORDER_WAIT_SELLER_SEND_GOODS'))
  expect(labels()).toEqual(['', ''])
  await expect.poll(labels, { timeout: 5000 }).toEqual(['待发货', '待发货'])
  // Two failures and one answer for both rows together: they share their requests.
  expect(asked).toHaveBeenCalledTimes(3)
  // A dose of 1 in an unknown unit "3" is none of 13.
  expect(['IU', 'ORDER_NEW', '3'].map(rows[0].label)).toEqual(['IU', '', ''])
})
