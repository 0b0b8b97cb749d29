import { now } from './clock'

// Days and times as the chain's servers write them: in China's time, wherever the phone is.

export type DateLike = Date | string | number

const DAY = 86_400_000
/** China is eight hours ahead of UTC all year round. */
const ZONE = DAY / 3
/** A moment whose UTC parts are those of China's time. */
const inChina = (date: Date) => new Date(date.getTime() + ZONE)

const pad = (value: number, width: number) => String(value).padStart(width, '0')

/** Writes a date by a pattern such as "yyyy-MM-dd hh:mm:ss"; a single letter gives the number without a leading zero. */
export function formatDate(date: Date, pattern: string) {
  const there = inChina(date)
  const parts: Record<string, number> = {
    M: there.getUTCMonth() + 1,
    d: there.getUTCDate(),
    h: there.getUTCHours(),
    m: there.getUTCMinutes(),
    s: there.getUTCSeconds(),
    q: Math.floor(there.getUTCMonth() / 3) + 1,
    S: there.getUTCMilliseconds(),
  }
  return pattern.replace(/y+|M+|d+|h+|m+|s+|q|S/g, letters => (letters[0] === 'y' ? pad(there.getUTCFullYear(), 4).slice(-letters.length) : pad(parts[letters[0]], letters.length)))
}

/** A moment as the servers write it: "yyyy-MM-dd hh:mm:ss". */
export const timeStamp = (date: Date | number = now()) => formatDate(new Date(date), 'yyyy-MM-dd hh:mm:ss')

/** Reads a date as the servers write it. */
export function toDate(value: DateLike) {
  if (typeof value !== 'string') return new Date(value)
  const [, year, month, day, hour = '0', minute = '0', second = '0'] = /^(\d{4})[-/](\d\d?)[-/](\d\d?)(?:[T ](\d\d?):(\d\d?)(?::(\d\d?))?(?:[.:]\d+)?)?$/.exec(value) ?? []
  const two = (part: string) => part.padStart(2, '0')
  return new Date(year ? `${year}-${two(month)}-${two(day)}T${[hour, minute, second].map(two).join(':')}+08:00` : value)
}

/** A date for the screen; nothing for an empty value. */
export const dateFormat = (value?: DateLike | null, pattern = 'yyyy-MM-dd') => (value ? formatDate(toDate(value), pattern) : '')

export const addMinutes = (date: Date, minutes: number) => new Date(date.getTime() + minutes * 60_000)

export const addDays = (date: Date, days: number) => new Date(date.getTime() + days * DAY)

/** The midnight with which the day of a moment began. */
export const startOfDay = (date: Date) => new Date(Math.floor((date.getTime() + ZONE) / DAY) * DAY - ZONE)
/** How many midnights lie between two moments. */
export const daysBetween = (first: Date, last: Date) => (startOfDay(last).getTime() - startOfDay(first).getTime()) / DAY
/** From 1 for Monday to 7 for Sunday. */
export const weekdayOf = (date: Date) => inChina(date).getUTCDay() || 7

/** The time alone within a day of now, else the day, with the year after twelve weeks; nothing for an empty value. */
export function $calcDate(value?: DateLike | null, withTime = false, from: DateLike = now()) {
  if (!value) return ''
  const date = toDate(value)
  const seconds = Math.abs(toDate(from).getTime() - date.getTime()) / 1000
  if (seconds <= 86_400) return formatDate(date, 'hh:mm')
  return formatDate(date, (seconds <= 7_257_600 ? 'MM/dd' : 'yyyy/MM/dd') + (withTime ? ' hh:mm' : ''))
}

/** How long ago a Unix time (in seconds) lies, in words. */
export function formatTime(time: number | string, pattern = 'M月d日h时m分') {
  const date = new Date(Number(time) * 1000)
  const seconds = (now().getTime() - date.getTime()) / 1000
  if (seconds < 30) return '刚刚'
  if (seconds < 3600) return `${Math.ceil(seconds / 60)}分钟前`
  if (seconds < 86_400) return `${Math.ceil(seconds / 3600)}小时前`
  if (seconds < 172_800) return '1天前'
  return formatDate(date, pattern)
}
