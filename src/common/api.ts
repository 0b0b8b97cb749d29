import { once } from './once'

// An endpoint is declared once and typed; the app calls it, the local server answers it.

/** How a call is wrapped and judged; see request.ts. */
export type Via = '$request' | '$$request' | '$mkbsRequest' | 'request' | 'fullUrlRequest'

export interface Endpoint<Param, Result> {
  (param: Param): Promise<Result>
  address: string
  method: string
  via: Via
}

type Transport = (endpoint: Pick<Endpoint<never, never>, 'address' | 'method' | 'via'>, param: unknown) => Promise<unknown>

let transport: Transport = () => Promise.reject(new Error('No transport yet'))
export const setTransport = (carry: Transport) => void (transport = carry)

const declare =
  (method: string) =>
  <Param, Result>(address: string, via: Via = '$request'): Endpoint<Param, Result> => {
    const target = { address, method, via }
    return Object.assign((param: Param) => transport(target, param) as Promise<Result>, target)
  }

export const post = declare('POST')
export const get = declare('GET')
export const put = declare('PUT')
export const del = declare('DELETE')

/** For what must not be done twice, such as an order: see once.ts. */
export const postOnce = <Param, Result>(address: string, via?: Via): Endpoint<Param, Result> => once(post<Param, Result>(address, via))
