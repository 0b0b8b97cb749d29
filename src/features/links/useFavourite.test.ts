import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { setTransport } from '@/common/api'
import * as base from '@/common/endpoints/base'
import { notices } from '@/platform/notices'
import { UserError } from '@/platform/userError'
import { useUser } from '@/store/user'
import { useFavourite } from './useFavourite'

vi.hoisted(() => vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => {} }))
vi.mock('@/platform/page', () => ({ onShow: (hook: () => void) => hook(), useSeen: () => () => true }))
vi.stubGlobal('document', {})
vi.stubGlobal('HTMLElement', class {})

const asked: string[] = []
let fails = false
setTransport(async ({ address }) => {
  asked.push(address)
  if (fails) throw new UserError('请求失败')
  return address === base.checkUserFavor ? false : null
})

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  useUser().setLoginInfo({ userId: '1001' })
  asked.splice(0)
  fails = false
})

test('a second tap within 300 ms takes the first back, a later one changes the favourite again', async () => {
  const { isFavor, toggle } = useFavourite('s1', 'SHOP')
  toggle()
  await vi.advanceTimersByTimeAsync(200)
  toggle()
  await vi.advanceTimersByTimeAsync(400)
  expect([isFavor.value, asked]).toEqual([false, [base.checkUserFavor]])

  toggle()
  await vi.advanceTimersByTimeAsync(400)
  expect([isFavor.value, notices.toast?.text]).toEqual([true, '已收藏'])
  toggle()
  await vi.advanceTimersByTimeAsync(400)
  expect([isFavor.value, notices.toast?.text]).toEqual([false, '已取消收藏'])
  expect(asked).toEqual([base.checkUserFavor, base.addFavor, base.delFavor])
})

test('what could not be saved is taken back, and nobody signed in saves nothing', async () => {
  const { isFavor, toggle } = useFavourite('s1', 'SHOP')
  fails = true
  toggle()
  await vi.advanceTimersByTimeAsync(400)
  expect([isFavor.value, notices.toast?.text]).toEqual([false, '请求失败'])
  useUser().setLoginInfo({})
  asked.splice(0)
  toggle()
  await vi.advanceTimersByTimeAsync(400)
  expect([asked, notices.toast?.text]).toEqual([[], '请先登录'])
})
