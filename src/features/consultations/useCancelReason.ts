import { useDict } from '@/components/useDict'
import { isCancelled, openReasons, type ConsultOrder } from './records'

/** Tells why an order was cancelled, in the words of whichever side did it. */
export function useCancelReason() {
  const reasons = { patient: useDict('normalCancelRs'), doctor: useDict('doctorCancelRs') }

  function reasonOf({ cancelReason = '', cancelReasonRemark }: ConsultOrder) {
    const label = reasons[cancelReason.startsWith('DOCTOR_') ? 'doctor' : 'patient'].label(cancelReason)
    return openReasons.includes(cancelReason) && cancelReasonRemark ? `${cancelReasonRemark}（${label}）` : label
  }

  return {
    reasonOf,
    /** For a patient who still wants to pay; nothing unless the doctor ended the order. */
    async declinedFor(order: ConsultOrder) {
      if (!isCancelled(order) || !/^(DOCTOR_|医生)/.test(order.cancelReason ?? '')) return undefined
      await reasons.doctor.choices()
      return `医生取消了接诊：${reasonOf(order)}`
    },
  }
}
