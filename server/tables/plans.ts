import type { DoseTimeLine, MedicationPlan, NotifyAppraise, ReminderDrugLine, ReminderMessage } from '@/features/plans/records'

/** One drug at one time. */
export interface Dose extends ReminderMessage {
  notifyDay: string
  notifyDatetime: string
  notifyDrugInstDtlRespList: ReminderDrugLine[]
  /** The day on which its user said so. */
  takenOn?: string
}

/** A medication plan with the user who made it. Whom it is for is known by the id alone: they may change their name. */
export interface StoredPlan extends Omit<MedicationPlan, 'drugNotifySetDtlRespList' | 'dateStatus' | 'appraiseCnt' | 'drugPatientName' | 'drugPatientIdcard' | 'drugPatientPhone'> {
  userId: string
  /** Each with its place in the day, by which its doses are known, whatever becomes of their time. */
  lines: (DoseTimeLine & { place: number })[]
  appraisals: NotifyAppraise[]
  past: {
    /** Since when the plan stands as it does: a time that had passed by then is no dose, apart from those that were due already. */
    until: string
    due: string[]
    /** As they were then: the doses that were taken, and those still open when the plan changed on the day after. */
    doses: Dose[]
  }
}

/** The newest first. */
export const plans: StoredPlan[] = []
/** The doses of which the user was told, each with its time. */
export const told = new Set<string>()
