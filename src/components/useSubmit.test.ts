/*
 * Runs `useSubmit` through overlapping, repeated and late calls, with an action whose promises the
 * test settles by hand.
 */
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { pageKey } from '@/platform/page'
import type { Page } from '@/platform/stack'
import { UserError } from '@/platform/userError'
import { useSubmit } from './useSubmit'

/**
 * `vi.mock` is moved above the imports, so what its factory uses must be hoisted too.
 */
const toast = vi.hoisted(() => vi.fn())
vi.mock('@/platform/notices', () => ({ $simpleToast: toast, loading: () => () => {} }))

test('a second tap does nothing while the first runs, nor does one on a page that has left', async () => {
  const page = { closed: false } as Page
  const answers: ((failure?: Error) => void)[] = []
  const order = () => new Promise<void>((resolve, reject) => answers.push(failure => (failure ? reject(failure) : resolve())))
  // `useSubmit` injects its page only within an app's context; without one, `closed` would go
  // unheeded.
  const submit = createApp({})
    .provide(pageKey, page)
    .runWithContext(() => useSubmit(order))

  const [first, second] = [submit(), submit()]
  // The action starts before `submit` first waits, so its promise is already there.
  expect(answers.length).toBe(1)
  expect([await second, submit.busy.value]).toEqual([false, true])
  answers[0](new UserError('网络不稳定'))
  expect([await first, submit.busy.value]).toEqual([false, false])

  const next = submit()
  answers[1]()
  expect(await next).toBe(true)
  page.closed = true
  const late = submit()
  expect(answers.length).toBe(2)
  expect(await late).toBe(false)
})
