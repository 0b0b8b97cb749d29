/*
 * Checks how stored rows, consultation lines and partner lines become the bodies that screens
 * show, and how far a partner consultation has come. Small builders wrap the part under test in
 * the layers of JSON text that the readers unpack. Unreadable input must give undefined or an
 * empty list, never an exception.
 */
import { expect, test } from 'vitest'
import type { ChatMessage, MessageBody } from '@/platform/chat/records'
import { partnerState, partnerBody, storedBody, storedRow, taskBody, type PartnerLine } from './records'

const stored = (message: object) => ({ msgJson: JSON.stringify([message]), fromUserId: '1', nick: '王秀兰', sendTime: '2026-01-01 08:00:00' })
/**
 * A card is JSON text within JSON text, hence encoded twice.
 */
const custom = (data: object) => stored({ MsgType: 'TIMCustomElem', MsgContent: { Data: JSON.stringify(data) } })

// Each body goes through `storedRow` and back. Text that looks like JSON must stay text; a card
// with `txt` keeps it as it is, while one without has its fields folded into `txt` as JSON and
// unfolded again.
test('a stored message shows what was sent', () => {
  const bodies: MessageBody[] = [
    { type: 'TEXT', content: '{"no": "card"}' },
    { type: 'IHOSP_ORDER_SVC_DIAG_CHECK', content: { txt: '眼底照相', dataId: 'o1' } },
    { type: 'IHOSP_HEALTH_RECORD_SEND', content: { bussContent: { patientName: '王秀兰' }, dataId: 'hr1', orderId: 'o1', imageList: [{ id: 'i', url: '/files/a.png' }] } },
  ]
  for (const body of bodies) {
    const row = storedRow({ id: 1, chatId: '2', fromUserId: '1', fromUserName: '王秀兰', time: 0, body, orderId: 'o1' } satisfies ChatMessage)
    expect(storedBody(row)).toEqual(body)
  }
})

// Left out are a voice, a card with empty text, a record card without `bussContent`, and broken
// JSON.
test('messages of the chat service that the record does not show are left out', () => {
  const hidden = [
    stored({ MsgType: 'TIMSoundElem', MsgContent: {} }),
    custom({ templateType: 'IHOSP_ORDER_SVC_DIAG_CHECK', txt: '' }),
    custom({ templateType: 'IHOSP_ORDER_SVC_DETAIL', txt: '服务申请' }),
    { ...stored({}), msgJson: 'broken' },
  ]
  for (const row of hidden) expect(storedBody(row)).toBeUndefined()
  expect(storedBody(custom({ txt: 'call', actionType: 1 }))?.content).toEqual({ txt: '"王秀兰" 发起了群通话', isCall: true })
  // The full picture comes first and the one to show second.
  const versions = [
    { URL: '/full.png', Width: 2000 },
    { URL: '/small.png', Width: 200 },
  ]
  expect(storedBody(stored({ MsgType: 'TIMImageElem', MsgContent: { ImageInfoArray: versions } }))?.content).toMatchObject({ url: '/small.png', width: 200, original: '/full.png' })
})

test('lines of a written consultation show what can be read of them', () => {
  // A string stands for the whole raw body, so unreadable text can be tried too.
  const shown = (msgType: string, content: unknown) =>
    taskBody({ id: '1', sendUserId: '2', msgType, body: typeof content === 'string' ? content : JSON.stringify({ content }) }, 'c1')?.body
  expect(shown('5001', { msgType: 'txt', msgContent: '您好' })).toEqual({ type: 'TEXT', content: '您好' })
  expect(shown('5140', { msgType: 'presc' })).toEqual({ type: 'MVRX_PRESC', content: { taskId: 'c1' } })
  expect(shown('5141', { msgType: 'evaluation', msgContent: '满意' })).toEqual({ type: 'IHOSP_ORDER_STATUS_CHANGE', content: { txt: '满意' } })
  // A participant's line, "5001", shows only text and pictures, so even a readable 'presc' gives
  // nothing there.
  for (const [type, content] of [
    ['5001', ''],
    ['5001', 'broken'],
    ['5001', { msgType: 'presc' }],
    ['5110', {}],
  ] as const)
    expect(shown(type, content)).toBeUndefined()
})

const partnerLine = (line: Partial<PartnerLine>): PartnerLine => ({ id: '1', templateType: 'DIVUDU_HOSPITAL_CHAT', msgContent: '', ...line })

test('a card of the partner hospital has its drugs as a list, or as text within the text', () => {
  // Undefined means that no card was recognised; 0 means a card whose drug list can't be read.
  const drugs = (card: unknown) => {
    const body = partnerBody(partnerLine({ msgType: 'LEAVE_MSG_TYPE_IMGTXT', msgContent: typeof card === 'string' ? card : JSON.stringify(card) }))
    return body?.type === 'DIVUDU_FINISH' || body?.type === 'DIVUDU_PATIENT_INFO' ? body.content.bussContent.dtList.length : undefined
  }
  expect(drugs({ templateType: 'DIVUDU_FINISH', bussContent: { dtList: '[{},{},{}]' } })).toBe(3)
  expect(drugs({ templateType: 'DIVUDU_PATIENT_INFO', bussContent: { dtList: [{}, {}] } })).toBe(2)
  expect(drugs({ templateType: 'DIVUDU_FINISH', bussContent: { dtList: 'broken' } })).toBe(0)
  for (const card of ['broken', 'null', {}, { templateType: 'DIVUDU_FINISH' }, { templateType: 'OTHER', bussContent: {} }]) expect(drugs(card)).toBeUndefined()
})

// The last column is the expected state: notice 3 outweighs notice 1 in either order, and an
// unknown status such as 7 counts for nothing.
test.each([
  ['none', [], 0],
  ['1', [1], 1],
  ['1 and 3', [1, 3], 2],
  ['3 and 1', [3, 1], 2],
  ['3', [3], 2],
  ['another', [7], 0],
])('a consultation of the partner hospital with the notices %s', (_, notices, state) => {
  const lines = notices.map(noticeStatus => partnerLine({ templateType: 'DIVUDU_HOSPITAL_NOTICE', noticeStatus: String(noticeStatus) }))
  // The user's own line doesn't raise the state, so without notices it stays 0; a doctor's line
  // lifts that to 1, but leaves a 2 as it is.
  expect(partnerState([partnerLine({ fromUserId: 'me' }), ...lines], 'me')).toBe(state)
  // A doctor who has written has taken it, though the notice lies further back.
  expect(partnerState([partnerLine({ fromUserId: 'doctor' }), ...lines], 'me')).toBe(Math.max(1, state))
})
