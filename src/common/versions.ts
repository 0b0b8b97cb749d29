// Records that several people write. Each save gives one another version, and names the version that its words rest on, so that
// nobody wipes out what others wrote meanwhile. A server that counts no versions takes every save.

export interface Versioned {
  version?: string
}

/** What a save tells beside its words. */
export interface Rewriting {
  readVersion?: string
}

/** A record has it until somebody saves it anew, and so does one that isn't there yet. */
export const FIRST_VERSION = '0'
/** The code by which a server refuses words that rest on an older version. */
export const OUTDATED = '409'
