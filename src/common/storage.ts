import { clearStored, getStored, removeStored, setStored } from '@/platform/storage'
import { UserError } from '@/platform/userError'

export interface Attempt {
  success: boolean
  message?: unknown
}

export function tryCall(step: unknown): Attempt {
  if (typeof step !== 'function') return { success: false, message: '参数类型错误' }
  try {
    step()
    return { success: true }
  } catch (error) {
    return { success: false, message: error instanceof Error ? error.message : error }
  }
}

const refuse = (message: string) => {
  throw new UserError(message)
}

/** The app's records on the phone, kept as JSON text. The terminal id stays when everything else goes. */
export const $storage = {
  get: (key: string) => (key ? getStored(key) : null),

  getData<T>(key: string): T | null {
    try {
      return JSON.parse(String(getStored(key)))
    } catch {
      return null
    }
  },

  set: (key: string, value: unknown) =>
    tryCall(() => {
      if (!key) refuse('键值有误')
      if (!value) refuse('存值有误')
      setStored(key, typeof value === 'object' ? JSON.stringify(value) : value)
    }),

  clear: (key: string) => tryCall(() => removeStored(key)),

  /** Removes everything but the terminal id, and what begins with `waiting`. */
  clearAll: (waiting?: string) => tryCall(() => clearStored(key => key === 'terminalId' || (!!waiting && key.startsWith(waiting)))),
}
