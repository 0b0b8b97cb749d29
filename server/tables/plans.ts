import type { DoseTimeLine, MedicationPlan, NotifyAppraise } from '@/features/plans/records'

/** A medication plan with the user who made it. */
export interface StoredPlan extends Omit<MedicationPlan, 'drugNotifySetDtlRespList' | 'dateStatus' | 'appraiseCnt' | 'drugPatientIdcard' | 'drugPatientPhone'> {
  userId: string
  lines: DoseTimeLine[]
  appraisals: NotifyAppraise[]
}

/** The newest first. */
export const plans: StoredPlan[] = []
/** The doses that were taken, and those of which the user was told; by the ids of their reminders. */
export const taken = new Set<string>()
export const told = new Set<string>()
