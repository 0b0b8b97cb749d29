import type { Endpoint } from '@/common/api'
import { buildEnvelope, type Param } from '@/common/envelope'
import { loginByLoginPwd } from '@/features/signin/api'

/** Calls the server as one of its accounts, for the steps of people whose phones a test doesn't show. */
export async function signedClient(server: string, mobilePhone: string) {
  let cookie = ''
  async function call<P, R>({ address, method }: Endpoint<P, R>, param: P): Promise<R> {
    const reply = await fetch(server + address, { method, headers: { cookie }, body: JSON.stringify(buildEnvelope(param as Param)) })
    cookie ||= reply.headers.get('set-cookie')?.split(';')[0] ?? ''
    const { resultCode, resultMessage, data } = await reply.json()
    if (resultCode) throw new Error(resultMessage)
    return data
  }
  await call(loginByLoginPwd, { appId: 'NORMAL', mobilePhone, loginPwd: '123456', openId: '' })
  return call
}
