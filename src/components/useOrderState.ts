import type { OrderState, Tone } from '@/common/orders'
import type { DictName } from '@/store/dict'
import { useDict } from './useDict'

/** How orders of a kind stand: in the words of a dictionary, and the tones of the kind's table. */
export function useOrderState<Status extends string>(dictionary: DictName, tones: Record<Status, Tone>) {
  const { label } = useDict(dictionary)
  return (status: Status): OrderState => ({ text: label(status), tone: tones[status] ?? 'over' })
}
