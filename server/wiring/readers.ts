import { appendFileSync, existsSync, readFileSync, writeFileSync } from 'node:fs'
import { readJson } from '@/platform/socket'
import { refuse } from './refusal'

// Who may read a file follows from what it belongs to: whoever is told of it by a record or a message that they may read, may
// read it, too, and nobody else. What a stranger is told is everybody's.

export const FOLDER = `${process.env.DATA ?? '.data'}/files`
const ANYBODY = 'anybody'
const IDS = /[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}/g

/** Lies beside the file, and outlives the server as it does. */
const listFor = (id: string) => `${FOLDER}/${id}.readers`

export const beginReaders = (id: string) => writeFileSync(listFor(id), '')

const readersOf = (id: string) => (existsSync(listFor(id)) ? readFileSync(listFor(id), 'utf8').split('\n') : [])

export const isEverybodys = (id: string) => readersOf(id).includes(ANYBODY)
export const mayRead = (id: string, userId = ANYBODY) => readersOf(id).some(reader => reader === userId || reader === ANYBODY)

const filesIn = (text: string) => [...new Set(text.match(IDS))].filter(id => existsSync(listFor(id)))

/** Sees what goes out to somebody. */
export function tellOfFiles(text: string, userId = ANYBODY) {
  for (const id of filesIn(text)) if (!mayRead(id, userId)) appendFileSync(listFor(id), `${userId}\n`)
}

/** A record that travels as text within another may spell its letters in another way. */
const spelledOut = (_name: string, value: unknown) => (typeof value === 'string' && value.includes('\\') ? (readJson(value) ?? value) : value)

/** Sees what somebody sends: a file that is not theirs to read can't be made theirs by naming it. */
export function checkFiles(sent: unknown, userId?: string) {
  if (filesIn(JSON.stringify(sent, spelledOut) ?? '').some(id => !mayRead(id, userId))) refuse('文件不存在，请重新上传')
}
