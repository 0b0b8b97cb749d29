import type { Refund, RefundState } from './records'

// How a refund is told of.

/** How a refund stands, to whom looks at it. */
export const refundStateText = (state: RefundState, contacts: string) =>
  ({
    WAIT_AUDIT: '退款申请已提交，请等待商家审核',
    AUDITED: '退款申请已审核通过，请等待退款到账',
    REJECTED: `退款申请已被驳回，如有疑问请咨询药师(${contacts})`,
    CANCELLED: '已取消',
    SUCCESS: '退款已成功到账，请注意查收',
    // The shop pays again until the money has arrived.
    FAIL: '退款申请已审核通过，请等待退款到账',
  })[state]

export interface ProgressEntry {
  name: string
  time: string
  /** The step is reached. */
  idea: boolean
}

const APPROVED = '您的退款申请已审核通过，请注意核实退款到账'
const outcomes: Partial<Record<RefundState, string>> = { AUDITED: APPROVED, SUCCESS: APPROVED, REJECTED: '您的退款申请已被驳回，具体信息请查看审核留言！' }
/** The steps that a state reaches. */
const reached: Partial<Record<RefundState, number[]>> = { WAIT_AUDIT: [0, 1], AUDITED: [1], REJECTED: [2], SUCCESS: [2] }

/** The three steps of a refund. Its history comes with the newest entry first; a later one holds over those before it. */
export function refundSteps(histories: Refund['refundRequestHistories'] = []): ProgressEntry[] {
  const steps = ['您的退款已提交', '商家已收到您的取消申请，等待审核', APPROVED].map(name => ({ name, time: '', idea: false }))
  for (const { refundRequestState: state, createTime: time } of histories.toReversed()) {
    for (const place of reached[state] ?? []) Object.assign(steps[place], { time, idea: true })
    steps[2].name = outcomes[state] ?? steps[2].name
  }
  return steps
}
