import { formatDate, toDate } from '@/common/dates'

// Loaded before the local server: its clock begins at the hour that AT names, such as "23:50". Phones follow it.

const Real = Date
const ahead = toDate(`${formatDate(new Real(), 'yyyy-MM-dd')} ${process.env.AT}`).getTime() - Real.now()

globalThis.Date = class extends Real {
  constructor(...parts: [] | [string | number | Date]) {
    super(...(parts.length ? parts : [Real.now() + ahead]) as [number])
  }
  static now = () => Real.now() + ahead
} as DateConstructor
