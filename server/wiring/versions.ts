import { isDeepStrictEqual } from 'node:util'
import { FIRST_VERSION, OUTDATED, type Versioned } from '@/common/agreed'
import { refuse } from './refusal'

/**
 * Writes into a record that several people write. Words that rest on an older version would wipe out unseen what others wrote
 * since, and are refused; a save that names no version is taken as it is. The same words once more, as after a lost answer, are
 * no change.
 */
export function rewrite<T extends Versioned>(record: T, words: Partial<T>, readVersion = '') {
  if (Object.entries(words).every(([name, text]) => isDeepStrictEqual(record[name as keyof T], text))) return record
  return Object.assign(record, words, nextVersion(record, readVersion))
}

/** Refuses what rests on an older version of a record. */
export function checkVersion({ version = FIRST_VERSION }: Versioned, readVersion = '', what = '内容', step = '保存') {
  if (readVersion && readVersion !== version) refuse(`${what}刚刚被更新过，请对照后再${step}`, Number(OUTDATED))
}

/** The version that a save gives to a record, unless its words rest on an older one. */
export function nextVersion(record: Versioned, readVersion?: string): Required<Versioned> {
  const { version = FIRST_VERSION } = record
  checkVersion(record, readVersion)
  return { version: String(Number(version) + 1) }
}

/**
 * Some of many, by their ids: what somebody has ticked and unticked since `former` was read counts, and what others changed stays.
 * Without `former` the choice is all there is.
 */
export function rechosen(now: string[], chosen: string[], former = now) {
  const [ticked, read] = [new Set(chosen), new Set(former)]
  return new Set([...now.filter(id => ticked.has(id) || !read.has(id)), ...chosen.filter(id => !read.has(id))])
}
