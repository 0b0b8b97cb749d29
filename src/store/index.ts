import { createPinia, type PiniaPluginContext, type StateTree } from 'pinia'
import { $storage } from '@/common/storage'
import { dropNotices } from '@/platform/device'
import { dropQuestions } from '@/platform/notices'
import { dropFiles, FORMER, leaveWords, SHAPES, storedNames, WAITING, type WaitingStore } from '@/platform/storage'

declare module 'pinia' {
  interface DefineStoreOptionsBase<S extends StateTree, Store> {
    /**
     * Whose the store is. That of the phone outlives its users, such as dictionaries; that of a person also waits until they have
     * signed in again, such as a message that is on its way, and has a number in `SHAPES`. Any other is emptied when another person
     * or role acts.
     */
    of?: 'phone' | (Store extends { $id: WaitingStore } ? 'person' : never)
    /** What a reload loses nothing of: all that its person has written, the app's own `state`, or these fields, each under its name on the phone. */
    kept?: true | 'state' | Partial<Record<keyof S, string>>
  }
}

type Store = PiniaPluginContext['store']
const stores = { role: new Set<Store>(), person: new Set<Store>(), phone: new Set<Store>() }

/** Records without a field count as nothing. */
const isEmpty = (value: unknown) => !value || (typeof value === 'object' && !Object.keys(value).length)

export const pinia = createPinia().use(({ store, options }) => {
  const { of = 'role', kept } = options as { of?: keyof typeof stores; kept?: true | 'state' | Record<string, string> }
  stores[of].add(store)
  if (!kept) return
  if (of === 'person') {
    const id = store.$id as WaitingStore
    store.$patch(waitingIn<StateTree>(id) ?? {})
    store.$subscribe((_, state) => $storage.set(WAITING + id, { shapes: SHAPES[id], isWritten: kept === true, state } satisfies Waiting), { detached: true })
    return
  }
  const fields = Object.entries(kept)
  const read = (key: string) => $storage.getData<unknown>(key)
  store.$patch(Object.fromEntries(fields.map(([field, key]) => [field, read(key)]).filter(([, value]) => value !== null)))
  // As JSON a text remains one, though it looks like a number.
  const keep = (key: string, value: unknown) => (isEmpty(value) ? $storage.clear(key) : $storage.set(key, JSON.stringify(value)))
  store.$subscribe((_, state) => fields.forEach(([field, key]) => keep(key, state[field])), { detached: true })
})

interface Waiting<State = unknown> {
  shapes: number
  isWritten: boolean
  state: State
}
/** What a person's store has kept, also while nobody needs the store itself. */
export const waitingIn = <State>(id: WaitingStore) => $storage.getData<Waiting<State>>(WAITING + id)?.state

/** Makes room for this version of the app, before any store is needed: what another one has kept isn't read in its shape. */
export function takeOver() {
  for (const name of storedNames().filter(key => key.startsWith(WAITING) && key !== FORMER)) {
    const { shapes, isWritten, state } = $storage.getData<Partial<Waiting>>(name) ?? {}
    if (shapes && shapes === SHAPES[name.slice(WAITING.length) as WaitingStore]) continue
    if (isWritten !== false) leaveWords(state)
    $storage.clear(name)
  }
}

/** Another role acts, or nobody: what belongs to the former one goes. */
export function emptyRole() {
  stores.role.forEach(store => store.$reset())
  dropQuestions()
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
