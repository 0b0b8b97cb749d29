/** An amount to the fen. Some servers write it as text. */
export const yuan = (amount: number | string) => Number(amount).toFixed(2)
