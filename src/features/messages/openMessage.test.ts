import { expect, test } from 'vitest'
import { targetOf } from './openMessage'
import type { UserMessage } from './records'

const message = (fields: Partial<UserMessage>): UserMessage => ({
  id: 'm1',
  userId: '1',
  readFlag: '0',
  msgTitle: '通知',
  msgContent: '',
  sendDate: '',
  msgType: '1',
  dataId: '7',
  ...fields,
})

test.each<[string, Partial<UserMessage>, ReturnType<typeof targetOf>]>([
  [
    'a drug reminder, whatever its scene',
    { msgTitle: '用药提醒', msgUrl: '/pages/drug-remind/index', sceneId: 'IHOSP_ORDER_SVC_DRUG' },
    ['/pages/drug-remind/index', { tabIndex: '1' }],
  ],
  ['a test order', { sceneId: 'IHOSP_ORDER_SVC_CHECK', paramData: '{"checkType":"检验"}' }, ['/pages/doctorImPublic/jiezhen/test', { id: '7', openedBy: 'page' }]],
  ['a check order', { sceneId: 'IHOSP_ORDER_SVC_CHECK', paramData: '{}' }, ['/pages/doctorImPublic/jiezhen/check', { id: '7', openedBy: 'page' }]],
  ['an order whose data is broken', { sceneId: 'IHOSP_ORDER_SVC_CHECK', paramData: 'checkType' }, undefined],
  ["a doctor's post", { sceneId: 'IHOSP_DOCTOR_DYNAMIC_REMIND' }, ['/pages/patientIM/newDoctor/trendDetail', { id: '7' }]],
  ['a reservation order', { sceneId: 'IHOSP_DIAG_DRUG_ORDER_PAID' }, ['/pages/patientIM/drugRemind/detail', { id: '7' }]],
  ['a bound doctor', { sceneId: 'IHOSP_USER_SCAN_BIND_NO_USERNAME' }, undefined],
  ['any other event of a consultation', { sceneId: 'IHOSP_ORDER_STATUS_CHANGE' }, ['/pages/patientIM/presc/detail', { id: '7' }]],
  ['an event without a record', { sceneId: 'IHOSP_ORDER_STATUS_CHANGE', dataId: '' }, undefined],
  ['a notice with a page', { msgUrl: '/pages/stocking/detail?id=3' }, ['/pages/stocking/detail?id=3']],
  ['a notice that only tells', {}, undefined],
])('%s leads to its page', (_, fields, target) => {
  expect(targetOf(message(fields))).toEqual(target)
})
