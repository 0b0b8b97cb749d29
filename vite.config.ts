/*
 * Configures both the Vite build and the Vitest runs, so the app and its tests share the same
 * plugins and the `@` alias for `src`. Vant components used in templates are imported on demand,
 * and styles pass through two PostCSS plugins of the project's own.
 */
import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { oldest } from './scripts/browsers.js'
import { files } from './scripts/files.ts'
import { firstFiles } from './scripts/firstFiles.ts'
import { iconSprite, vantMarks } from './scripts/icons.ts'
import { keptFiles } from './scripts/keptFiles.ts'
import { olderStyles } from './scripts/olderStyles.ts'
import { parts } from './scripts/parts.ts'
import { rpx } from './scripts/rpx.ts'
import { settings } from './scripts/settings.ts'

/** `<van-field>` is the app's own. */
const ownField = (name: string) => (name === 'VanField' ? { from: '@/platform/VanField', sideEffects: 'vant/es/field/style/index' } : undefined)

/**
 * Resolvers are asked in order, so `ownField` must stand before `VantResolver`: it claims
 * `VanField`, still loading Vant's styles for it, and returns undefined for other names. With
 * `optionsAPI` off, components have to use the Composition API. `transformAssetUrls: false` leaves
 * asset paths in templates as written.
 */
export default defineConfig({
  plugins: [
    settings(),
    vue({ template: { transformAssetUrls: false }, features: { optionsAPI: false } }),
    components({ dirs: [], dts: false, resolvers: [ownField, VantResolver()] }),
    iconSprite(),
    vantMarks(),
    files(),
    firstFiles(),
    keptFiles(),
    parts(),
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  css: { postcss: { plugins: [olderStyles(), rpx()] } },
  worker: { format: 'es' },
  build: {
    target: oldest,
    chunkSizeWarningLimit: 1500,
  },
  test: {
    include: ['src/**/*.test.ts', 'server/**/*.test.ts', 'tests/**/*.test.ts'],
    // Each browser test brings a server and a browser of its own, which need about one core.
    maxWorkers: '75%',
    testTimeout: 120_000,
    hookTimeout: 120_000,
    // As long as the steps in the browser may take.
    expect: { poll: { timeout: 15_000 } },
  },
})
