// Numbers as people type them, whatever their keyboard makes of digits, comma and point.

/** Which numbers make sense for something: what lies beyond was mistyped. */
export interface Range {
  least?: number
  most: number
  /** How many digits may follow the point. */
  decimals?: number
}

/** In kilograms, centimetres, yuan, degrees, and of whatever is counted. */
export const ranges = {
  weight: { least: 0.3, most: 400, decimals: 2 },
  height: { least: 20, most: 260, decimals: 1 },
  money: { most: 999_999, decimals: 2 },
  temperature: { least: -90, most: 60, decimals: 1 },
  count: { most: 999, decimals: 0 },
} satisfies Record<string, Range>

const LARGE = /^[片粒袋支丸瓶贴滴喷g]$/
/** Nobody takes hundreds of tablets, or of grams: those were milligrams. Of units there may be millions. */
export const doseRange = (unit = ''): Range => ({ most: LARGE.test(unit) ? 200 : 10_000_000, decimals: 4 })

/** Digits, letters and signs as wide as Chinese ones, in their usual form. */
export const narrow = (text: string) => text.replace(/[！-～]/g, sign => String.fromCharCode(sign.charCodeAt(0) - 0xfee0))

/** A comma before three digits may part thousands: 1,200 is 1200 to some and 1.2 to others. */
const THOUSANDS = /^-?[1-9]\d{0,2},\d{3}$/

/** The number that a text says: "0,5", "0。5" and "０．５" are 0.5. Nothing where it says none, or two. */
export function readNumber(text: string) {
  const written = narrow(text).trim().replace('−', '-')
  const number = written.replace(/[,。｡]/, '.')
  return /^-?(\d+\.?\d*|\.\d+)$/.test(number) && !THOUSANDS.test(written) ? Number(number) : undefined
}

/** Why a number can't be meant; nothing where it can. */
export function objectionTo(number: number | undefined, { least = 0, most, decimals = 0 }: Range) {
  if (number === undefined) return decimals ? '只能填写数字和小数点' : '只能填写整数'
  if (number < least) return `不能小于${least}`
  if (number > most) return `不能大于${most}`
  if (Number(number.toFixed(decimals)) === number) return ''
  return decimals ? `最多${decimals}位小数` : '只能填写整数'
}
