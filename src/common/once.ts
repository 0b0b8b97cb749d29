import { $storage } from './storage'

/**
 * Sends what must not be done twice. It goes out under a key that it keeps until an answer says that it is done. When the
 * answer is lost and the user tries again, the same request has the same key, and the server gives its first answer.
 */
export function once<Send extends (param: never) => Promise<unknown>>(send: Send): Send {
  const keys = new Map<string, string>()

  async function sendOnce(param: object) {
    const content = JSON.stringify([$storage.getData<{ userId: string }>('appLoginInfo')?.userId, param])
    const requestKey = keys.get(content) ?? crypto.randomUUID()
    keys.set(content, requestKey)
    const answer = await send({ ...param, requestKey } as never)
    keys.delete(content)
    return answer
  }
  return Object.assign(sendOnce as unknown as Send, send)
}
