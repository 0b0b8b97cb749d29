import { isMobile, plainPhone } from './identity'
import { initialsOf } from './initials'

// What people type to find something among names, numbers and drugs. Blanks, width and case make no difference.

const plain = (text: string) =>
  text
    .normalize('NFKC')
    .toLowerCase()
    .replace(/[\s·-]/g, '')

type Text = string | null | undefined

/** Whether one of these texts holds what was typed, or begins words with these initials. An empty box is no filter. */
export function finds(typed: string, ...texts: Text[]) {
  const word = plain(typed)
  if (!word) return !typed.trim()
  const isInitials = /^[a-z]{2,}\w*$/.test(word)
  return texts.some(text => !!text && (plain(text).includes(word) || (isInitials && plain(initialsOf(text)).includes(word))))
}

/** Whether it is one of these texts as a whole, for those who may find only what they know already. */
export const isExactly = (typed: string, ...texts: Text[]) => texts.some(text => !!text && plain(text) === plain(typed))

/** What a search box asks for: a telephone number as the records have it, however it was pasted. */
export const askedFor = (typed: string) => (isMobile(plainPhone(typed)) ? plainPhone(typed) : typed.trim())
