// How orders of all kinds stand, and what can be done with them now.
//
// A new kind joins with two tables in its feature. In `records.ts` each state says what it is: its words, its tone, and the answer
// to whatever app and server ask of it; where more than the state decides what an order waits for, `waitsFor` beside the table says
// so to pages, buttons, notices and /dev. In `orderSteps.ts` it says which steps are open. The kind's list then draws `OrderCard`s,
// its page an `OrderHead` above and `OrderSteps` below, and `useOrderSteps` does what is tapped.

/** Somebody has to act before it goes on; it goes its way; it is done; nothing comes of it any more. Each has one colour everywhere. */
export type Tone = 'due' | 'running' | 'done' | 'over'
export const toneColors: Record<Tone, string> = { due: 'var(--amber)', running: 'var(--blue)', done: 'var(--main)', over: 'var(--muted)' }

export interface OrderState {
  text: string
  tone: Tone
  /** What else is under way, such as a refund. */
  aside?: string
}

/** What each state of a kind is. A new one answers every question before anything compiles. */
export type StateTable<State extends string, Question extends string, More = object> = Record<State, Pick<OrderState, 'text' | 'tone'> & Record<Question, boolean> & More>

/**
 * Makes the questions about the orders of a kind out of its table, each with the states of which it holds. Nothing holds of a state
 * that only a newer server knows.
 */
export const asking =
  <State extends string, Facts, Field extends string>(table: Record<State, Facts>, field: Field) =>
  (holds: (facts: Facts) => boolean) => {
    const states = (Object.keys(table) as State[]).filter(state => holds(table[state]))
    return Object.assign((order: { [Name in Field]?: State }) => states.includes(order[field]!), { states })
  }

/** The steps of a state by what their buttons say, the likeliest last: always open, or for certain orders alone. */
export type StepRules<Order, Step extends string> = Partial<Record<Step, true | ((order: Order) => unknown)>>

export const openSteps = <Order, Step extends string>(order: Order, rules: StepRules<Order, Step> = {}) =>
  (Object.entries(rules) as [Step, true | ((order: Order) => unknown)][]).flatMap(([step, rule]) => (rule === true || rule(order) ? [step] : []))

/** Whoever fetches the drugs of an order comes in vain as long as something else is lacking, such as a prescription. */
export const notReady: OrderState = { text: '待备货', tone: 'due' }
/** What was paid ahead is had once its pharmacist has sold it. */
export const notSold: OrderState = { text: '待销售确认', tone: 'due' }

/** Its drugs are fetched at a pharmacy. */
export const isPickUp = ({ deliveryType }: { deliveryType?: string }) => deliveryType === 'SELF_RAISE'
export const deliveryText = (order: { deliveryType?: string }) => (isPickUp(order) ? '门店自提' : '送货邮寄')
