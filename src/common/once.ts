import { md5 } from 'js-md5'
import { $storage } from './storage'

/**
 * Sends what must not be done twice. It goes out under a key that it keeps until an answer says that it is done. When the
 * answer is lost and the user tries again, also after a reload, the same request has the same key, and the server gives its
 * first answer.
 */
export function once<Send extends (param: never) => Promise<unknown>>(name: string, send: Send): Send {
  async function sendOnce(param: object) {
    const userId = $storage.getData<{ userId: string }>('appLoginInfo')?.userId
    const request = `once-${md5(JSON.stringify([name, userId, param]))}`
    const requestKey = sessionStorage.getItem(request) ?? crypto.randomUUID()
    sessionStorage.setItem(request, requestKey)
    const answer = await send({ ...param, requestKey } as never)
    sessionStorage.removeItem(request)
    return answer
  }
  return Object.assign(sendOnce as unknown as Send, send)
}
