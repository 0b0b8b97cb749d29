import type { Refund, RefundState } from './records'

// How a refund is told of.

/** The shop pays again until the money has arrived. */
const FAILED = '退款未能到账，商家将重新退款'

/** How a refund stands, to whom looks at it. */
export const refundStateText = (state: RefundState, contacts: string) =>
  ({
    WAIT_AUDIT: '退款申请已提交，请等待商家审核',
    AUDITED: '退款申请已审核通过，请等待退款到账',
    REJECTED: `退款申请已被驳回，如有疑问请咨询药师(${contacts})`,
    CANCELLED: '已取消',
    SUCCESS: '退款已成功到账，请注意查收',
    FAIL: `${FAILED}，如有疑问请咨询药师(${contacts})`,
  })[state]

export interface ProgressEntry {
  name: string
  time: string
  /** The step is reached. */
  idea: boolean
}

const APPROVED = '您的退款申请已审核通过，请注意核实退款到账'
/** What the last step says once it is reached. */
const outcomes: Partial<Record<RefundState, string>> = { SUCCESS: APPROVED, REJECTED: '您的退款申请已被驳回，具体信息请查看审核留言！', FAIL: FAILED }

/** The three steps of a refund. Its history comes with the newest entry first; a later one holds over those before it. */
export function refundSteps(histories: Refund['refundRequestHistories'] = []): ProgressEntry[] {
  const steps = ['您的退款已提交', '商家已收到您的取消申请，等待审核', APPROVED].map(name => ({ name, time: '', idea: false }))
  for (const { refundRequestState: state, createTime: time } of histories.toReversed()) {
    const name = outcomes[state]
    if (state === 'WAIT_AUDIT') Object.assign(steps[0], { time, idea: true })
    if (state === 'WAIT_AUDIT' || state === 'AUDITED') Object.assign(steps[1], { time, idea: true })
    // Whoever asks again, or is paid again, waits for this step anew.
    Object.assign(steps[2], name ? { name, time, idea: true } : { name: APPROVED, time: '', idea: false })
  }
  return steps
}
