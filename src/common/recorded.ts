import { isSet } from './records'

// Servers differ in how they write the same: null where they have nothing to tell, a code or an id as a number, a number as text.
// The app reads each in the form that its name asks for; endpoints that declare another don't compile.

/** Codes, ids and phone numbers are texts in all records. A room's number is one. */
const texts = {
  names: ['id', 'state', 'status'],
  endings: ['Id', 'Ids', 'phone', 'Phone', 'Flag', 'Status', 'Type', 'Code', 'sex', 'Sex', 'Fun', 'Level', 'Rules', 'firstOrder', 'insuranced', 'argVal'],
  beginnings: ['is', 'if', 'can', 'has'],
} as const
const TEXTS = new RegExp(`^(${texts.names.join('|')})$|(${texts.endings.join('|')})$|^(${texts.beginnings.join('|')})[A-Z]`)
const NUMBERS = /RoomId$/

/** What is counted is added up: "1" and "2" are no 12. */
const counts = ['count', 'Count', 'Cnt', 'drugNum', 'limitNum', 'LimitNum'] as const
const COUNTS = new RegExp(`(${counts.join('|')})$`)
const TRUTHS = /^((otc|prescription)Flag|isShow)$/

/** Puts an answer in the words of the app's records, before anybody compares or adds them. */
export function asRecorded(data: unknown) {
  if (typeof data !== 'object' || !data) return
  const record = data as Record<string, unknown>
  for (const name in record) {
    const value = record[name]
    if (value === null) record[name] = undefined
    else if (typeof value === 'object') asRecorded(value)
    else if (TRUTHS.test(name)) record[name] = value === true || isSet(value)
    else if (typeof value === 'string' && COUNTS.test(name) && value && !Number.isNaN(Number(value))) record[name] = Number(value)
    else if (typeof value === 'number' && TEXTS.test(name) && !NUMBERS.test(name)) record[name] = String(value)
  }
}

type Lettered<Name> = Name extends `${(typeof texts.beginnings)[number]}${infer Rest}` ? (Rest extends Uncapitalize<Rest> ? never : Name) : never
type IsText<Name> = Name extends `${string}RoomId`
  ? false
  : Name extends (typeof texts.names)[number] | `${string}${(typeof texts.endings)[number]}` | Lettered<Name>
    ? true
    : false
type IsCount<Name> = Name extends `${string}${(typeof counts)[number]}` ? true : false

type Has<Value, Kind> = [Extract<Value, Kind>] extends [never] ? false : true
type IsWrong<Name, Value> = Has<Value, number> extends true ? IsText<Name> : Has<Exclude<Value, ''>, string> extends true ? IsCount<Name> : false

/** The fields of an answer that are declared in a form which they never have. Trees are looked at down to a depth of six. */
export type Misdeclared<Answer, Depth extends 0[] = []> = Depth['length'] extends 6
  ? never
  : Answer extends readonly (infer Item)[]
    ? Misdeclared<Item, [...Depth, 0]>
    : Answer extends object
      ? { [Name in keyof Answer & string]-?: IsWrong<Name, Answer[Name]> extends true ? Name : Misdeclared<Answer[Name], [...Depth, 0]> }[keyof Answer & string]
      : never
