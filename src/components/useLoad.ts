import { reactive } from 'vue'
import { renewal } from '@/common/renewal'
import { isOutOfReach, messageOf, NoRecord } from '@/common/request'
import { $storage } from '@/common/storage'
import { loading, $simpleToast } from '@/platform/notices'
import { useSeen } from '@/platform/page'
import { isStillHere, useUser } from '@/store/user'

interface Options {
  /** Shows the loading indicator while there is nothing else to see. */
  indicator?: boolean
  /** Says why a request failed. */
  report?: boolean
  /** The phone keeps the record under this name, for this user: the next time it is there at once, and renewed in place. */
  keep?: string
  /** Nobody is offered to ask again: from the first time on it does so by itself. */
  insists?: boolean
}

/** A record that the phone keeps for the user who is signed in now. */
export function keptRecord<T>(name: string) {
  const { who } = useUser()
  const key = `kept-${who.role}-${who.id}-${name}`
  return {
    last: $storage.getData<T>(key) ?? undefined,
    keep: (data: T) => void (isStillHere(who) && $storage.set(key, data)),
    forget: () => void $storage.clear(key),
  }
}

export interface Loaded<T> {
  data: T | undefined
  /** Why there is no data, or why it is old. */
  error: string
  /** There is none any more, or not for this user: to ask again changes nothing. */
  isGone?: boolean
  busy: boolean
  reload: () => Promise<T | undefined>
}

/** Nothing is known yet, but will be soon. */
export const isAwaited = ({ data, busy }: Loaded<unknown>) => data === undefined && busy

interface Changeable<T> extends Loaded<T> {
  /** Takes what the user has changed just now: an answer that is still on its way tells of before. */
  put: (data: T) => void
}

/**
 * One record, loaded when `reload` is called. The old one stays while the new one is on its way, and goes once the server says that it
 * is gone; the newest request wins. What stands there may not be true any more: it is asked for until there is an answer.
 */
export function useLoad<T>(fetchRecord: () => Promise<T>, { indicator = false, report = true, keep, insists = false }: Options = {}): Changeable<T> {
  const kept = keep ? keptRecord<T>(keep) : undefined
  let generation = 0

  function put(data: T) {
    generation++
    Object.assign(record, { data, error: '', isGone: false, busy: false })
    kept?.keep(data)
  }

  const reload = renewal(async isAgain => {
    const asked = ++generation
    const goesOn = insists || record.data !== undefined
    const done = indicator && record.data === undefined ? loading('请稍候', false) : undefined
    record.busy = true
    try {
      const data = await fetchRecord()
      if (asked === generation) put(data)
      return data
    } catch (error) {
      if (asked === generation && error instanceof NoRecord) {
        Object.assign(record, { data: null, error: '', isGone: false })
        return undefined
      }
      if (asked === generation && isOutOfReach(error)) {
        Object.assign(record, { data: undefined, isGone: true })
        kept?.forget()
      }
      if (asked === generation) record.error = messageOf(error)
      if (asked === generation && report && !isAgain) $simpleToast(record.error)
      if (asked === generation && goesOn) throw error
      return undefined
    } finally {
      done?.()
      if (asked === generation) record.busy = false
    }
  }, useSeen())

  const record = reactive({ data: kept?.last, error: '', isGone: false, busy: false, reload, put }) as Changeable<T>
  return record
}
