import type { Plugin, Rolldown } from 'vite'

/** Parts of the app, by the modules in `src/` that they begin with. The first is everybody's. */
type Parts = Record<string, string[]>

/** What a start may show first. */
const first = {
  home: ['features/home/Home.vue'],
  staff: ['features/home/StaffHome.vue'],
  doctor: ['features/home/DoctorTab.vue'],
  conversations: ['features/messages/ConversationList.vue', 'features/messages/LeaveMessageEntry.vue'],
  signin: ['features/signin/Login.vue'],
  shop: ['features/shop/home/ShopHome.vue'],
  pages: ['features/table.ts'],
  chat: ['store/messages.ts', 'store/txIm.ts'],
} satisfies Parts

/** What the app fetches by itself soon after. */
const soon: Parts = {
  tabs: ['features/messages/MessageTab.vue', 'features/account/Me.vue', 'features/account/DoctorMe.vue', 'features/contacts/Contacts.vue'],
  feed: ['features/shop/home/DrugFeed.vue', 'features/shop/home/OpenScreenAdvert.vue'],
}

export type FirstPart = keyof typeof first

const isAt = (id: string, module: string) => id.endsWith(`/src/${module}`)

/** Whether a file of the build holds the beginning of a part. */
export const beginsPart = (modules: string[], part: FirstPart) => first[part].some(module => modules.some(id => isAt(id, module)))

type Context = Rolldown.ChunkingContext
const known = new Map<string, Set<string>>()

/** A module and all that can't do without it. */
function needing(id: string, context: Context) {
  const found = known.get(id) ?? new Set([id])
  if (!known.has(id)) for (const needed of found) context.getModuleInfo(needed)?.importers.forEach(importer => found.add(importer))
  known.set(id, found)
  return found
}

/** The file for a module that some of the parts need. A file takes along the packages that its modules use. */
function fileOf(id: string, parts: Parts, context: Context) {
  if (!id.includes('/src/')) return undefined
  const [everybodys] = Object.keys(parts)
  const users = Object.keys(parts).filter(part => [...needing(id, context)].some(needed => parts[part].some(module => isAt(needed, module))))
  if (users.length < 2 || users[0] === everybodys) return users[0]
  // Styles would need a second common file.
  return id.includes('.vue') ? everybodys : 'common'
}

const groupsOf = (parts: Parts) => {
  const [everybodys, ...others] = Object.keys(parts)
  return [everybodys, 'common', ...others].map(file => ({ debugName: file, name: (id: string, context: Context) => (fileOf(id, parts, context) === file ? file : null) }))
}

/** Makes a few files of some size, not hundreds of small ones. The first group that takes a module keeps it, the last one by its feature. */
const groups = [
  { name: 'app', tags: ['$initial' as const] },
  ...groupsOf(first),
  { name: 'kit', minShareCount: 6, maxModuleSize: 40_000 },
  ...groupsOf(soon),
  { name: 'regions', test: /[\\/]@vant[\\/]area-data[\\/]/ },
  { name: 'shared', minShareCount: 2, maxModuleSize: 40_000, entriesAware: true, entriesAwareMergeThreshold: 6000 },
  { debugName: 'features', name: (id: string) => /features[\\/](\w+)[\\/]/.exec(id)?.[1] ?? null },
]

/** Decides which file of the build holds what. */
export const files = (): Plugin => ({
  name: 'files',
  apply: 'build',
  config: () => ({
    build: {
      rolldownOptions: {
        // The servers' addresses lie where they are asked for, and not all in the file that every start needs.
        optimization: { inlineConst: { mode: 'all' } },
        output: {
          codeSplitting: { groups },
          chunkFileNames: ({ name }) => `assets/${name.split('~')[0]}-[hash].js`,
          assetFileNames: ({ names: [name = ''] }) => `assets/${name.split(/[~.]/)[0]}-[hash][extname]`,
        },
      },
    },
  }),
  buildEnd() {
    const modules = [...this.getModuleIds()]
    for (const module of Object.values({ ...first, ...soon }).flat())
      if (!modules.some(id => isAt(id, module))) this.error(`scripts/files.ts names src/${module}, which is no part of the app`)
  },
})
