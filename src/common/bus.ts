import { onUnmounted } from 'vue'

/** The app's notices between its parts; each feature adds its own events. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type -- filled by those who emit
export interface AppEvents {}

type Listener<K extends keyof AppEvents> = (event: AppEvents[K]) => void

const listeners = new Map<keyof AppEvents, Set<Listener<never>>>()

/** Hears an event until the returned function is called. */
export function on<K extends keyof AppEvents>(name: K, listener: Listener<K>) {
  const heard = listeners.get(name) ?? new Set()
  listeners.set(name, heard.add(listener))
  return () => void heard.delete(listener)
}

export function emit<K extends keyof AppEvents>(name: K, ...[event]: AppEvents[K] extends undefined ? [] : [AppEvents[K]]) {
  for (const listener of [...(listeners.get(name) ?? [])]) (listener as Listener<K>)(event as AppEvents[K])
}

/** Hears an event as long as the component lives. */
export const useEvent = <K extends keyof AppEvents>(name: K, listener: Listener<K>) => onUnmounted(on(name, listener))
