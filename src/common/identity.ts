import { formatDate } from './dates'

// Rules about persons: phone numbers, identity cards, sex and age.

/** A mobile number as the forms ask for it: eleven digits without a country prefix. */
export const isMobile = (text: string) => /^1[3-9]\d{9}$/.test(text)

/** The digits of a mobile number, however it was typed or pasted: the servers know no blanks and no country prefix. */
export const plainPhone = (text: string) => text.replace(/\D/g, '').replace(/^0{0,2}86(?=1\d{10}$)/, '')

/** A mobile number that may carry the country prefix. */
export const $isTelephone = (text: string) => /^(\+?0?86-?)?1[3-9]\d{9}$/.test(text)

const PROVINCES = /^(1[1-5]|2[1-3]|3[1-7]|4[1-6]|5[0-4]|6[1-5]|71|81|82|91)/

/** Whether an 18-digit identity number is one that can exist: province, calendar date and check digit. */
export function IdentityCodeValid(number: string) {
  if (!/^\d{17}[\dXx]$/.test(number) || !PROVINCES.test(number)) return false
  const [year, month, day] = [number.slice(6, 10), number.slice(10, 12), number.slice(12, 14)].map(Number)
  const date = new Date(year, month - 1, day)
  if (date.getFullYear() !== year || date.getMonth() !== month - 1 || date.getDate() !== day) return false
  const sum = [...number].reduce((total, digit, index) => total + (/x/i.test(digit) ? 10 : Number(digit)) * (2 ** (17 - index) % 11), 0)
  return sum % 11 === 1
}

/** Whether a text has the form of an identity card number; its date and check character may be wrong. */
export const isIdCardForm = (text: string) => /^(\d{15}|\d{17}[\dXx])$/.test(text)

/** The same for a number of 18 characters, whose date must be one that a calendar may have. */
export const isFullIdCardForm = (text: string) => /^[1-9]\d{5}(18|19|20)\d{2}(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/.test(text)

export type Sex = '1' | '2'

/** What an identity number of 15 or 18 characters tells of its holder. */
export function $getIdCardInfo(number: string, today = new Date()) {
  const short = number.length === 15
  const year = short ? `${Number(number.slice(6, 8)) < 14 ? '20' : '19'}${number.slice(6, 8)}` : number.slice(6, 10)
  const rest = short ? number.slice(8, 12) : number.slice(10, 14)
  const sexDigit = Number(number.charAt(short ? 14 : 16))
  const hadBirthday = rest <= formatDate(today, 'MMdd')
  return {
    birthday: `${year}-${rest.slice(0, 2)}-${rest.slice(2)}`,
    sex: (sexDigit % 2 ? '1' : '2') as Sex,
    age: today.getFullYear() - Number(year) - (hadBirthday ? 0 : 1),
  }
}

export const sexText = (sex?: string | number | null, unknown = '未知') => ({ '1': '男', '2': '女' })[String(sex)] ?? unknown

/** Keeps so many characters at each end of a text; those between become stars. */
export const desensitization = (text = '', head: number, tail: number) => text.slice(0, head) + '*'.repeat(Math.max(0, text.length - head - tail)) + text.slice(-tail)

/** The first six and last four characters of an identity number. */
export const $hideCard = (number: string) => number.replace(/^(.{6})\d+(.{4})$/, '$1******$2')
