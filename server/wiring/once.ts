import { text } from './fields'

// Some requests carry a key that they keep until they are done. Whoever sends one again, since its answer was lost, gets
// the first answer. What was refused may be tried anew.

const REMEMBERED = 10 * 60_000
const done = new Map<string, Promise<unknown>>()

export function once<T>(what: string, param: unknown, step: () => Promise<T>): Promise<T> {
  const requestKey = text((param as { requestKey?: unknown } | undefined)?.requestKey, 'requestKey')
  if (!requestKey) return step()
  const key = `${what} ${requestKey}`
  const former = done.get(key) as Promise<T> | undefined
  if (former) return former
  const answer = step()
  const forget = () => void done.delete(key)
  done.set(key, answer)
  answer.then(() => setTimeout(forget, REMEMBERED).unref(), forget)
  return answer
}
