/*
 * Hands out the drug sheets of consultations by order, by doctor or by sheet id, with the caller
 * checked first through orderFor or actsFor.
 */
import type { ConsultDrugAdvice } from '@/features/advice/records'
import { refuse } from '../wiring/answer'
import type { Person } from '../wiring/people'
import { actsFor, orderFor } from './consultOrders'

// The drugs that doctors advised in consultations, the newest sheet first.

export const drugAdvice: (ConsultDrugAdvice & { orderId: string })[] = []

export function drugAdviceOf(caller: Person, orderId: string) {
  orderFor(caller, orderId)
  return drugAdvice.filter(sheet => sheet.orderId === orderId)
}

export const drugAdviceBy = (caller: Person, doctorId: string) => (actsFor(caller, doctorId) ? drugAdvice.filter(sheet => sheet.doctorId === doctorId) : refuse('您无权查看该医生的用药建议'))

/**
 * The sheet comes before the check, since only its orderId tells which order the caller must have
 * to do with.
 */
export function drugSheetFor(caller: Person, id: string) {
  const found = drugAdvice.find(sheet => sheet.id === id) ?? refuse('用药建议不存在')
  orderFor(caller, found.orderId)
  return found
}
