import { timeStamp } from '@/common/dates'
import type { OrderCheckAdvice, OrderedCheck } from '@/features/consultations/records'
import { newId } from '../../tables/ids'
import { personOf, type Person } from '../../tables/people'
import { gone, refuse } from '../../wiring/answer'
import { consultations, doctorIn, runningOrderOf } from './orders'
import { handOver } from './steps'

// The checks and tests that doctors order in a consultation, the newest first.

const kinds = {
  check: { name: '检查', type: 'IHOSP_ORDER_SVC_DIAG_CHECK' },
  test: { name: '检验', type: 'IHOSP_ORDER_SVC_DIAG_EXAM' },
} as const
type Kind = keyof typeof kinds

const sheets: { orderId: string; kind: Kind; sheet: OrderCheckAdvice }[] = []

export function addSheet(orderId: string, kind: Kind, dtlList: OrderedCheck[], createDate = timeStamp()) {
  const sheet = { id: String(newId()), createDate, dtlList }
  sheets.unshift({ orderId, kind, sheet })
  return sheet
}

/** An item as the patient reads it in the chat: of what, how, and the doctor's word beside it. */
function told({ checkItemName, subCheckItemName, checkMethodName, remarks }: OrderedCheck) {
  const how = [subCheckItemName, checkMethodName].filter(Boolean).join('，')
  return `${checkItemName}${how && `（${how}）`}${remarks ? `，备注：${remarks}` : ''}`
}

/** Whoever treats the patient orders, as long as the consultation runs. */
export function orderChecks(caller: Person, orderId: string, kind: Kind, dtlList: OrderedCheck[]) {
  const { name, type } = kinds[kind]
  const order = runningOrderOf(caller, orderId, `开具${name}`)
  if (!dtlList.length) refuse(`请先选择${name}项目`)
  const { id } = addSheet(orderId, kind, dtlList)
  const items = dtlList.map(({ checkItemName }) => checkItemName).join('、')
  handOver(
    order,
    caller,
    { type, content: { txt: `医生为您开具了${name}单：${dtlList.map(told).join('；')}`, dataId: orderId } },
    {
      msgTitle: `${name}单`,
      msgContent: `${personOf(doctorIn(order, caller))?.userName}医生为${order.userName}开具了${name}单：${items}`,
      sceneId: 'IHOSP_ORDER_SVC_CHECK',
      dataId: id,
      paramData: JSON.stringify({ checkType: name }),
    },
  )
}

/** What was ordered in a consultation, for those whom it concerns. */
export function sheetsOf(caller: Person, orderId: string, kind: Kind) {
  consultations.find(caller, orderId)
  return sheets.filter(found => found.orderId === orderId && found.kind === kind).map(({ sheet }) => sheet)
}

export function sheetFor(caller: Person, id: string, kind: Kind) {
  const found = sheets.find(({ sheet, ...about }) => sheet.id === id && about.kind === kind) ?? gone(`${kinds[kind].name}单不存在`)
  consultations.find(caller, found.orderId)
  return found.sheet
}
