/*
 * Checks which environment variables of the machine reach the built app: `taken` calls the config
 * hook of `settings` for one mode and unpacks the SETTINGS text that it defines.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { settings } from '../scripts/settings'

afterEach(() => void vi.unstubAllEnvs())

/** What a build takes along from the machine. */
function taken(mode: string) {
  const { config } = settings() as unknown as { config: (_: object, env: { mode: string }) => { envDir: unknown; envPrefix: unknown; define: { SETTINGS: string } } }
  const { define, ...env } = config({}, { mode })
  return { ...env, given: JSON.parse(define.SETTINGS) }
}

test('a build takes along the agreed settings alone, and only one for real servers takes any', () => {
  vi.stubEnv('VITE_BASE_ROOT', 'https://app.example')
  // Begins with an agreed name, so it would slip in if names were compared by their beginning.
  vi.stubEnv('VITE_BASE_ROOT_PASSWORD', 'secret')
  // Vite itself reads nothing.
  const nothing = { envDir: false, envPrefix: [] }
  expect(taken('production')).toEqual({ ...nothing, given: {} })
  const real = taken('servers')
  expect(real).toMatchObject({ ...nothing, given: { BASE_ROOT: 'https://app.example' } })
  expect(JSON.stringify(real)).not.toContain('secret')
})
