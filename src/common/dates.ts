export type DateLike = Date | string | number

const pad = (value: number, width: number) => String(value).padStart(width, '0')

/** Writes a date by a pattern such as "yyyy-MM-dd hh:mm:ss"; a single letter gives the number without a leading zero. */
export function formatDate(date: Date, pattern: string) {
  const parts: Record<string, number> = {
    M: date.getMonth() + 1,
    d: date.getDate(),
    h: date.getHours(),
    m: date.getMinutes(),
    s: date.getSeconds(),
    q: Math.floor(date.getMonth() / 3) + 1,
    S: date.getMilliseconds(),
  }
  return pattern.replace(/y+|M+|d+|h+|m+|s+|q|S/g, letters =>
    letters[0] === 'y' ? pad(date.getFullYear(), 4).slice(-letters.length) : pad(parts[letters[0]], letters.length),
  )
}

/** A moment as the servers write it, in local time: "yyyy-MM-dd hh:mm:ss". */
export const timeStamp = (date: Date | number = new Date()) => formatDate(new Date(date), 'yyyy-MM-dd hh:mm:ss')

/** Reads a date as the servers write it. */
export const toDate = (value: DateLike) => (typeof value === 'string' ? new Date(value.replace(/-/g, '/').replace('T', ' ')) : new Date(value))

/** A date for the screen; nothing for an empty value. */
export const dateFormat = (value?: DateLike | null, pattern = 'yyyy-MM-dd') => (value ? formatDate(toDate(value), pattern) : '')

export const addMinutes = (date: Date, minutes: number) => new Date(date.getTime() + minutes * 60_000)

export function addDays(date: Date, days: number) {
  const moved = new Date(date)
  moved.setDate(moved.getDate() + days)
  return moved
}

/** The time alone within a day of now, else the day, with the year after twelve weeks; nothing for an empty value. */
export function $calcDate(value?: DateLike | null, withTime = false, now: DateLike = new Date()) {
  if (!value) return ''
  const date = toDate(value)
  const seconds = Math.abs(toDate(now).getTime() - date.getTime()) / 1000
  if (seconds <= 86_400) return formatDate(date, 'hh:mm')
  return formatDate(date, (seconds <= 7_257_600 ? 'MM/dd' : 'yyyy/MM/dd') + (withTime ? ' hh:mm' : ''))
}

/** How long ago a Unix time (in seconds) lies, in words. */
export function formatTime(time: number | string, pattern = 'M月d日h时m分') {
  const date = new Date(Number(time) * 1000)
  const seconds = (Date.now() - date.getTime()) / 1000
  if (seconds < 30) return '刚刚'
  if (seconds < 3600) return `${Math.ceil(seconds / 60)}分钟前`
  if (seconds < 86_400) return `${Math.ceil(seconds / 3600)}小时前`
  if (seconds < 172_800) return '1天前'
  return formatDate(date, pattern)
}
