import { expect, test } from 'vitest'
import type { ChatMessage, MessageBody } from '@/platform/chat/records'
import { storedBody, storedRow } from './records'

const stored = (message: object) => ({ msgJson: JSON.stringify([message]), fromUserId: '1', nick: '王秀兰', sendTime: '2026-01-01 08:00:00' })
const custom = (data: object) => stored({ MsgType: 'TIMCustomElem', MsgContent: { Data: JSON.stringify(data) } })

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

test('messages of the chat service that the record does not show are left out', () => {
  const hidden = [stored({ MsgType: 'TIMSoundElem', MsgContent: {} }), custom({ templateType: 'IHOSP_ORDER_SVC_DIAG_CHECK', txt: '' }), custom({ templateType: 'IHOSP_ORDER_SVC_DETAIL', txt: '服务申请' }), { ...stored({}), msgJson: 'broken' }]
  for (const row of hidden) expect(storedBody(row)).toBeUndefined()
  expect(storedBody(custom({ txt: 'call', actionType: 1 }))?.content).toEqual({ txt: '"王秀兰" 发起了群通话', isCall: true })
  const versions = [{ URL: '/full.png', Width: 2000 }, { URL: '/small.png', Width: 200 }]
  expect(storedBody(stored({ MsgType: 'TIMImageElem', MsgContent: { ImageInfoArray: versions } }))?.content).toMatchObject({ url: '/small.png', width: 200, original: '/full.png' })
})
