import type { DoctorArticle, DoctorDynamic, DoctorSend } from '@/features/outreach/records'

// What doctors write to their patients.

export const doctorArticles: DoctorArticle[] = []
/** The newest first. */
export const dynamics: DoctorDynamic[] = []
export const doctorSends: DoctorSend[] = []
