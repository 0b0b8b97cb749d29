import { useStateText } from '@/components/useOrderState'
import { useDict } from '@/components/useDict'
import { endedBy, OWN_WORDS, stateOf } from './orderSteps'
import type { DrugAdviceOrder, PickupPresc } from './records'

/** How an advice and the order that it became stand, for whoever reads them: in the dictionaries' words. */
export function useAdviceState() {
  const textOf = useStateText('diagDrugOrderStatusDict')
  const reasons = useDict('dIAG_DRUG_BUYER_CANCEL_REASON')

  return {
    stateOf: (order: DrugAdviceOrder, pickup?: PickupPresc) => stateOf(order, textOf(order.orderStatus), pickup),
    /** Why nothing came of it: the patient's reason, the doctor, or the time that was up. */
    endOf(order: DrugAdviceOrder) {
      const { orderStatus, cancelReason, cancelReasonRemark } = order
      if (orderStatus !== 'DIAG_DRUG_ORDER_CLOSE') return ''
      if (!cancelReason) return endedBy(order)
      return reasons.label(cancelReason) + (cancelReason === OWN_WORDS && cancelReasonRemark ? `（${cancelReasonRemark}）` : '')
    },
  }
}
