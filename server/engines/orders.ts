import { timeStamp } from '@/common/dates'
import type { Person } from '../tables/people'
import { gone, refuse } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { guarded } from '../wiring/guard'
import { answeredWhile, changes } from '../wiring/once'

interface Step<State, Role> {
  /** Who takes it in the app; nobody where the chain or a partner does. */
  by?: Role[]
  from: State[]
  /** Some steps change no state. */
  to?: State
}

interface Deadline<Order> {
  name: string
  /** When it is over, as a time stamp; nothing where this order may wait. */
  at: (order: Order) => string | undefined
  then: (order: Order) => unknown
}

export type Moves = Record<string, () => unknown>

interface Outside<Order, State extends string> {
  deadlines?: Partial<Record<State, Deadline<Order>>>
  /** What the chain and its partners may do with an order now. */
  moves?: (order: Order) => Moves
  /** What they wait for. */
  lacks?: (order: Order) => string | false | undefined
  /** The order in a line. */
  describe: (order: Order) => string
}

/**
 * The orders of one kind: whom they concern, which steps lead from state to state and who may take them, what becomes of them
 * in time, and on /dev what happens to them outside of the app.
 */
export class OrderKind<Order extends { id: string }, Field extends keyof Order, Role extends string, Name extends string> {
  /** The newest first. */
  readonly all: Order[] = []
  private outside: Outside<Order, Order[Field] & string> = { describe: ({ id }) => id }

  /** `field` is where an order has its state. */
  constructor(
    private readonly name: string,
    private readonly field: Field,
    private readonly roles: Record<Role, (person: Person, order: Order) => boolean>,
    /** An order that was cancelled counts as never made. */
    private readonly steps: Record<Name | 'cancel', Step<Order[Field], NoInfer<Role>>>,
    /** Lets phones know that an order is there, or has moved on. */
    private readonly show: (order: Order) => unknown = () => {},
  ) {
    setInterval(() => this.all.forEach(order => this.current(order)), 1000).unref()
  }

  /** While nobody but its buyer knows of an order, a corrected one takes its place. */
  add(order: Order, isKnown = true) {
    this.all.unshift(order)
    answeredWhile(
      () => order[this.field],
      isKnown ? undefined : () => this.remove(order),
      () => order[this.field] !== this.steps.cancel.to,
    )
    this.show(order)
    return order
  }

  private remove(order: Order) {
    this.all.splice(this.all.indexOf(order), 1)
    this.show(order)
  }

  /** The orders that concern somebody, in one of these roles or in any. */
  of(person: Person, ...as: Role[]) {
    return this.all.filter(order => this.concerns(person, order, as.length ? as : undefined)).map(order => this.current(order))
  }

  /** An order, for those whom it concerns; for a step, for those who may take it. */
  find(person: Person, id: string, step?: Name | 'cancel') {
    const order = this.all.find(order => order.id === id)
    if (!order || !this.concerns(person, order)) return gone(`${this.name}不存在`)
    return !step || this.concerns(person, order, this.steps[step].by ?? []) ? this.current(order) : refuse('您无权处理该订单')
  }

  /** Moves an order on, if its state allows this step. */
  take(step: Name | 'cancel', order: Order) {
    const { from, to } = this.steps[step]
    if (!from.includes(order[this.field])) refuse(`${this.name}状态已变更，请刷新后重试`)
    changes(order)
    if (to) order[this.field] = to
    this.show(order)
  }

  /** Watches over the time, and offers on /dev what happens outside of the app. */
  watch(outside: typeof this.outside) {
    this.outside = outside
    devSection(this.name, () =>
      this.all.flatMap(order => {
        const [moves, lacks] = [this.movesOf(order), outside.lacks?.(order)]
        return lacks || Object.keys(moves).length ? [{ text: `${outside.describe(order)}　${lacks || ''}`, moves }] : []
      }),
    )
  }

  movesOf(order: Order): Moves {
    const { moves, lacks } = this.outside
    const deadline = this.deadlineOf(order)
    return { ...(!lacks?.(order) && moves?.(order)), ...(deadline && { [deadline.name]: () => deadline.then(order) }) }
  }

  private concerns(person: Person, order: Order, as = Object.keys(this.roles) as Role[]) {
    return as.some(role => this.roles[role](person, order))
  }

  private deadlineOf(order: Order) {
    const deadline = this.outside.deadlines?.[order[this.field] as Order[Field] & string]
    const at = deadline?.at(order)
    return deadline && at ? { ...deadline, isOver: at <= timeStamp() } : undefined
  }

  /** The order as it is now: time is judged every second, and when somebody looks. */
  private current(order: Order) {
    const deadline = this.deadlineOf(order)
    if (deadline?.isOver)
      void guarded(
        () => deadline.then(order),
        () => {},
      )
    return order
  }
}
