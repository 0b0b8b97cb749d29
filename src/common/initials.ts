/** The first character of each letter, in the order of pinyin. */
const BOUNDARIES = Object.entries({
  A: '阿',
  B: '八',
  C: '嚓',
  D: '哒',
  E: '妸',
  F: '发',
  G: '旮',
  H: '哈',
  J: '讥',
  K: '咔',
  L: '垃',
  M: '呣',
  N: '拏',
  O: '噢',
  P: '妑',
  Q: '七',
  R: '呥',
  S: '仨',
  T: '他',
  W: '屲',
  X: '夕',
  Y: '丫',
  Z: '帀',
}).reverse()
const byPinyin = new Intl.Collator('zh-CN')

/** Those that were looked up before: searches ask for the same ones again and again. */
const known = new Map<string, string | undefined>()

function initialOf(character: string) {
  if (!known.has(character)) {
    const isHan = /\p{Script=Han}/u.test(character)
    known.set(character, isHan ? BOUNDARIES.find(([, first]) => byPinyin.compare(character, first) >= 0)?.[0] : undefined)
  }
  return known.get(character)
}

/** A text by its initials in pinyin: "维生素D" is "WSSD". */
export const initialsOf = (text: string) => [...text].map(character => initialOf(character) ?? character.toUpperCase()).join('')
