// The phone's key-value storage. It keeps texts, numbers, yes/no values and records as they are.
// A browser keeps texts only, so each value lies there as JSON.

/** The stored value; an empty text for a key that was never written. */
export function getStored(key: string): unknown {
  try {
    return JSON.parse(localStorage.getItem(key) ?? '""')
  } catch {
    return ''
  }
}

let isClosed = false
/** For a tab whose user has gone: what it still learns or writes doesn't come among the things of the next one. */
export const closeStorage = () => void (isClosed = true)

export const setStored = (key: string, value: unknown) => isClosed || localStorage.setItem(key, JSON.stringify(value))
export const removeStored = (key: string) => isClosed || localStorage.removeItem(key)
export const storedNames = () => Object.keys(localStorage)
/** Removes all that isn't to stay. */
export const clearStored = (stays: (key: string) => boolean) =>
  storedNames()
    .filter(key => !stays(key))
    .forEach(removeStored)

// What users have written waits on the phone until it is sent, also while the app is brought to a newer version. That one may know
// it under another name or in another shape: what it can't take over is shown to its writer, see common/formerWords.ts.

/**
 * One number for each place in which something of a person's is kept: the open pages, and the stores by their ids. Raise it with every
 * change of a name or a shape there. What forms hold lies with `pages` and `drafts`, and messages in `outgoing`.
 */
export const SHAPES = { pages: 1, drafts: 1, outgoing: 1, intakes: 1, awaited: 1, dutyHere: 1, remotePresc: 1, stocking: 1 }
/** A store that waits for its person. */
export type WaitingStore = Exclude<keyof typeof SHAPES, 'pages'>
/** What waits for its person, who may have to sign in again, lies under names that begin so. */
export const WAITING = 'waiting-'
export const FORMER = `${WAITING}former`

/** What its writer is still to be shown. */
export const formerWords = () => (getStored(FORMER) || []) as unknown[]
export const leaveWords = (words: unknown) => void setStored(FORMER, [...formerWords(), words])

// Files are too large for texts and lie beside them, each under its name.

const FILES = 'files'
const files = () => caches.open(FILES)
const placeOf = (name: string) => `/kept/${name}`

export const keepFile = async (name: string, file: File) => (await files()).put(placeOf(name), new Response(file))
export const keptFile = async (name: string) => (await (await files()).match(placeOf(name)))?.blob()
export const dropFile = async (name: string) => (await files()).delete(placeOf(name))
export const dropFiles = async () => caches.delete(FILES)
