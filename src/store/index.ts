import { createPinia, type PiniaPluginContext, type StateTree } from 'pinia'
import { $storage } from '@/common/storage'

declare module 'pinia' {
  // eslint-disable-next-line @typescript-eslint/no-unused-vars -- the names must be Pinia's
  interface DefineStoreOptionsBase<S extends StateTree, Store> {
    /** The store outlives its user: dictionaries, the phone's data. All others are emptied with the account. */
    ofPhone?: boolean
    /** What is being written survives a reload. */
    kept?: boolean
  }
}

const accountStores = new Set<PiniaPluginContext['store']>()

export const pinia = createPinia().use(({ store, options }) => {
  const { ofPhone, kept } = options as { ofPhone?: boolean; kept?: boolean }
  if (!ofPhone) accountStores.add(store)
  if (!kept) return
  store.$patch($storage.getData<StateTree>(store.$id) ?? {})
  store.$subscribe((_, state) => $storage.set(store.$id, state), { detached: true })
})

/** Empties what belongs to the account, so that the next person on this phone doesn't act with it. */
export const emptyAccountStores = () => accountStores.forEach(store => store.$reset())
