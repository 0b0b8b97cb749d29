import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { iconSprite } from './scripts/icons.ts'
import { rpx } from './scripts/rpx.ts'

export default defineConfig({
  plugins: [vue({ template: { transformAssetUrls: false } }), components({ dirs: [], dts: false, resolvers: [VantResolver()] }), iconSprite()],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  css: { postcss: { plugins: [rpx()] } },
  build: { target: 'es2022', cssTarget: 'chrome111', chunkSizeWarningLimit: 1500 },
  test: {
    include: ['src/**/*.test.ts', 'server/**/*.test.ts', 'tests/**/*.test.ts'],
    // Each browser test brings a server and a browser of its own.
    maxWorkers: '60%',
    testTimeout: 60_000,
    hookTimeout: 120_000,
    // As long as the steps in the browser may take.
    expect: { poll: { timeout: 15_000 } },
  },
})
