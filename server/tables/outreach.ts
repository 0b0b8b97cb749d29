import type { DoctorArticle, DoctorDynamic, DoctorSend } from '@/features/outreach/records'

// What doctors write to their patients.

/** An article with its text, and whom and which drugs it recommends. */
export type StoredArticle = DoctorArticle & { content: string; doctorIds: string[]; drugIds: string[] }

export const doctorArticles: StoredArticle[] = []
/** The newest first. */
export const dynamics: DoctorDynamic[] = []
/** The newest first. */
export const doctorSends: DoctorSend[] = []
