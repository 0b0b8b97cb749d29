// Money is counted in fen, since sums of fractions are off. Servers write yuan, as numbers or as text.

/** An amount in fen. */
export const cents = (amount: number | string = 0) => Math.round(Number(amount) * 100)

/** An amount to the fen, as people read it: "12.50". */
export const yuan = (amount?: number | string) => (cents(amount) / 100).toFixed(2)

/** An amount as screens show it: "¥12.50". One that nobody has told is no ¥0.00. */
export const money = (amount: number | string = '') => (amount === '' || Number.isNaN(Number(amount)) ? '¥--' : `¥${yuan(amount)}`)

/** What so many of something cost together. A pack may have been opened. */
export const costOf = (price: number | string | undefined, count: number) => Math.round(cents(price) * count) / 100

/** What several amounts make together. */
export const sumOf = (...amounts: (number | string | undefined)[]) => amounts.reduce<number>((sum, amount) => sum + cents(amount), 0) / 100

/** What a buyer is to have read before the tap that orders: how many of what, and the whole sum. App and server write it alike. */
export const billText = (goods: [id: string, count: number][], sum: number) => [...goods.map(([id, count]) => `${id}*${count}`).sort(), yuan(sum)].join()
