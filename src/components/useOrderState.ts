import type { OrderState } from '@/common/orders'
import type { Group } from '@/store/dict'
import { useDict } from './useDict'

/** How orders of a kind stand: in the words of a dictionary, and as the kind's table has it. A state that both lack is unknown, whatever its code may look like. */
export function useOrderState<Status extends string>(dictionary: Parameters<typeof useDict>[0], table: Record<Status, OrderState>, group?: Group) {
  const { label, known } = useDict(dictionary, group)
  return (status?: Status): OrderState => {
    const { text, tone }: OrderState = table[status!] ?? { text: known.value ? '状态未知' : '', tone: 'over' }
    return { text: label(status) || text, tone }
  }
}
