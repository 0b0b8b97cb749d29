import type { OrderState, Tone } from '@/common/orders'
import type { Group } from '@/store/dict'
import { useDict } from './useDict'

/** What a dictionary calls a state. One that it lacks is unknown, whatever its code may look like. */
export function useStateText(...dictionary: Parameters<typeof useDict>) {
  const { label, known } = useDict(...dictionary)
  return (status?: string) => label(status) || (known.value ? '状态未知' : '')
}

/** How orders of a kind stand: in the words of a dictionary, and the tones of the kind's table. */
export function useOrderState<Status extends string>(dictionary: Parameters<typeof useDict>[0], tones: Record<Status, Tone>, group?: Group) {
  const textOf = useStateText(dictionary, group)
  return (status: Status): OrderState => ({ text: textOf(status), tone: tones[status] ?? 'over' })
}
