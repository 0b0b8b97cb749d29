// How orders of all kinds stand, and what can be done with them now.
//
// A new kind joins with one table in its feature (`orderSteps.ts`): the tone of each state, and the steps that are open in it. Its
// list then draws `OrderCard`s, its page an `OrderHead` above and `OrderSteps` below, and `useOrderSteps` does what is tapped.

/** Somebody has to act before it goes on; it goes its way; it is done; nothing comes of it any more. Each has one colour everywhere. */
export type Tone = 'due' | 'running' | 'done' | 'over'
export const toneColors: Record<Tone, string> = { due: 'var(--amber)', running: 'var(--blue)', done: 'var(--main)', over: 'var(--muted)' }

export interface OrderState {
  text: string
  tone: Tone
  /** What else is under way, such as a refund. */
  aside?: string
}

/** The steps of a state by what their buttons say, the likeliest last: always open, or for certain orders alone. */
export type StepRules<Order, Step extends string> = Partial<Record<Step, true | ((order: Order) => unknown)>>

export const openSteps = <Order, Step extends string>(order: Order, rules: StepRules<Order, Step> = {}) =>
  (Object.entries(rules) as [Step, true | ((order: Order) => unknown)][]).flatMap(([step, rule]) => (rule === true || rule(order) ? [step] : []))

/** Its drugs are fetched at a pharmacy. */
export const isPickUp = ({ deliveryType }: { deliveryType?: string }) => deliveryType === 'SELF_RAISE'
export const deliveryText = (order: { deliveryType?: string }) => (isPickUp(order) ? '门店自提' : '送货邮寄')
