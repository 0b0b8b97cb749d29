import { createPinia, type PiniaPluginContext, type StateTree } from 'pinia'

declare module 'pinia' {
  // eslint-disable-next-line @typescript-eslint/no-unused-vars -- the names must be Pinia's
  interface DefineStoreOptionsBase<S extends StateTree, Store> {
    /** The store outlives its user: dictionaries, the phone's data. All others are emptied with the account. */
    ofPhone?: boolean
  }
}

const accountStores = new Set<PiniaPluginContext['store']>()

export const pinia = createPinia().use(({ store, options }) => {
  if (!(options as { ofPhone?: boolean }).ofPhone) accountStores.add(store)
})

/** Empties what belongs to the account, so that the next person on this phone doesn't act with it. */
export const emptyAccountStores = () => accountStores.forEach(store => store.$reset())
