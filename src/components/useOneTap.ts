import { computed } from 'vue'
import { useForm } from './useForm'

/** A form of a page where one tap says all. Tried again, also for somebody else, it means the same thing: nothing is done for both. */
export function useOneTap<Asked extends unknown[]>(name: string, send: (...asked: Asked) => unknown, busyText?: string) {
  let asked: Asked
  const form = useForm({ name, start: () => ({}), send: () => send(...asked), busyText })
  function submit(...now: Asked) {
    asked = now
    return form.submit()
  }
  return Object.assign(submit, { busy: computed(() => form.busy) })
}
