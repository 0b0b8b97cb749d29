import type { ReminderMessage } from '@/features/plans/records'

/** The reminders of each user, by user id, for the days around the one on which they are read. */
export const reminders = new Map<string, () => ReminderMessage[]>()
