import { createPinia, type PiniaPluginContext, type StateTree } from 'pinia'
import { $storage } from '@/common/storage'
import { dropNotices } from '@/platform/device'
import { dropFiles } from '@/platform/storage'

declare module 'pinia' {
  // eslint-disable-next-line @typescript-eslint/no-unused-vars -- the names must be Pinia's
  interface DefineStoreOptionsBase<S extends StateTree, Store> {
    /**
     * Whose the store is. That of the phone outlives its users, such as dictionaries; that of a person also waits until they have
     * signed in again, such as a message that is on its way. Any other is emptied when another person or role acts.
     */
    of?: 'phone' | 'person'
    /** What a reload loses nothing of: all, or these fields, each under its name on the phone. */
    kept?: true | Partial<Record<keyof S, string>>
  }
}

type Store = PiniaPluginContext['store']
const stores = { role: new Set<Store>(), person: new Set<Store>(), phone: new Set<Store>() }

/** What waits for its person lies on the phone under names that begin so. */
const WAITING = 'waiting-'

/** Records without a field count as nothing. */
const isEmpty = (value: unknown) => !value || (typeof value === 'object' && !Object.keys(value).length)

export const pinia = createPinia().use(({ store, options }) => {
  const { of = 'role', kept } = options as { of?: keyof typeof stores; kept?: true | Record<string, string> }
  stores[of].add(store)
  if (!kept) return
  const name = of === 'person' ? WAITING + store.$id : store.$id
  const fields = kept === true ? undefined : Object.entries(kept)
  const read = (key: string) => $storage.getData<unknown>(key)
  const known = fields ? Object.fromEntries(fields.map(([field, key]) => [field, read(key)]).filter(([, value]) => value !== null)) : read(name)
  store.$patch((known ?? {}) as StateTree)
  // As JSON a text remains one, though it looks like a number.
  const keep = (key: string, value: unknown) => (isEmpty(value) ? $storage.clear(key) : $storage.set(key, JSON.stringify(value)))
  store.$subscribe((_, state) => (fields ? fields.forEach(([field, key]) => keep(key, state[field])) : $storage.set(name, state)), { detached: true })
})

/** What a person's store has kept, also while nobody needs the store itself. */
export const waitingIn = <State>(id: string) => $storage.getData<State>(WAITING + id)

/** Another role acts, or nobody: what belongs to the former one goes. */
export function emptyRole() {
  stores.role.forEach(store => store.$reset())
  dropNotices().catch(() => {})
}

/** The phone is to know nothing more of a person; what they haven't sent may wait for them. */
export function forgetPerson({ waits = false } = {}) {
  $storage.clearAll(waits ? WAITING : undefined)
  emptyRole()
  if (waits) return
  stores.person.forEach(store => store.$reset())
  dropFiles().catch(() => {})
}
