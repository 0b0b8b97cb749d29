// What people type is text: "ALT<ULN，继续服药；若ALT>3倍ULN" loses nothing. Some fields hold that or what an editor wrote, and only
// what can be an editor's is markup there.

const elements =
  'a|abbr|acronym|address|area|article|aside|audio|b|bdi|bdo|big|blockquote|body|br|button|canvas|caption|center|cite|code|col|colgroup|dd|del|details|dfn|div|dl|dt|em|embed|fieldset|figcaption|figure|font|footer|form|frame|frameset|g|h[1-6]|head|header|hr|html|i|iframe|img|input|ins|kbd|label|legend|li|link|main|map|mark|menu|meta|nav|nobr|noscript|object|ol|optgroup|option|p|param|path|picture|pre|q|s|samp|script|section|select|small|source|span|strike|strong|style|sub|summary|sup|svg|table|tbody|td|template|textarea|tfoot|th|thead|time|title|tr|tt|u|ul|video|wbr'
const value = `"[^"]*"|'[^']*'|[^\\s"'<>]+`
/** "P<S and T>" is no line through a text: elements of one letter have values with all that they say. */
const typed = '[a-z]\\s+[\\w-]+[\\s>]'
const tag = `</?(?!${typed})(?:${elements})(?:\\s+[\\w:-]+(?:=(?:${value}))?)*\\s*/?>`
/** What word processors leave behind. */
const remains = '<[!?][^<>]*>|</?[a-z]\\w*:[a-z][^<>]*>'

const MARKUP = new RegExp(`${tag}|${remains}`, 'gi')
const SIGNS = new RegExp(`(${MARKUP.source}|&#?\\w+;)|[<&]`, 'gi')

export const hasMarkup = (text: string) => text.search(MARKUP) >= 0

/** A text as a browser has to read it to show all that was typed. */
export const toMarkup = (text: string) => text.replace(SIGNS, (sign, markup) => markup ?? (sign === '<' ? '&lt;' : '&amp;'))

/** The words alone. */
export const plainText = (text = '') => new DOMParser().parseFromString(toMarkup(text), 'text/html').body.textContent ?? ''

/** The same where there is no browser, for a search. */
export const withoutTags = (text = '') => text.replace(MARKUP, '')
