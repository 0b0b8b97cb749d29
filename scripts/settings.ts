import { readFileSync } from 'node:fs'
import { loadEnv, type Plugin } from 'vite'

/** The mode of a build for real servers. Any other is for the local one, whatever the machine has set. */
const REAL = 'servers'

/** What `src/common/settings.ts` names gets into the app, and nothing else that the machine knows. */
export const settings = (): Plugin => ({
  name: 'settings',
  config(_, { mode }) {
    const names = [...readFileSync('src/common/settings.ts', 'utf8').matchAll(/setting\('(\w+)'/g)].map(([, name]) => name)
    const given = mode === REAL ? loadEnv(mode, '.') : {}
    return { envDir: false, envPrefix: [], define: { SETTINGS: JSON.stringify(Object.fromEntries(names.map(name => [name, given[`VITE_${name}`]]))) } }
  },
})
