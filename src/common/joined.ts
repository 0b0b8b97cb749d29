import type { UploadedFile } from './records'

// Two have written in one record: what each of them left alone follows the other.

export const copy = <T>(words: T): T => JSON.parse(JSON.stringify(words))
/** Blanks at the ends of a text are nobody's words: few servers keep them. */
const meant = (words: unknown) => JSON.stringify(words, (_, part: unknown) => (typeof part === 'string' ? part.trim() : part))
export const isSame = (one: unknown, other: unknown) => meant(one) === meant(other)
const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && !!value && !Array.isArray(value)
const arePictures = (value: unknown): value is UploadedFile[] => Array.isArray(value) && value.every(item => isRecord(item) && 'realAccessUrl' in item)

/** The user's pictures, with those that others have added since. */
function withAdded(own: UploadedFile[], now: UploadedFile[], before: UploadedFile[]) {
  const known = [...own, ...before]
  return [...own, ...now.filter(found => !known.some(({ attachId, realAccessUrl }) => attachId === found.attachId || realAccessUrl === found.realAccessUrl))]
}

/** By what a drug, a group or a plain value of a list is known; nothing where its content is all there is of it. */
const keyOf = (item: unknown) => (isRecord(item) ? (item.drugId ?? item.dimDrugId ?? item.id) : item)

/** The user's list, in which others have added, changed and taken out what the user has left alone. */
function joinedLists(own: unknown[], now: unknown[], before: unknown[]) {
  const find = (list: unknown[], item: unknown) => list.find(other => keyOf(other) === keyOf(item))
  const stays = own.filter(item => find(now, item) !== undefined || !isSame(item, find(before, item)))
  const added = now.filter(item => find(before, item) === undefined && find(own, item) === undefined)
  return [...stays.map(item => joined(item, find(now, item) ?? item, find(before, item) ?? item)), ...added]
}

/** What the user has written, and beside it what is known now of all that the user has left alone. */
export function joined<T>(own: T, now: T, before: T): T {
  if (isSame(own, before)) return now === undefined ? now : copy(now)
  if (arePictures(own) && arePictures(now) && arePictures(before)) return withAdded(own, now, before) as T
  const lists = [own, now, before]
  if (lists.every(Array.isArray) && lists.flat().every(item => keyOf(item) !== undefined)) return joinedLists(own as unknown[], now as unknown[], before as unknown[]) as T
  if (!isRecord(own) || !isRecord(now) || !isRecord(before)) return own
  const names = [...new Set([...Object.keys(own), ...Object.keys(now)])]
  return Object.fromEntries(names.map(name => [name, joined(own[name], now[name], before[name])])) as T
}
