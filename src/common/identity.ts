import { now } from './clock'
import { addDays, formatDate, toDate } from './dates'
import { narrow } from './numbers'

// Rules about persons: phone numbers, identity cards, sex and age.

/** A mobile number as the forms ask for it: eleven digits without a country prefix. */
export const isMobile = (text: string) => /^1[3-9]\d{9}$/.test(text)

/** The digits of a mobile number, however it was typed or pasted: the servers know no blanks and no country prefix. */
export const plainPhone = (text: string) =>
  narrow(text)
    .replace(/\D/g, '')
    .replace(/^0{0,2}86(?=1\d{10}$)/, '')

/** A mobile number that may carry the country prefix. */
export const $isTelephone = (text: string) => /^(\+?0?86-?)?1[3-9]\d{9}$/.test(text)

/** An identity number as records have it, however it was typed or pasted: without blanks, and with a large X. Who keeps or seeks one goes by this. */
export const plainIdCard = (text: string) => narrow(text).replace(/[\s-]/g, '').toUpperCase()

const PROVINCES = /^(1[1-5]|2[1-3]|3[1-7]|4[1-6]|5[0-4]|6[1-5]|71|81|82|91)/

const LONGEST_LIFE = 130

/** Whether somebody who lives may have been born on a day "yyyy-MM-dd". The phone that asks may be a day behind. */
export function isBirthday(day: string) {
  const date = toDate(day)
  return formatDate(date, 'yyyy-MM-dd') === day && date <= addDays(now(), 1) && Number(day.slice(0, 4)) >= Number(formatDate(now(), 'yyyy')) - LONGEST_LIFE
}

/** Whether an 18-digit identity number is one that can exist: province, birth date and check digit. */
export function IdentityCodeValid(number: string) {
  if (!/^\d{17}[\dXx]$/.test(number) || !PROVINCES.test(number) || !isBirthday(birthdayIn(number))) return false
  const sum = [...number].reduce((total, digit, index) => total + (/x/i.test(digit) ? 10 : Number(digit)) * (2 ** (17 - index) % 11), 0)
  return sum % 11 === 1
}

/** Whether a text has the form of an identity card number; its date and check character may be wrong. */
export const isIdCardForm = (text: string) => /^(\d{15}|\d{17}[\dXx])$/.test(text)

/** Whether an identity number can exist, be it one of the 15 digits of old. */
export const isIdCard = (text: string) => IdentityCodeValid(text) || (/^\d{15}$/.test(text) && PROVINCES.test(text) && isBirthday(birthdayIn(text)))

export type Sex = '1' | '2'

/** The birth date in an identity number of 15 or 18 characters. */
function birthdayIn(number: string) {
  const day = number.length === 15 ? `${Number(number.slice(6, 8)) < 14 ? '20' : '19'}${number.slice(6, 12)}` : number.slice(6, 14)
  return `${day.slice(0, 4)}-${day.slice(4, 6)}-${day.slice(6)}`
}

/** How many years, months and days somebody has lived. */
function lifeSince(birthday: string, today: Date) {
  const born = toDate(birthday)
  const [[bornYear, bornMonth, bornDay], [year, month, day]] = [born, today].map(date => formatDate(date, 'yyyy-M-d').split('-').map(Number))
  const months = (year - bornYear) * 12 + month - bornMonth - (day < bornDay ? 1 : 0)
  return { years: Math.max(Math.floor(months / 12), 0), months: months % 12, days: Math.floor((today.getTime() - born.getTime()) / 86_400_000) }
}

/** What an identity number of 15 or 18 characters tells of its holder. */
export function $getIdCardInfo(number: string, today = now()) {
  const birthday = birthdayIn(number)
  const sexDigit = Number(number.charAt(number.length === 15 ? 14 : 16))
  return { birthday, sex: (sexDigit % 2 ? '1' : '2') as Sex, age: lifeSince(birthday, today).years }
}

/** How far a number of years may be off that was noted at some time: people count them in two ways, and records grow old. */
const [COUNTED_MORE, GROWN_OLDER] = [2, 10]

/** Whether an identity number may be somebody's, by the sex and the birth date, or at least the age, that are known of them. */
export function fitsNumber(number: string, known: { sex?: string; birthday?: string; age?: string }) {
  const { sex, birthday, age } = $getIdCardInfo(number)
  const since = age - Number(known.age || age)
  const isSameAge = known.birthday ? known.birthday === birthday : !(since < -COUNTED_MORE || since > GROWN_OLDER)
  return (!known.sex || known.sex === sex) && isSameAge
}

/** What records tell of somebody's age: a birth date, the number that holds it, or whole years. */
export interface Aged {
  idCard?: string | null
  birthday?: string | null
  age?: string | number | null
}

const bornOn = ({ idCard, birthday }: Aged) => (idCard && isIdCard(idCard) ? birthdayIn(idCard) : birthday)

/** Somebody's age in whole years, as text; empty when nobody knows it. */
export function yearsOf(person: Aged, today = now()) {
  const birthday = bornOn(person)
  return String((birthday ? lifeSince(birthday, today).years : person.age) ?? '')
}

/** Whose months matter, in years. */
const SMALL = 3

/** An age as doctors write it: in days for the first month, then in months, and in years from the third birthday on. Empty when nobody knows it. */
export function ageText(person: Aged, today = now()) {
  const birthday = bornOn(person)
  if (!birthday) return wordsOf(String(person.age ?? ''))
  const { years, months, days } = lifeSince(birthday, today)
  if (years >= SMALL) return `${years}岁`
  if (years > 0) return `${years}岁${months ? `${months}个月` : ''}`
  return months > 0 ? `${months}个月` : `${Math.max(days, 1)}天`
}

/** Whole years say too little of a small child: whoever knew the birth date has written words. */
function wordsOf(age: string) {
  if (!age || Number.isNaN(Number(age))) return age
  return Number(age) < 0 ? '' : Number(age) < 1 ? '不满1岁' : `${age}岁`
}

/** An age for a record that others keep: whole years as a bare number, and words for small children. */
export const ageToTell = (person: Aged) => ageText(person).replace(/^(\d+)岁$/, '$1')

export const sexText = (sex?: string | number | null, unknown = '未知') => ({ '1': '男', '2': '女' })[String(sex)] ?? unknown

interface PatientFields {
  patientName?: string
  patientSex?: string
  patientAge?: string | number
  patientIdcard?: string
}

/** Somebody's sex and age, as they stand beside a name. A number tells them better than the record, and who isn't known to be a man is no woman. */
export function sexAndAge(person: Aged & { sex?: string | number | null }) {
  const { sex } = person.idCard && isIdCard(person.idCard) ? $getIdCardInfo(person.idCard) : person
  return [sexText(sex, ''), ageText(person)].filter(Boolean).join('　')
}

/** The patient of a consultation or a prescription in one line: name, sex and age. */
export const patientText = ({ patientName, patientSex: sex, patientAge: age, patientIdcard: idCard }: PatientFields) =>
  [patientName, sexAndAge({ sex, age, idCard })].filter(Boolean).join('　')

/** Keeps so many characters at each end of a text; those between become stars. */
export const desensitization = (text = '', head: number, tail: number) => text.slice(0, head) + '*'.repeat(Math.max(0, text.length - head - tail)) + text.slice(-tail)

/** The first six and last four characters of an identity number. */
export const $hideCard = (number: string) => number.replace(/^(.{6})\d+(.{4})$/, '$1******$2')
