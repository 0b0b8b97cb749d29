/*
 * Declares the requests for medication plans, the reminders made from them and the appraisals of
 * drugs. Each constant ties an endpoint to what it takes and what it answers. Reading goes through
 * plain post, while adding, changing and removing go through the helpers that actsOn makes for
 * 'plans'.
 */
import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { Rewriting } from '@/common/agreed'
import type { MedicationPlan, NewPlan, NotifyAppraise, ReminderMessage } from './records'

const { postOnce, postChange, postRemoval } = actsOn('plans')

/**
 * The type doesn't tell whose id is meant: removing a plan and removing an appraisal both take it,
 * so a mix-up compiles.
 */
interface One {
  id: string
}

/**
 * The answer may be null as well as an empty list, so callers have to allow for both.
 */
export const queryUserDrugNotifySetList = post<One, MedicationPlan[] | null>(base.queryUserDrugNotifySetList, 'userId')
export const getUserSelfDrugNotifySet = post<One, MedicationPlan>(base.getUserSelfDrugNotifySet, 'userId')
/**
 * Answers null, so the id of the new plan doesn't come back from this call.
 */
export const addUserSelfDrugNotifySet = postOnce<NewPlan, null>(base.addUserSelfDrugNotifySet, 'userId')
/** Replaces a plan: what is missing goes. */
export const modifyUserSelfDrugNotifySet = postChange<NewPlan & One & Rewriting, null>(base.modifyUserSelfDrugNotifySet, 'userId')
export const enableUserSelfDrugNotifySet = postChange<One, null>(base.enableUserSelfDrugNotifySet, 'userId')
export const disableUserSelfDrugNotifySet = postChange<One, null>(base.disableUserSelfDrugNotifySet, 'userId')
export const deleteUserSelfDrugNotifySet = postRemoval<One>(base.deleteUserSelfDrugNotifySet, 'userId')

/** The reminders of today and tomorrow, and what is still open from yesterday. */
export const queryUserSelfDrugNotifyList = post<One, ReminderMessage[]>(base.queryUserSelfDrugNotifyList, 'userId')
/** The dose was taken. */
export const comfirmDrugNotify = postChange<One, null>(base.comfirmDrugNotify)

export const queryNotifyAppraiseList = post<One, NotifyAppraise[] | null>(base.queryNotifyAppraiseList, 'userId')
export const editNotifyAppraise = postOnce<Pick<NotifyAppraise, 'feel' | 'explain' | 'ae'> & { /** Of the plan. */ setingId: string }, null>(base.editNotifyAppraise)
export const deleteNotifyAppraise = postRemoval<One>(base.deleteNotifyAppraise, 'userId')
