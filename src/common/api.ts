import { formatAddress, type Query } from '@/platform/address'
import { GONE } from './agreed'
import { caller } from './caller'
import { once, type Subject } from './once'
import type { Misdeclared } from './recorded'
import { enterpriseId } from './settings'

// An endpoint is declared once and typed; the app calls it, the local server answers it. Parameters that its address names, as
// "/find/:orderId", travel there; all others in the query with GET and DELETE, and in the body with POST and PUT.

/** How a call is wrapped and judged; see request.ts. */
export type Via = '$request' | '$$request' | '$getRequest' | '$mkbsRequest' | 'request' | 'fullUrlRequest'

/** A server that has no rows may answer with nothing. */
type Told<Result> = Result extends unknown[] ? Result | null : Result

export interface Endpoint<Param, Result> {
  (param: Param): Promise<Told<Result>>
  address: string
  method: string
  via: Via
  /** It changes nothing, however often it is sent. */
  onlyReads: boolean
  /** Whose records it changes; see `actsOn`. */
  subject?: Subject
}

export const isInAddress = (method: string) => /^(GET|DELETE)$/i.test(method)

/** Where a call goes, and what it sends there. */
export function placed({ address, method }: Pick<Endpoint<never, never>, 'address' | 'method'>, param?: unknown) {
  if (!isInAddress(method) && !address.includes(':')) return { address, param }
  const rest: Query = { ...(param as Query) }
  const filled = address.replace(/([/=]):(\w+)/g, (_, sign, name) => {
    const value = rest[name]
    delete rest[name]
    return `${sign}${encodeURIComponent(String(value ?? ''))}`
  })
  return isInAddress(method) ? { address: formatAddress(filled, rest), param: {} } : { address: filled, param: rest }
}

/** What every call of the app says alike: an endpoint that wants it told names it, and no caller does. */
const own = { userId: () => caller().userId, enterpriseId: () => enterpriseId }
type Own = keyof typeof own
/** Marks what does something, though its name says that it only reads. */
const ACTS = 'acts'
type Trait = Via | Own | typeof ACTS
const isOwn = (trait: Trait): trait is Own => Object.hasOwn(own, trait)
const isVia = (trait: Trait): trait is Via => !isOwn(trait) && trait !== ACTS

/** How the servers name what changes nothing; see `ACTS`. */
export const isReading = (address: string) => /\/(query|get)\w*$/.test(address)

type Transport = (endpoint: Pick<Endpoint<never, never>, 'address' | 'method' | 'via' | 'onlyReads'>, param: unknown) => Promise<unknown>

let transport: Transport = () => Promise.reject(new Error('No transport yet'))
export const setTransport = (carry: Transport) => void (transport = carry)

/** An address, unless the answer's type is wrong about some fields. */
export type AddressOf<Result> = [Misdeclared<Result>] extends [never] ? string : { misdeclared: Misdeclared<Result> }

const declare =
  (method: string) =>
  <Param, Result>(address: AddressOf<Result>, ...traits: Trait[]): Endpoint<Param, Result> => {
    const wanted = traits.filter(isOwn)
    const target = { address: address as string, method, via: traits.find(isVia) ?? '$request', onlyReads: isReading(address as string) && !traits.includes(ACTS) }
    const told = (param: Param) => (wanted.length ? { ...param, ...Object.fromEntries(wanted.map(name => [name, own[name]()])) } : param)
    return Object.assign((param: Param) => transport(target, told(param)) as Promise<Told<Result>>, target)
  }

export const post = declare('POST')
export const get = declare('GET')
export const put = declare('PUT')
export const del = declare('DELETE')

/**
 * What users do with records of one subject, such as "wishes": placing, changing, taking back. `postOnce` and `putOnce` must not
 * be done twice; `postRecord` adds a record without an id and changes any other; `postChange` sets values. See once.ts. Of
 * `postRemoval` nothing is left but that it is gone, whoever did it: who tries again, because the answer was lost, finds it done.
 */
export function actsOn(subject: Subject) {
  const acting =
    (request: typeof post, isNew?: (param: unknown) => boolean) =>
    <Param, Result>(address: AddressOf<Result>, ...traits: Trait[]): Endpoint<Param, Result> => {
      const send = request<Param, Result>(address, ...traits)
      return Object.assign(once(subject, send.address, send, isNew), send, { subject, onlyReads: false })
    }
  function postRemoval<Param>(address: string, ...traits: Trait[]): Endpoint<Param, null> {
    const send = acting(post, () => false)<Param, null>(address, ...traits)
    const remove = (param: Param) =>
      send(param).catch((error: { code?: string }) => {
        if (error.code !== GONE) throw error
        return null
      })
    return Object.assign(remove, send)
  }
  return {
    postOnce: acting(post),
    putOnce: acting(put),
    postRecord: acting(post, param => !(param as { id?: string }).id),
    postChange: acting(post, () => false),
    postRemoval,
  }
}
