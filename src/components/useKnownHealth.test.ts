/*
 * Runs `useKnownHealth` on a mocked health query to check when `read` lets an order through and
 * when it throws. Each test waits until the list has loaded by itself, since that first list
 * becomes what the user has seen. It then changes the mocked answer and calls `read`, which
 * compares the fresh list with what was seen or told.
 */
import { expect, test, vi } from 'vitest'
import { prescHealth } from '@/common/health'
import { RequestError } from '@/common/request'
import { useKnownHealth } from './useKnownHealth'

const { queryKnownHealth } = vi.hoisted(() => ({ queryKnownHealth: vi.fn() }))
vi.mock('@/store/healthApi', () => ({ queryKnownHealth }))
vi.mock('@/platform/notices', () => ({ $simpleToast: vi.fn(), loading: () => () => {}, alert: vi.fn() }))
vi.mock('@/platform/page', () => ({ onShow: () => {}, useSeen: () => () => false }))
vi.mock('./useNews', () => ({ useNews: () => {} }))

test('what is told while somebody orders is read before it counts, though an answer gets lost', async () => {
  queryKnownHealth.mockResolvedValueOnce([])
  const known = useKnownHealth(() => ({ id: 'up1' }))
  await expect.poll(() => known.list.data).toEqual({ answers: [] })
  queryKnownHealth.mockRejectedValueOnce(new RequestError('请求失败')).mockResolvedValue([{ question: 'allergies', has: '1', words: '青霉素' }])
  const read = known.read()
  void known.list.reload()
  // The failing `read` also marks the list as seen, so the next one passes with the same allergy.
  await expect(read).rejects.toThrow('患者的健康信息有更新')
  await known.read()
})

test('neither what is taken back nor what the user has told holds an order back', async () => {
  const allergies = (has: string, words = '') => queryKnownHealth.mockResolvedValue([{ question: 'allergies', has, words }])
  allergies('1', '青霉素')
  const known = useKnownHealth(() => ({ id: 'up1' }))
  await expect.poll(() => known.list.data).toBeDefined()
  allergies('0')
  await known.read(undefined, prescHealth.read({ patientAllergy: '头孢' }))
  // The pharmacist refuses what was handed in, and the doctor hands it in again.
  allergies('1', '头孢')
  await known.read()
  // 头孢 passed because the order itself had told it; 虾 was neither seen nor told.
  allergies('1', '虾')
  await expect(known.read()).rejects.toThrow('患者的健康信息有更新')
})
