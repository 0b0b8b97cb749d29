import { isIdCard, isMobile, plainIdCard } from '@/common/identity'
import { doseRange, objectionTo, type Range, ranges } from '@/common/numbers'
import type { Flag } from '@/common/records'
import { readJson } from '@/platform/socket'
import { refuse } from './refusal'

// What an answer takes from a request: the fields that are the caller's to say, each with a reader that refuses values of
// another type. Whatever else was sent stays outside. The app leaves out empty texts and zeros, so that a missing text is
// an empty one and a missing count is none.

export type Reader<T> = (value: unknown, name?: string) => T
export type Fields = Record<string, Reader<unknown>>
export type Read<F> = { [Name in keyof F]: F[Name] extends Reader<infer T> ? T : never }

const malformed = (name = '') => refuse(`请求格式错误 ${name}`.trim())
const isMissing = (value: unknown) => value === undefined || value === null || value === ''

/** A reader that takes only some of another's values, and says which. */
export function suited<T>(read: Reader<T>, suits: (value: T) => boolean, otherwise: string): Reader<T> {
  return (value, name) => {
    const found = read(value, name)
    return suits(found) ? found : refuse(otherwise)
  }
}

export const textUpTo =
  (longest: number): Reader<string> =>
  (value, name) => {
    if (isMissing(value)) return ''
    if (typeof value !== 'string') return malformed(name)
    return value.length > longest && [...value].length > longest ? refuse(`内容过长，请不要超过${longest}个字`) : value
  }
export const text = textUpTo(2000)
/** A text that says something. */
export const filled = suited(text, words => !!words.trim(), '请填写完整')
export const mobile = suited(text, isMobile, '请输入正确的手机号')
/** In the one form in which numbers are kept and looked for: ...002x and ...002X are one person. */
export const idNumber: Reader<string> = (value, name) => plainIdCard(text(value, name))
export const idCard = suited(idNumber, isIdCard, '请输入正确的身份证号')

/** A number from 0 up, such as a price or a size. In an address it is text, and so are sums of money that must be exact. */
export const amount: Reader<number> = (value, name) => {
  if (isMissing(value)) return 0
  const found = typeof value === 'string' && /^\d{1,15}(\.\d+)?$/.test(value) ? Number(value) : value
  return typeof found === 'number' && found >= 0 && found < Infinity ? found : malformed(name)
}
export const count = suited(amount, Number.isSafeInteger, '请求格式错误')

/** An amount that makes sense; 0 says that there is none. */
const within =
  (label: string, range: Range): Reader<number> =>
  (value, name) => {
    const found = amount(value, name)
    const objection = found && objectionTo(found, range)
    return objection ? refuse(`${label}${objection}`) : found
  }
export const weight = within('体重', ranges.weight)
export const height = within('身高', ranges.height)
export const money = within('金额', ranges.money)
/** How many of something are wanted: one at least. */
export const quantity = suited(within('数量', ranges.count), wanted => wanted > 0, '请填写数量')

export const oneOf =
  <const Values extends (string | number)[]>(...values: Values): Reader<Values[number]> =>
  (value, name) =>
    values.includes(value as Values[number]) ? (value as Values[number]) : malformed(name)
/** One of a table's keys. */
export const keyOf = <Key extends string>(table: Record<Key, unknown>) => oneOf(...(Object.keys(table) as Key[]))
export const flag: Reader<Flag> = (value, name) => (isMissing(value) ? '0' : oneOf('1', '0')(value, name))

export const optional =
  <T>(read: Reader<T>): Reader<T | undefined> =>
  (value, name) =>
    isMissing(value) ? undefined : read(value, name)

export const record =
  <F extends Fields>(fields: F): Reader<Read<F>> =>
  (value, name) => {
    if (typeof value !== 'object' || !value) return malformed(name)
    const found = Object.entries(fields).map(([field, read]) => [field, read((value as Record<string, unknown>)[field], field)])
    return Object.fromEntries(found.filter(([, content]) => content !== undefined)) as Read<F>
  }

/** A drug that says how it is taken. Its dose may still be missing, but never be one that nobody takes. */
export const usageRecord = <F extends Fields & Record<'dosage' | 'dosageUnit', Reader<unknown>>>(fields: F) =>
  suited(
    record(fields),
    ({ dosage = '', dosageUnit }: { dosage?: unknown; dosageUnit?: unknown }) =>
      dosage === '' || (/^\d*\.?\d+$/.test(String(dosage)) && !objectionTo(Number(dosage), doseRange(String(dosageUnit)))),
    '用药剂量有误，请核对',
  )

export const listOf =
  <T>(read: Reader<T>, longest = 100): Reader<T[]> =>
  (value, name) => {
    if (isMissing(value)) return []
    return Array.isArray(value) && value.length <= longest ? value.map(item => read(item, name)) : malformed(name)
  }

/** A value that travels as JSON text. */
export const json =
  <T>(read: Reader<T>, longest = 20_000): Reader<T> =>
  (value, name) =>
    read(readJson(textUpTo(longest)(value, name)), name)

/** Which page of a list is asked for; see `pageOf`. */
export const paging = { pageNo: optional(count), pageSize: optional(count) }
