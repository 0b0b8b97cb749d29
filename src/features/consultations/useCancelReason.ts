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
    /** Why a patient can't pay any more; nothing unless somebody has ended the order, the family perhaps on another phone. */
    async endOf(order: ConsultOrder) {
      const { cancelReason = '' } = order
      if (!isCancelled(order)) return undefined
      if (cancelReason.startsWith('BUYER_')) return '订单已取消'
      if (!/^(DOCTOR_|医生)/.test(cancelReason)) return undefined
      await reasons.doctor.choices()
      return `医生取消了接诊：${reasonOf(order)}`
    },
  }
}
