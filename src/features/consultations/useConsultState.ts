import { useOrderState } from '@/components/useOrderState'
import { consultStates } from './records'

/** How a consultation order stands, for whoever reads it. */
export const useConsultState = () => useOrderState('dtpOrderStatusNet', consultStates)
