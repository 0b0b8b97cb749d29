import type { PhotoWord } from '../searchWays'

/** What is looked for: a text, the code on a pack, or the code of a class. */
export interface Search {
  by: 'keyword' | 'barCode' | 'class'
  value: string
}

/** The words on a photo; from an address they come as text. */
export function photoWordsOf(textArr?: PhotoWord[] | string): PhotoWord[] {
  if (typeof textArr !== 'string') return textArr ?? []
  try {
    return photoWordsOf(JSON.parse(textArr))
  } catch {
    return []
  }
}

/** The largest word on a pack is usually the drug's name; of several the last. */
export const largestOf = (words: PhotoWord[]) => words.reduce((largest, word) => (word.size >= largest.size ? word : largest), { text: '', size: 0 }).text
