// The phone's key-value storage. It keeps texts, numbers, yes/no values and records as they are.
// A browser keeps texts only, so each value lies there as JSON.

/** The stored value; an empty text for a key that was never written. */
export function getStored(key: string): unknown {
  try {
    return JSON.parse(localStorage.getItem(key) ?? '""')
  } catch {
    return ''
  }
}

export const setStored = (key: string, value: unknown) => localStorage.setItem(key, JSON.stringify(value))
export const removeStored = (key: string) => localStorage.removeItem(key)
export const clearStored = () => localStorage.clear()
