import type { OrderState, Tone } from '@/common/orders'
import type { Group } from '@/store/dict'
import { useDict } from './useDict'

/** How orders of a kind stand: in the words of a dictionary, and the tones of the kind's table. */
export function useOrderState<Status extends string>(dictionary: Parameters<typeof useDict>[0], tones: Record<Status, Tone>, group?: Group) {
  const { label } = useDict(dictionary, group)
  return (status: Status): OrderState => ({ text: label(status), tone: tones[status] ?? 'over' })
}
