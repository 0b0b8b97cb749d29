import type { DoseTimeLine, MedicationPlan, NotifyAppraise, ReminderDrugLine, ReminderMessage } from '@/features/plans/records'

/** One drug at one time. */
export interface Dose extends ReminderMessage {
  notifyDay: string
  notifyDatetime: string
  notifyDrugInstDtlRespList: ReminderDrugLine[]
}

/** A medication plan with the user who made it. */
export interface StoredPlan extends Omit<MedicationPlan, 'drugNotifySetDtlRespList' | 'dateStatus' | 'appraiseCnt' | 'drugPatientIdcard' | 'drugPatientPhone'> {
  userId: string
  lines: DoseTimeLine[]
  appraisals: NotifyAppraise[]
  past: {
    /** Since when the plan stands as it does: a time that had passed by then is no dose, apart from those that were due already. */
    until: string
    due: string[]
    /** The doses that were taken, as they were then. */
    taken: Dose[]
  }
}

/** The newest first. */
export const plans: StoredPlan[] = []
/** The doses of which the user was told, by the ids of their reminders. */
export const told = new Set<string>()
