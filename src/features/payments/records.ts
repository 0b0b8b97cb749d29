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
