/** What the server prepares for the payment app. */
export interface PayParams {
  payMstId: string
  appId: string
  partnerid: string
  prepayid: string
  packageStr: string
  nonceStr: string
  timeStamp: string
  appPaySign: string
}

/** The same from the online shop's own server. */
export interface MallPayParams extends Pick<PayParams, 'appId' | 'nonceStr' | 'timeStamp'> {
  partnerId: string
  prepayId: string
  packageValue: string
  sign: string
}

export interface PayResult {
  payStatus: 'PAY_SUCCESS' | (string & {})
}

/** What an order asks to be paid, in yuan. */
export interface Bill {
  amount: number
  /** The price before a discount. */
  usual?: number
  /** What of it is freight. */
  postage?: number
  /** What is bought, in a line. */
  title?: string
  /** Who is treated. */
  patientName?: string
  /** Until when it can be paid, in ms; an order without a limit has none. */
  until?: number
  /** Why it can't be paid any more, where it isn't for the time. */
  ended?: string
}

/** A button that leads on. */
interface Way {
  text: string
  open: () => unknown
}

/** What came of a payment, and where that leads. */
export interface Outcome extends Pick<Bill, 'amount' | 'patientName' | 'until' | 'ended'> {
  paid: boolean
  next: Way & {
    /** After so many seconds it leads on by itself. */
    after?: number
  }
  other?: Way
}
