import { formatDate } from '@/common/dates'

// A calendar has the days of the phone's own clock; everything else, such as a plan, has the chain's.

/** The day of a moment, as a calendar takes it. */
export const onCalendar = (moment: Date) => new Date(Number(formatDate(moment, 'yyyy')), Number(formatDate(moment, 'M')) - 1, Number(formatDate(moment, 'd')))

/** The day that was tapped on a calendar, as "yyyy-MM-dd". */
export const chosenDay = (day: Date) => [day.getFullYear(), day.getMonth() + 1, day.getDate()].map(part => String(part).padStart(2, '0')).join('-')
