import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { oldest } from './scripts/browsers.js'
import { firstFiles } from './scripts/firstFiles.ts'
import { iconSprite, vantMarks } from './scripts/icons.ts'
import { keptFiles } from './scripts/keptFiles.ts'
import { olderStyles } from './scripts/olderStyles.ts'
import { parts } from './scripts/parts.ts'
import { rpx } from './scripts/rpx.ts'

/** `<van-field>` is the app's own. */
const ownField = (name: string) => (name === 'VanField' ? { from: '@/platform/VanField', sideEffects: 'vant/es/field/style/index' } : undefined)

export default defineConfig({
  plugins: [
    vue({ template: { transformAssetUrls: false }, features: { optionsAPI: false } }),
    components({ dirs: [], dts: false, resolvers: [ownField, VantResolver()] }),
    iconSprite(),
    vantMarks(),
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
    rolldownOptions: {
      output: {
        // A few files of some size, not hundreds of small ones. The first group that takes a module keeps it, the last one by its feature.
        codeSplitting: {
          groups: [
            { name: 'app', tags: ['$initial'] },
            { name: 'markup', test: /[\\/]RichText\.vue$/ },
            { name: 'regions', test: /[\\/]@vant[\\/]area-data[\\/]/ },
            { name: 'home', test: /[\\/](platform[\\/]pages\.ts|home[\\/](pages\.ts|Home\.vue)|(GlyphTile|CountBadge|LoadState)\.vue)$/ },
            // What the other homes share, so that none fetches another's.
            {
              name: 'homes',
              test: /[\\/](common[\\/](dates|identity|money|orders)|components[\\/](useSubmit|useDict|useOrderState|useNews)|messages[\\/]api|shop[\\/](api|records))\.ts$/,
            },
            { name: 'signin', test: /[\\/]signin[\\/](pages\.ts|Login\.vue)$/ },
            { name: 'doctor', test: /[\\/]Doctor(Home|Tab)\.vue$/ },
            { name: 'conversations', test: /[\\/]messages[\\/](ConversationList|LeaveMessageEntry)\.vue$/ },
            { name: 'update', test: /[\\/](phoneFiles|appUpdate)\.ts$/ },
            { name: 'staff', test: /[\\/]StaffHome\.vue$/ },
            { name: 'panels', test: /[\\/]shop[\\/](SearchTool\.vue|(pictures|openDrug)\.ts)$/ },
            { name: 'lists', test: /[\\/](usePagedList\.ts|(PagedList|TabPager|DrugTile)\.vue)$/ },
            { name: 'shop', test: /[\\/]shop[\\/]home[\\/]ShopHome\.vue$/ },
            { name: 'feed', test: /[\\/]shop[\\/]home[\\/](DrugFeed|OpenScreenAdvert)\.vue$/ },
            { name: 'pages', test: /[\\/](platform[\\/]screens|features[\\/](table|\w+[\\/]pages))\.ts$/ },
            { name: 'kit', minShareCount: 6, maxModuleSize: 40_000 },
            // With the calendar, which no home needs.
            { name: 'dates', test: /[\\/]components[\\/]Days?Field\.vue$/ },
            { name: 'tabs', test: /[\\/](messages[\\/]MessageTab|account[\\/](Me|DoctorMe))\.vue$/ },
            { name: 'shared', minShareCount: 2, maxModuleSize: 40_000, entriesAware: true, entriesAwareMergeThreshold: 6000 },
            { debugName: 'features', name: id => /features[\\/](\w+)[\\/]/.exec(id)?.[1] ?? null },
          ],
        },
        chunkFileNames: ({ name }) => `assets/${name.split('~')[0]}-[hash].js`,
        assetFileNames: ({ names: [name = ''] }) => `assets/${name.split(/[~.]/)[0]}-[hash][extname]`,
      },
    },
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
