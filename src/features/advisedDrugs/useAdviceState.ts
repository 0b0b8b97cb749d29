import { useDict } from '@/components/useDict'
import { useOrderState } from '@/components/useOrderState'
import { endedBy, OWN_WORDS, stateOf } from './orderSteps'
import { adviceStates, isClosed, type DrugAdviceOrder } from './records'

/** How an advice and the order that it became stand, for whoever reads them: in the dictionaries' words. */
export function useAdviceState() {
  const usualOf = useOrderState('diagDrugOrderStatusDict', adviceStates)
  const reasons = useDict('dIAG_DRUG_BUYER_CANCEL_REASON')

  return {
    stateOf: (order: DrugAdviceOrder) => stateOf(order, usualOf(order.orderStatus)),
    /** Why nothing came of it: the patient's reason, the doctor, or the time that was up. */
    endOf(order: DrugAdviceOrder) {
      const { cancelReason, cancelReasonRemark } = order
      if (!isClosed(order)) return ''
      if (!cancelReason) return endedBy(order)
      return reasons.label(cancelReason) + (cancelReason === OWN_WORDS && cancelReasonRemark ? `（${cancelReasonRemark}）` : '')
    },
  }
}
