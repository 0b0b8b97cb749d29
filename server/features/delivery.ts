import { getSenderOrderSumByUserId } from '@/features/account/api'
import * as api from '@/features/delivery/api'
import { deliveries } from '../tables/delivery'
import { answer, pageOf } from '../wiring/answer'
import { paging, text } from '../wiring/fields'

const openStates = ['ORDER_WAIT_DEAL', 'ORDER_WAIT_SELLER_SEND_GOODS', 'ORDER_WAIT_BUYER_CONFIRM_GOODS']

answer(api.queryDrugOrderListBySender, { hisFlag: text, state: text, keyword: text, ...paging }, ({ hisFlag, state, keyword, ...query }, { id }) => {
  const rows = deliveries.filter(
    order =>
      order.senderId === id &&
      (!state || order.state === state) &&
      (!hisFlag || openStates.includes(order.state) === (hisFlag === '0')) &&
      [order.id, order.patientName, order.telephone].some(text => text.includes(keyword)),
  )
  return pageOf(rows, query)
})

answer(getSenderOrderSumByUserId, (_, { id }) => ({ senderOrderSum: deliveries.filter(({ senderId }) => senderId === id).length }))
