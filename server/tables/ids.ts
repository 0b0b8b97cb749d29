import { formatDate } from '@/common/dates'

// Phones remember ids through a restart of the server. The seeds have the same ones after every start; what comes about
// later has ids that were never given before.

let last = 0
export const newId = () => ++last
export const endSeeding = () => void (last = Date.now())

/** The number under which people know a record: "YY2027010100000123". Its end comes back after a day at the earliest. */
export const numberFrom = (letters: string, id: number) => `${letters}${formatDate(new Date(), 'yyyyMMdd')}${String(id).slice(-8).padStart(8, '0')}`
