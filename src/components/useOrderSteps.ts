import { useSubmit } from './useSubmit'

/** A button of an order. */
export interface OrderStep {
  text: string
  /** The likeliest one. */
  isMain: boolean
  /** It changes the order at once: no page and no question follows. */
  isFinal: boolean
  take: () => unknown
}

/** A step that changes an order. */
interface Change<Order> {
  /** Nothing happens without the user's yes. */
  ask?: (order: Order) => Promise<boolean>
  send: (order: Order) => unknown
  busyText?: string
  success?: string
  /** Follows once it is done, where the page does more than read the orders again. */
  then?: (order: Order) => unknown
}

interface Kind<Order, Step extends string> {
  /** The steps that are open now, by the kind's table. */
  open: (order: Order) => Step[]
  steps: Record<Step, ((order: Order) => unknown) | Change<Order>>
  /** Reads the orders again: after a failure too, since only the answer may have been lost. */
  reload: () => unknown
}

/** What takes something back stands first, and never looks like the thing to do. */
const takesBack = (step: string) => /^(取消|申请退款|结束|拒)/.test(step)

/** The buttons of each order of a page, and what they do. A second tap does nothing while a step runs. */
export function useOrderSteps<Order, Step extends string>({ open, steps, reload }: Kind<Order, Step>) {
  function changing({ ask, send, busyText, success, then = reload }: Change<Order>) {
    const submit = useSubmit(send, { busyText, success })
    let isTaken = false
    return async (order: Order) => {
      if (isTaken) return
      isTaken = true
      const isSure = !ask || (await ask(order))
      const isDone = isSure && (await submit(order))
      isTaken = false
      if (isSure) await (isDone ? then(order) : reload())
    }
  }
  const taken = new Map(
    Object.entries<((order: Order) => unknown) | Change<Order>>(steps).map(([step, does]) => [
      step,
      typeof does === 'function' ? { isFinal: false, take: does } : { isFinal: !does.ask, take: changing(does) },
    ]),
  )

  return (order: Order) => {
    const texts = open(order).toSorted((one, other) => Number(takesBack(other)) - Number(takesBack(one)))
    return texts.map((text, place): OrderStep => {
      const { isFinal, take } = taken.get(text)!
      return { text, isMain: place === texts.length - 1 && !takesBack(text), isFinal, take: () => take(order) }
    })
  }
}
