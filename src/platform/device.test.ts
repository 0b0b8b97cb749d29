import { expect, test, vi } from 'vitest'
import { keepScreenOn } from './device'

test('the screen stays on after the app was away, until the page is left', async () => {
  const document = Object.assign(new EventTarget(), { visibilityState: 'visible' })
  let held = 0
  const release = async () => void held--
  vi.stubGlobal('document', document)
  vi.stubGlobal('navigator', { wakeLock: { request: async () => (held++, { release }) } })
  const show = (visibilityState: string) => {
    document.visibilityState = visibilityState
    document.dispatchEvent(new Event('visibilitychange'))
  }

  const letGo = keepScreenOn()
  show('hidden')
  held = 0
  show('visible')
  expect(held).toBe(1)
  letGo()
  await vi.waitFor(() => expect(held).toBe(0))
  show('visible')
  expect(held).toBe(0)
})
