import type { UploadedFile } from './records'

// Two have written in one record: what each of them left alone follows the other. Every field is one answer, and so is every item of
// a list that has a name of its own. What makes sense only whole, such as a dose with its unit, the days of a week or an address, is
// one value and never put together from two.

export const copy = <T>(words: T): T => (words === undefined ? words : JSON.parse(JSON.stringify(words)))
/** Blanks at the ends of a text are nobody's words: few servers keep them. */
const meant = (words: unknown) => JSON.stringify(words, (_, part: unknown) => (typeof part === 'string' ? part.trim() : part))
export const isSame = (one: unknown, other: unknown) => meant(one) === meant(other)

/**
 * By what a picture, a drug or a group of a list is known; nothing where its content is all there is of it. A picture that was
 * just uploaded may have only one of its names in common with the record's.
 */
function namesOf(item: unknown) {
  const { attachId, realAccessUrl, drugId, dimDrugId, id } = (item ?? {}) as Partial<UploadedFile & Record<'drugId' | 'dimDrugId' | 'id', string>>
  return [attachId, realAccessUrl, drugId ?? dimDrugId ?? id].filter(Boolean)
}
const find = (list: unknown[], item: unknown) => list.find(other => namesOf(other).some(name => namesOf(item).includes(name)))

/** The user's list, in which others have added, changed and taken out what the user has left alone. */
function joinedLists(own: unknown[], now: unknown[], before: unknown[]) {
  const stays = own.map(item => (isSame(item, find(before, item)) ? find(now, item) : item)).filter(item => item !== undefined)
  return [...stays, ...now.filter(item => find([...before, ...own], item) === undefined)]
}

function joinedAnswer(own: unknown, now: unknown, before: unknown) {
  if (isSame(own, before)) return copy(now)
  const lists = [own, now, before].filter(Array.isArray)
  return lists.length === 3 && lists.flat().every(item => namesOf(item).length) ? joinedLists(lists[0], lists[1], lists[2]) : own
}

/** What the user has written, and beside it what is known now of all that the user has left alone. */
export function joined<Words extends object>(own: Words, now: Words, before: Words): Words {
  const names = [...new Set([...Object.keys(own), ...Object.keys(now)])] as (keyof Words)[]
  return Object.fromEntries(names.map(name => [name, joinedAnswer(own[name], now[name], before[name])])) as Words
}
