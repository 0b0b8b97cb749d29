/*
 * Starts a real server and sends it requests as the holders of different sessions, without a
 * browser, to check what each account is told and what it is refused. signIn yields the cookie
 * that `send` carries, and a refusal comes back as an exception whose message the tests compare;
 * openSocket does the same for the live connections. One server and its data serve the whole run,
 * so the tests depend on their order: the later ones change passwords, use up sign-in attempts and
 * finally cancel an account that the earlier ones need.
 */
import { connect } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import type { Endpoint } from '@/common/api'
import { fileUpload } from '@/common/endpoints/base'
import type { PageResult } from '@/common/records'
import { addUserFeedBack, destroyAccount, modifyLoginPwd, modifyUserInfo, outlogin, setUserDefaultRoleByObject } from '@/features/account/api'
import * as advice from '@/features/advice/api'
import {
  addIhospSvcOrder,
  addOrEditUserPatientHr,
  cancelOrder,
  editOrderSvcDiagDrug,
  getLastUserPatientSaid,
  getOrderInfo,
  getOrderSvcDiagCheckById,
  getUserPatientHrById,
  queryAllUserPatientHrListByDoc,
  queryDoctorIhospOrderList,
  queryOrderCheckList,
  queryOrderExamList,
  queryPatientIhospOrderList,
  queryUserPatientHrList,
  saveOrderSvcDiagCheck,
  type ServiceOrder,
} from '@/features/consultations/api'
import { editMailAddress, queryMailAddressList } from '@/features/addresses/api'
import { applyInquiry, createPatientInfo, getCommunicationById, getPrescRep, queryPatientInfoExactList, txAddDoctorPrescApp, type NewTask } from '@/features/counter/api'
import * as contacts from '@/features/contacts/api'
import { saveImTempSessionDoctor } from '@/features/contacts/sessionApi'
import { updateIhospDoctorSvcShowFlag } from '@/features/doctors/api'
import { createChatGroup, getChatInfo } from '@/features/chat/api'
import { queryDoctorInfoList } from '@/features/home/api'
import { getConversationList, queryDoctorRemindList } from '@/features/messages/api'
import { confirmReceipt, orderDetailInfo, queryOrderListOfUser } from '@/features/shopOrders/api'
import { payOrder } from '@/features/payments/api'
import { addUserSelfDrugNotifySet } from '@/features/plans/api'
import {
  addOrEditUserPatient,
  AddUserPatientRel,
  deleteUserPatient,
  delPatientListByUserRel,
  editPatientInfo,
  getPatientInfo,
  getUserPatientInfo,
  getUserPatientInfoByIdCard,
  queryPatientListByUserRel,
  queryUserPatientInfoList,
  queryUserPatientInfoListByDoc,
} from '@/features/persons/api'
import { queryDiagDrugOrderList } from '@/features/advisedDrugs/api'
import { addPatientCashHistoryInfo, delPatientCashHistoryInfo, getLastPdf, queryPatientCashHistoryList } from '@/features/prescRecords/api'
import { getMvrxDtlById, queryMvrxByPatientId } from '@/features/prescription/api'
import { clearHistory, getPromoteConfig, querySearchHistory, submitRequireOrderByPatient, type NewWish } from '@/features/shop/api'
import { getSmsCheckCode, loginByLoginPwd, loginBySmsCheckCode, register, resetLoginPwd, scences } from '@/features/signin/api'
import { cancelReqMstByPatient } from '@/features/wishes/api'
import { addPatient, addPicking } from '@/features/stocking/api'
import { getTencentImSig, userRecordLoaders } from '@/store/api'
import { duties, getUserOnlineStatus } from '@/store/diagnoseDoctor'
import { queryPatientIhospOrderNotFinish } from '@/features/consultations/api'
import { queryIhospAssistantByDoctor } from '@/features/doctors/api'
import { queryKnownHealth } from '@/store/healthApi'
import { addLeaveMsg, queryLeaveMsgDtPageList } from '@/store/boardApi'
import { accounts, requestFor, startServer, type Sent, unread } from './run'

// What the server must not take from anybody, asked for without the app.

let port: number
let data: string
/**
 * It does nothing until the server has started, so afterAll can call it even when the start
 * failed.
 */
let stop = () => {}
// The parentheses make this an assignment to the three variables above instead of a block, and
// `void` drops its value. The port is kept in a variable because every request reads it anew,
// which the test of a restart uses to turn to a second server.
beforeAll(async () => void ({ port, data, stop } = await startServer()))
afterAll(() => stop())

/** Sends a request as the holder of a session; answers the reply's data and the session that came with it. */
async function send<P extends object, R, Told extends Sent<P>>(endpoint: Endpoint<P, R>, param: Told, session = '') {
  // The headers are taken apart from the rest of the request so that the cookie can be added
  // without losing those that requestFor has set.
  const [address, { headers, ...request }] = requestFor(endpoint, param)
  const response = await fetch(`http://localhost:${port}${address}`, { ...request, headers: { ...headers, cookie: session } })
  const { resultCode, resultMessage, data } = await response.json()
  // A refusal is recognised by its code in the body, not by the HTTP status. Throwing its message
  // lets the tests write rejects.toThrow with the words a user would read, and keeps a refused
  // step from passing unnoticed where nothing is expected of it.
  if (resultCode) throw new Error(resultMessage)
  // Of a cookie such as `session=abc; Path=/` only the part before the first semicolon is sent
  // back later. Where the reply sets none the session is an empty string, which is not the same as
  // the old one going on.
  return { data: data as R, session: response.headers.get('set-cookie')?.split(';')[0] ?? '' }
}

/**
 * Each call opens a session of its own, so signing in twice with one number gives two phones of
 * the same user.
 */
const signIn = async (mobilePhone: string, loginPwd = '123456') => (await send(loginByLoginPwd, { appId: 'NORMAL', mobilePhone, openId: '', loginPwd })).session

async function codeFor(mobilePhone: string, scence: (typeof scences)[keyof typeof scences]) {
  await send(getSmsCheckCode, { mobilePhone, scence })
  const page = await (await fetch(`http://localhost:${port}/dev`)).text()
  // The number, then text without a tag, a wide space and six digits: excluding `<` keeps the
  // match inside one element, so the code of another number further down isn't taken. The first
  // match counts, and without one the result is empty. A refused request has already thrown in the
  // step before.
  return page.match(new RegExp(`${mobilePhone}[^<]*　(\\d{6})`))?.[1] ?? ''
}

/** The payment app takes the money. */
async function pay(id = '', session = '') {
  const { prepayid, appPaySign: sign } = (await send(payOrder, { id }, session)).data
  // No cookie goes with this request: prepayid and sign, handed on as payOrder gave them, are all
  // that ties the money to the payment.
  await fetch(`http://localhost:${port}/weixin/pay`, { method: 'POST', body: JSON.stringify({ prepayid, sign }) })
}

/** The address at which a phone finds its user's chats. */
async function chatOf(session: string) {
  const { userId, sig } = (await send(getTencentImSig, { id: '' }, session)).data
  return `im?userId=${userId}&sig=${sig}`
}

async function openSocket(session: string, path?: string) {
  // Without a path the socket goes to the chats of the session's own user, whose id and sig are
  // fetched first.
  path ??= await chatOf(session)
  const socket = new WebSocket(`ws://localhost:${port}/${path}`, { headers: { cookie: session } })
  await new Promise(resolve => socket.on('open', resolve))
  // The listener for the end is attached before the caller does anything, so a connection that the
  // server closes at once isn't missed. This helper suits only connections that are accepted; a
  // refused one never opens.
  return { socket, ended: new Promise(resolve => socket.on('close', resolve)) }
}

const isEndpoint = (value: unknown): value is Endpoint<object, unknown> => typeof value === 'function' && 'address' in value
/**
 * The pattern takes in api.ts as well as names like sessionApi.ts and healthApi.ts, so a new
 * module of that kind joins the sweep by itself. The filter below also looks one level into
 * exported objects, takes GET endpoints as readings whatever their name, and judges the others by
 * the last part of their address. Asking for a code by SMS is left out although its name begins
 * like a reading.
 */
const declared = Object.values(import.meta.glob<Record<string, unknown>>(['/src/features/*/*pi.ts', '/src/store/*pi.ts'], { eager: true }))
/** All that reads something, by the names that addresses have. */
const readings = declared
  .flatMap(module => Object.values(module).flatMap(value => [value, ...(value && typeof value === 'object' ? Object.values(value) : [])]))
  .filter(isEndpoint)
  .filter(({ address, method }) => method === 'GET' || (/\/(query|get|list|find|search)\w*[^/]*$/i.test(address) && !address.includes('SmsCheckCode')))
/** By which a request may mean somebody or something. */
const names =
  'id ids userId cloudUserId doctorId doctorUserId docUserId buyerUserId orderId reserveId reqId reserveOrderMstId patientId ihospUserPatientId groupId chatId targetUserId toUserId fromUserId requestId outOrderId prescId pickingId mailNumber authorUserId'
/**
 * Values that the readings may want besides an id. A page size of 0 doesn't mean no rows: other
 * tests here read filled lists with it.
 */
const everything = { pageNo: 1, pageSize: 0, current: 1, size: 0, dealStates: 'NORMAL', type: 'HOSTORY', checkType: '1' }
/**
 * One object fits all readings, as every name gets the same id: meaning('up1') holds id, userId,
 * patientId and the others, each 'up1', next to the paging values. An id is thus tried in places
 * where it doesn't belong, too.
 */
const meaning = (id: string) => ({ ...everything, ...Object.fromEntries(names.split(' ').map(name => [name, id])) })

// The sweep has two halves. First the accounts that may see the patient's data collect ids from
// the answers; then two accounts that may not see it ask every reading with each of those ids. The
// long time limit is there for the number of requests.
test('whatever a stranger asks for, by whichever id, tells nothing of somebody else', async () => {
  // A refused reading becomes undefined instead of an exception; otherwise the first refusal would
  // end Promise.all and hide the answers of the others. This is why the callers read the text with
  // a fallback.
  const read = async (id: string, session: string) =>
    Promise.all(
      readings.map(endpoint =>
        send(endpoint, meaning(id), session).then(
          ({ data }) => [endpoint.address, JSON.stringify(data)] as const,
          () => undefined,
        ),
      ),
    )
  // The key is the id with its digits replaced, so one example of each form is kept: 'up1' and
  // 'up2' both become 'up#', and the later one stands. Without this the second half would multiply
  // the readings by every id found.
  const ids = new Map<string, string>()
  for (const account of [accounts.patient, accounts.doctor]) {
    const session = await signIn(account)
    for (const id of ['1001', 'up1']) {
      for (const answer of await read(id, session))
        for (const [, found] of answer?.[1].matchAll(/"\w*(?:Id|id|Number)":"([\w-]{2,40})"/g) ?? []) ids.set(found.replace(/\d+/g, '#'), found)
    }
  }
  const hers = /13800000001|11010119680412002X|王秀兰|王小明|青霉素/
  // The counter-check: asked by the patient, more than ten readings must show the facts sought.
  // Should the pattern or the parameters stop fitting, this fails, while the search below would
  // pass by finding nothing.
  expect((await read('1001', await signIn(accounts.patient))).filter(answer => hers.test(answer?.[1] ?? '')).length).toBeGreaterThan(10)
  for (const account of [accounts.newcomer, accounts.secondDoctor]) {
    const session = await signIn(account)
    for (const id of ['1001', '2001', 'up1', ...ids.values()]) {
      const told = (await read(id, session)).filter(answer => hers.test(answer?.[1] ?? ''))
      // Comparing a list with an empty one, instead of counting, makes a failure name the address
      // and the id that told too much.
      expect(told.map(answer => `${answer![0]} by ${id}`)).toEqual([])
    }
  }
}, 120_000)

test('each phone acts in its own role and ends its own duty alone', async () => {
  const [desk, other] = [await signIn(accounts.doctor), await signIn(accounts.doctor)]
  const { id } = (await send(userRecordLoaders.DOCTOR, { id: '', userId: '' }, desk)).data
  const onDuty = async () => (await send(getUserOnlineStatus, { id }, desk)).data!.onlineStatusDb
  await send(duties.doctor.goOn, { id, appId: 'APP' }, desk)
  // Logging out answers with another session, the farewell, with which the phone may still report
  // the end of its duty. As this phone had never gone on duty, the report must leave the duty of
  // the desk alone.
  const { session: farewell } = await send(outlogin, { appType: 'NORMAL' }, other)
  await send(duties.doctor.goOff, { id }, farewell)
  expect(await onDuty(), 'after a log-out elsewhere').toBe('1')
  // A session that is signed in and ends the duty by hand does end it for the doctor, though
  // another phone began it. The difference to the farewell above is the point of these steps.
  const third = await signIn(accounts.doctor)
  await send(duties.doctor.goOff, { id }, third)
  expect(await onDuty(), 'ended by hand elsewhere').toBe('0')
  await send(duties.doctor.goOn, { id, appId: 'APP' }, desk)
  // The desk's own cookie goes along, so this is the same phone changing hands. The state is read
  // through the third session, because the desk no longer belongs to the doctor.
  await send(loginByLoginPwd, { appId: 'NORMAL', mobilePhone: accounts.patient, loginPwd: '123456' }, desk)
  expect((await send(getUserOnlineStatus, { id }, third)).data!.onlineStatusDb, 'another person took the phone').toBe('0')

  const [atWork, atHome] = [await signIn(accounts.shop), await signIn(accounts.shop)]
  await send(setUserDefaultRoleByObject, { roleId: 'NORMAL' }, atHome)
  const listed = async (session: string) => (await send(queryPatientListByUserRel, { pageNo: 1, pageSize: 0 }, session)).data.dataList!.map(({ userName }) => userName)
  const customers = await listed(atWork)
  // Checked first, because an empty list would satisfy the next expectation without showing
  // anything.
  expect(customers).not.toEqual([])
  expect(customers).not.toContain('刘芳')
  expect(await listed(atHome), 'a customer looks after herself, and after none of her shop’s').toEqual(['刘芳'])
})

/**
 * Valid JSON, 40,000 characters long and 20,000 levels deep: code that walks through it by calling
 * itself can run out of stack.
 */
const deep = '['.repeat(20_000) + ']'.repeat(20_000)
/**
 * The headers of a complete WebSocket handshake, written by hand so that they can follow a request
 * target which a client library would correct or refuse to send.
 */
const upgrade = 'Host: x\r\nConnection: Upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n'

test('nothing that a client sends ends the server', async () => {
  const session = await signIn(accounts.patient)
  for (const target of ['*:999999', '//', '/%', '/im', '/room?id=%']) {
    for (const rest of ['Host: x\r\n\r\n', upgrade]) {
      await new Promise(resolve => {
        // The connection is reset as soon as the request is written, so the server also meets a
        // client that is gone before the answer. Both the plain and the upgrade request are tried
        // for every target, as a server handles them on different paths.
        const stream = connect(port, 'localhost', () => stream.write(`GET ${target} HTTP/1.1\r\n${rest}`, () => stream.resetAndDestroy()))
        stream.on('close', resolve)
      })
    }
  }
  // Different ways to go wrong: bytes that are no WebSocket frame, JSON that is no object, deep
  // nesting in several places, a name that throws when it is turned into text, and `constructor`,
  // which a lookup by name finds on every plain object.
  const frames = [
    Buffer.alloc(6, 0xff),
    'null',
    deep,
    '{"call":1,"name":{"toString":null},"args":[]}',
    `{"call":${deep},"name":"messages","args":["2001"]}`,
    '{"call":1,"name":"constructor","args":[]}',
    `{"call":1,"name":"send","args":[{"chatId":"2001","key":"k","body":{"type":"IMAGE","content":{"url":"/files/a.png","more":${deep}}}}]}`,
    `{"type":"signal","round":${deep}}`,
  ]
  for (const path of [undefined, 'ws', 'room?id=1']) {
    for (const frame of frames) {
      const { socket, ended } = await openSocket(session, path)
      // The raw bytes have to go past the library, which would wrap them in a proper frame.
      // Nothing closes the socket from this side then, so waiting for its end also shows that the
      // server ends such a connection.
      const { _socket: stream } = socket as unknown as { _socket: NodeJS.WritableStream }
      if (typeof frame === 'string') socket.send(frame, () => socket.close())
      else stream.write(frame)
      await ended
    }
  }
  for (const body of ['', 'null', deep, `{"param":${deep}}`]) await fetch(`http://localhost:${port}${getOrderInfo.address}`, { method: 'POST', headers: { cookie: session }, body })
  // The answers to the bodies above are of no interest; what counts is that the server still runs
  // and still knows the session and its orders.
  expect((await send(queryPatientIhospOrderList, { buyerUserId: '1001', pageNo: 1, pageSize: 10 }, session)).data.dataList).not.toEqual([])

  // Who isn't signed in fills no memory with what they send.
  const long = await fetch(`http://localhost:${port}${loginByLoginPwd.address}`, { method: 'POST', body: 'x'.repeat(30_000) })
  // Signing in needs no session, so this reply shows that the 30,000 characters were turned away
  // before they were taken for an attempt to sign in.
  expect((await long.json()).resultMessage).toBe('请先登录')

  // To take a large one apart would keep everybody waiting.
  const manyFiles = { 'content-type': 'multipart/form-data; boundary=b' }
  // The first body is of the wrong content type, which fetch derives from URLSearchParams. The
  // second is a proper form of 10,000 empty files, about 670 KB. Both get the same reply.
  for (const [headers, body] of [
    [{}, new URLSearchParams({ file: 'a' })],
    [manyFiles, `${'--b\r\nContent-Disposition: form-data; name="file"; filename=""\r\n\r\n\r\n'.repeat(10_000)}--b--\r\n`],
  ] as const) {
    const upload = await fetch(`http://localhost:${port}${fileUpload}`, { method: 'POST', headers: { ...headers, cookie: session }, body })
    expect((await upload.json()).resultMessage).toBe('请求格式错误')
  }
})

const image = (url: string) => ({ msgType: 'LEAVE_MSG_TYPE_IMG' as const, msgJson: url })
const drug = { id: 'g01', drugName: '二甲双胍', productImgUrl: '//elsewhere.example/x.png' }
const shop = { id: 's1', shopName: '澄禾大药房' }
const toPharmacist = { fromUserId: '1001', toUserId: '2101', doctorId: '2101' }
/**
 * It returns a function instead of sending: the table below is built before the server has
 * started, and the request may go out only when its row is run.
 */
const leave = (note: object) => () => ask(addLeaveMsg, { ...toPharmacist, ...note })
/** Asks as a patient, whatever the types say. */
const ask = async (endpoint: Endpoint<never, unknown>, param: object) => send(endpoint as Endpoint<object, unknown>, param, await signIn(accounts.patient))

/**
 * Complete but for the dose, so that the row using it can be refused for nothing else.
 */
const plan = { drugName: '二甲双胍片', factoryName: '恒安制药', drugPatientId: 'p1001', notifyLevel: '0', notifyCycle: 'week', notifyEffTime: '2030-01-01 00:00:00' }

// Each row holds the name, the step and the words of the refusal. toThrow is content with a part
// of the message, so a row may give just the piece that tells this refusal from others. The cast
// in `ask` lets rows leave out or falsify fields that the types demand.
test.each([
  ['a picture from elsewhere', leave(image('https://elsewhere.example/x.png')), '文件地址有误'],
  ['a card with a picture from elsewhere', leave({ msgType: 'ONLINE_MEDICINE_DRAGINFO', msgJson: JSON.stringify(drug) }), '图片地址有误'],
  ['a card that is the pharmacist’s to send', leave({ msgType: 'RECOMMEND_SHOP', msgJson: JSON.stringify(shop) }), '您不能发送这种消息'],
  ['a link, which only the server sends', leave({ msgType: 'LEAVE_MSG_TYPE_URL', msgJson: '{"url":"https://elsewhere.example"}' }), '请求格式错误'],
  ['a feedback without a text form', () => ask(addUserFeedBack, { feedbackContent: {} }), '请求格式错误'],
  ['advisers of no kind', () => ask(queryDoctorInfoList, { pageNo: 1, pageSize: 100 }), '请求格式错误'],
  ['the telephone numbers of a doctor’s assistants', () => ask(queryIhospAssistantByDoctor, { doctorUserId: '2001' }), '您无权查看该医生的助理'],
  ['the same for a colleague’s', async () => send(queryIhospAssistantByDoctor, { doctorUserId: '2001' }, await signIn(accounts.secondDoctor)), '您无权查看该医生的助理'],
  ['another doctor’s orders', () => ask(queryDoctorIhospOrderList, { doctorId: '2001' }), '您无权查看该医生的订单'],
  [
    'a clerk’s name, by way of the patient’s role',
    async () => {
      // The role is changed first, in the same session, so the request comes from somebody who
      // acts as an ordinary user. The name must stay as registered all the same.
      const session = await signIn(accounts.shop)
      await send(setUserDefaultRoleByObject, { roleId: 'NORMAL' }, session)
      return send(modifyUserInfo, { userName: '冯丽' }, session)
    },
    '由所在机构登记',
  ],
  ['a doctor’s own identity number', async () => send(modifyUserInfo, { idCard: '11010119680412002X' }, await signIn(accounts.doctor)), '由所在机构登记'],
  [
    'persons under no number',
    async () => send(queryPatientInfoExactList, { keyword: '', ignoreNoCardFlag: '0', pageNo: 1, pageSize: 9 }, await signIn(accounts.shop)),
    '请填写完整',
  ],
  ['a code for no number', () => ask(getSmsCheckCode, { scence: '1' }), '请输入正确的手机号'],
  ['a person of two tons', () => ask(addOrEditUserPatient, { userName: '王小明', contactPhone: accounts.patient, sex: '1', weight: 1850 }), '体重不能大于400'],
  ['a dose of 500 tablets', () => ask(advice.saveDiagDrugOrder, { diagnosisName: '高血压', dtList: [{ drugNum: 1, dosage: 500, dosageUnit: '片' }] }), '用药剂量有误'],
  ['a plan for 1/2', () => ask(addUserSelfDrugNotifySet, { ...plan, drugNotifySetDtlReqList: [{ dosage: '1/2', dosageUnit: '片', notifyTimes: '08:00' }] }), '请填写用药剂量'],
  ['a fee in the millions', () => ask(advice.saveDiagDrugOrder, { diagnosisName: '高血压', svcFee: 2_900_000 }), '金额不能大于'],
])('%s is refused', async (_, step, reason) => expect(step()).rejects.toThrow(reason))

test('health data is there for the patient and those who treat them, and for nobody else', async () => {
  const [patient, doctor] = [await signIn(accounts.patient), await signIn(accounts.doctor)]
  const page = { pageNo: 1, pageSize: 0 }
  // An unfinished order with its health record is the starting point: the ids of the order, the
  // record and the first check sheet are real ones, so the refusals below can't come from naming
  // something that was never there.
  const [{ id: orderId, patientHrRecord }] = (await send(queryPatientIhospOrderNotFinish, { buyerUserId: '1001', doctorId: '2001', ...page }, patient)).data!
  const { id } = patientHrRecord!
  const [sheet] = (await send(queryOrderCheckList, { id: orderId }, patient)).data!
  const record = { patientSaid: '头痛', recordList: [] }
  const check = (checkItemId: string) => ({ ...unread, orderId, itemList: [{ checkItemId }] })

  for (const stranger of [await signIn(accounts.newcomer), await signIn(accounts.secondDoctor)]) {
    // allSettled waits for all the answers where a plain Promise.all would stop at the first
    // refusal. The result is a list of true and false, so a failure shows by its position which
    // request got through.
    const answers = await Promise.allSettled([
      send(getUserPatientHrById, { id }, stranger),
      send(queryUserPatientHrList, { id: 'up1', ...page }, stranger),
      send(queryAllUserPatientHrListByDoc, { cloudUserId: '2001', ...page }, stranger),
      send(getLastUserPatientSaid, { id: 'up1' }, stranger),
      send(addOrEditUserPatientHr, { id, ...record }, stranger),
      send(addOrEditUserPatientHr, { orderId, ...record }, stranger),
      send(addOrEditUserPatientHr, { ihospUserPatientId: 'up1', ...record }, stranger),
      send(queryUserPatientInfoListByDoc, { cloudUserId: '2001', ...page }, stranger),
      send(getOrderSvcDiagCheckById, { id: sheet.id }, stranger),
      send(queryOrderExamList, { id: orderId }, stranger),
      send(saveOrderSvcDiagCheck, check('c1'), stranger),
    ])
    expect(answers.map(answer => answer.status === 'rejected' && /不存在|无权/.test(answer.reason.message))).toEqual(answers.map(() => true))
  }
  // The patient may read the sheet but not write one. The doctor gets past that check in the next
  // line and fails on the item instead, which shows that the two are looked at in this order.
  await expect(send(saveOrderSvcDiagCheck, check('c1'), patient)).rejects.toThrow('您无权处理该订单')
  await expect(send(saveOrderSvcDiagCheck, check('t1'), doctor)).rejects.toThrow('所选项目不存在')

  // Who treated the patient before keeps what belonged to that, and reads no reports that others are given since. What the patient
  // can't bear is read as long as drugs may be advised.
  const former = await signIn(accounts.doctorWithoutSeal)
  const [over] = (await send(queryPatientIhospOrderList, { buyerUserId: '1001', orderStatusStr: 'ORDER_FINISH', pageNo: 1, pageSize: 1 }, patient)).data.dataList!
  // The patient adds this record to a finished order of the former doctor, which gives that doctor
  // one record to keep. Its id is the only one the doctor's list may hold further down.
  const { data: own } = await send(addOrEditUserPatientHr, { orderId: over.id, ...record }, patient)
  const [person] = (await send(queryUserPatientInfoList, { cloudUserId: '1001', pageNo: 1, pageSize: 1 }, patient)).data.dataList!
  // The whole person is sent back with one field changed. The new allergy is told after the former
  // treatment, and both doctors must read it below.
  await send(addOrEditUserPatient, { ...person, patientAllergy: '头孢过敏' }, patient)
  for (const step of [getUserPatientHrById, addOrEditUserPatientHr]) await expect(send(step as Endpoint<object, unknown>, { id, ...record }, former)).rejects.toThrow('病历不存在')
  expect((await send(queryUserPatientHrList, { id: 'up1', ...page }, former)).data.dataList!.map(({ id }) => id)).toEqual([own])
  for (const session of [former, doctor]) expect((await send(getUserPatientInfo, { id: 'up1', userId: '1001' }, session)).data?.patientAllergy).toBe('头孢过敏')

  // A record stays with its person and its order, whatever else a request names.
  await send(addOrEditUserPatientHr, { id, orderId: 'another', ihospUserPatientId: 'up2', ...record }, doctor)
  expect((await send(getUserPatientHrById, { id }, patient)).data).toMatchObject({ orderId, ihospUserPatientId: 'up1', patientSaid: '头痛' })
})

test('whoever types somebody’s identity number reads nothing of their health, and a doctor who has them there does', async () => {
  const doctor = await signIn(accounts.secondDoctor)
  const idCard = '11010119680412002X'
  // Gives the words on allergies, or undefined if that question has no entry, or throws when the
  // doctor may not read at all.
  const reads = async () => (await send(queryKnownHealth, { idCard }, doctor)).data.find(({ question }) => question === 'allergies')?.words
  const list = async (patientName: string, mobilePhone = '13911112222') => (await send(addPatient, { patientName, idCard, mobilePhone }, doctor)).data.id!
  // Both entries use the same identity number and the same phone; only the name differs. This
  // first one doesn't fit the person and opens nothing, the second one does and opens the health
  // data.
  const patientId = await list('某人')
  await expect(reads()).rejects.toThrow('无权')
  // Nor do they order anything for whom they can't read of.
  const dtl = [{ dimDrugId: 'g16', drugNum: 1, drugMethod: '口服', dosage: 1, dosageUnit: '粒', frequency: '每日两次', firstFlag: '0' }]
  const order = { patientId, doctorId: '2005', dataFrom: '1', patientAddress: '人民路1号', diagnosisName: '咽炎', allergy: '无', dtl }
  await expect(send(addPicking as Endpoint<object, unknown>, order, doctor)).rejects.toThrow('无权')
  // Taken off again so that the second attempt starts without the first entry.
  await send(delPatientListByUserRel, { patientId, userId: '2005' }, doctor)

  const known = await list('王秀兰')
  expect(await reads()).toContain('过敏')
  await send(delPatientListByUserRel, { patientId: known, userId: '2005' }, doctor)
  await expect(reads(), 'once off the list').rejects.toThrow('无权')
})

test('the shop answers requests of every method to the person who signed in, and to nobody about others', async () => {
  const [customer, stranger] = [await signIn(accounts.patient), await signIn(accounts.newcomer)]
  // The stranger sends this user id, too. That the rows differ shows that the session decides and
  // not the id in the request.
  const asked = { current: 1, size: 10, userId: '1001', dealState: 'SHIPPED' }
  const rows = async (session: string) => (await send(queryOrderListOfUser, asked, session)).data.records!
  const [{ id }] = await rows(customer)
  expect(await rows(stranger)).toEqual([])
  expect((await send(orderDetailInfo, { reserveId: id }, customer)).data.reserveOrderMst.dealState).toBe('SHIPPED')
  await expect(send(orderDetailInfo, { reserveId: id }, stranger)).rejects.toThrow('订单不存在')
  // Tried before the owner confirms: the stranger's attempt must be refused while there is still
  // something to confirm. Afterwards the order is no longer in the state SHIPPED, which empties
  // the customer's list.
  await expect(send(confirmReceipt, { id }, stranger)).rejects.toThrow('订单不存在')
  await send(confirmReceipt, { id }, customer)
  expect(await rows(customer)).toEqual([])

  const pharmacist = await signIn(accounts.pharmacist)
  // toEqual fixes the exact set of fields, so a reply that tells more about the customer fails
  // here.
  expect((await send(contacts.getCustomer, { id: '1002' }, pharmacist)).data).toEqual({ id: '1002', userName: '李建国', mobilePhone: accounts.newcomer })
  await expect(send(contacts.getCustomer, { id: '3001' }, pharmacist)).rejects.toThrow('该用户已绑定药师')

  // Ids are crossed on purpose. The stranger names the customer's id and clears only their own
  // history; the customer names the stranger's id and still gets their own, filled list. Only the
  // customer's own request empties it.
  await send(clearHistory, { cloudUserId: '1001' }, stranger)
  expect((await send(querySearchHistory, { cloudUserId: '1002' }, customer)).data.length).toBeGreaterThan(0)
  await send(clearHistory, { cloudUserId: '1001' }, customer)
  expect((await send(querySearchHistory, { cloudUserId: '1001' }, customer)).data).toEqual([])

  expect((await send(getPromoteConfig, { id: 'g15' }, customer)).data?.describe).toContain('感冒灵颗粒')
  // %zz is no valid escape, so decoding the path fails and has to be answered instead of thrown.
  // This reply carries its text under `message`, unlike those that `send` reads.
  const malformed = await fetch(`http://localhost:${port}${getPromoteConfig.address.replace(':id', '%zz')}`)
  expect((await malformed.json()).message).toBe('请求格式错误')
})

test('moves outside of the app are made on their own page alone', async () => {
  const move = (origin: string) =>
    fetch(`http://localhost:${port}/dev`, { method: 'POST', redirect: 'manual', headers: { origin }, body: new URLSearchParams({ move: '[0,"",""]' }) })
  expect([(await move('http://elsewhere.example')).status, (await move(`http://localhost:${port}`)).status]).toEqual([403, 303])
})

test('a log-out ends its own session and no other, and a restart changes nothing of it, nor gives an id again', async () => {
  const [phone, tablet] = [await signIn(accounts.pharmacist), await signIn(accounts.pharmacist)]
  const parties = { fromUserId: '2101', toUserId: '1001', doctorId: '2101' }
  // Shows both halves at once: the logged-out phone is refused, the tablet writes. The id of the
  // message just written is returned as a number, so that ids from before and after the restart
  // can be compared.
  async function answerCustomer() {
    await expect(send(addLeaveMsg, { ...parties, msgType: 'LEAVE_MSG_TYPE_TXT', msgJson: '好的' }, phone)).rejects.toThrow('请先登录')
    await send(addLeaveMsg, { ...parties, msgType: 'LEAVE_MSG_TYPE_TXT', msgJson: '好的' }, tablet)
    return Number((await send(queryLeaveMsgDtPageList, { ...parties, pageNo: 1, pageSize: 1 }, tablet)).data.dataList![0].id)
  }
  const { ended } = await openSocket(phone)
  const { session: farewell } = await send(outlogin, { appType: 'NORMAL' }, phone)
  await send(duties.pharmacist.goOff, { id: '2101', userId: '2101' }, farewell)
  // A farewell can't be exchanged for another one, so logging out with it brings no new session.
  expect((await send(outlogin, { appType: 'NORMAL' }, farewell)).session, 'a longer farewell').toBe('')
  await ended

  // The entries are evaluated in this order: a message is written on the first server, its port is
  // remembered, and then a second server is started on the same data.
  const [before, here, restarted] = [await answerCustomer(), port, await startServer(data)]
  port = restarted.port
  expect(await answerCustomer()).toBeGreaterThan(before)
  // The requests of the later tests have to reach the first server again, so the port goes back
  // before the second one is stopped.
  port = here
  restarted.stop()
})

test('what is sent again because its answer was lost is done once, and answered as before', async () => {
  const session = await signIn(accounts.seller)
  const change = {
    userId: '4001',
    mobilePhone: accounts.seller,
    smsCheckCode: await codeFor(accounts.seller, scences.password),
    oldLoginPwd: '123456',
    loginPwd: 'another',
    requestKey: 'k1',
  }
  // The second round repeats the same key after the password has changed, when the old password in
  // the request is no longer right. It succeeds only because the first answer is given again.
  // Under a new key the same request is judged afresh and refused.
  for (let times = 0; times < 2; times++) await send(modifyLoginPwd, change, session)
  await expect(send(modifyLoginPwd, { ...change, requestKey: 'k2' }, await signIn(accounts.seller, 'another'))).rejects.toThrow('旧密码错误')

  const groups = new Set<string>()
  for (let times = 0; times < 2; times++) {
    const group = { name: '会诊', members: ['2002'], requestKey: 'k3' }
    // Each round signs in anew, so the key has to be known for the user and not just for one
    // session. Two groups would make the set hold two ids.
    groups.add((await send(createChatGroup, group, await signIn(accounts.doctor))).data.groupId)
  }
  expect(groups.size).toBe(1)
})

test('an old answer stands in neither for what was undone nor for what came after it', async () => {
  const [session, doctor] = [await signIn(accounts.patient), await signIn(accounts.doctor)]
  /** As clients may send anything: under a key of theirs. */
  const under = <P extends object, R>(requestKey: string, endpoint: Endpoint<P, R>, param: Sent<P>) => send(endpoint, { ...param, requestKey }, session).then(({ data }) => data)

  const [address] = (await send(queryMailAddressList, { cloudUserId: '1001', pageNo: 1, pageSize: 1 }, session)).data.dataList!
  // The third change repeats the first, key and all, after a different one has come between.
  // Giving back the old answer without acting would leave 人民路2号 in place.
  for (const [key, addressDetail] of [
    ['a', '人民路1号'],
    ['b', '人民路2号'],
    ['a', '人民路1号'],
  ])
    await under(key, editMailAddress, { ...address, addressDetail })
  expect((await send(queryMailAddressList, { cloudUserId: '1001', pageNo: 1, pageSize: 1 }, session)).data.dataList![0].addressDetail).toBe('人民路1号')

  const wish = () =>
    under('w', submitRequireOrderByPatient, { contactPhone: accounts.patient, reqDesc: '血糖试纸', dtlList: [], fileList: [], cloudUserId: '1001' } as unknown as NewWish)
  const first = await wish()
  // Asked twice under one key, the wish is the same one. After it is cancelled, the same key has
  // to bring a new wish, since the old answer would name one that is no longer open.
  expect(await wish()).toBe(first)
  await send(cancelReqMstByPatient, { reqMstId: first }, session)
  expect(await wish()).not.toBe(first)

  const order = { userPatientId: 'up1', doctorUserId: '2001', patientSaid: '头晕', doctorSrvId: 'svc-2001-2' } as unknown as ServiceOrder
  const consult = async () => (await under('c', addIhospSvcOrder, order)).orderId
  const declined = await consult()
  // Here the other side undoes it: the doctor declines, and the patient's request under the same
  // key has to open a new order.
  await send(cancelOrder, { orderMstId: declined }, doctor)
  expect(await consult()).not.toBe(declined)
})

test('a request for a consultation brings neither a verdict nor somebody else’s task', async () => {
  await send(duties.doctor.goOn, { id: '2001', appId: 'APP' }, await signIn(accounts.doctor))
  const request: NewTask = {
    clearFlag: '1',
    doctorId: '2001',
    patientId: 'cp1',
    patientName: '张桂芳',
    patientPhone: '13800000031',
    patientSaid: '头晕',
    patientUserId: '',
    patientCertificateType: '',
    shopId: 's1',
    shopUserId: '3001',
    terminalType: 'APP',
    version: '1',
    wantDrugList: [],
    diagnosisName: '高血压病',
  }
  const session = await signIn(accounts.shop)
  // The request carries a verdict of its own, which the types allow the sender to write. It must
  // be dropped, so the prescription read back has none.
  const { data: id } = await send(txAddDoctorPrescApp, { ...request, presc: { pharmacistAuthStatus: '1' } }, session)
  expect((await send(getPrescRep, { id }, session)).data.pharmacistAuthStatus).toBe('')
  // Naming an earlier request in a new inquiry must not tie the two together, although the id is
  // real and belongs to the same shop.
  const { data: inquiry } = await send(applyInquiry, { ...request, registerRequestId: id, drugLimitAlertMessage: '' }, session)
  expect((await send(getCommunicationById, { id: inquiry!.mvrxCommunicationId }, session)).data.registerRequestId).toBeUndefined()
  // The record tells who the patient is where the request doesn't.
  await expect(send(txAddDoctorPrescApp, { ...request, patientId: 'cp2001' }, session)).rejects.toThrow('医生不能为自己接诊')
})

test('a visiting person is changed by the keeper alone, and read by the keeper and those who treat the person, also once off the list', async () => {
  // The arrow function is needed: map passes the index as a second argument, which signIn would
  // take for the password.
  const [keeper, doctor, stranger, otherDoctor] = await Promise.all([accounts.patient, accounts.doctor, accounts.newcomer, accounts.secondDoctor].map(phone => signIn(phone)))
  const { data } = await send(queryUserPatientInfoList, { cloudUserId: '1001', pageNo: 1, pageSize: 1 }, keeper)
  const person = data.dataList![0]
  const ids = { id: person.id, userId: '1001' }
  // The doctor stands among those who are refused, though the doctor may read the person: treating
  // somebody gives no right to change or remove the entry. The look-up by identity number answers
  // null instead of refusing.
  for (const session of [stranger, otherDoctor, doctor]) {
    await expect(send(addOrEditUserPatient, person, session)).rejects.toThrow('就诊人不存在')
    await expect(send(deleteUserPatient, ids, session)).rejects.toThrow('就诊人不存在')
    expect((await send(getUserPatientInfoByIdCard, { idCard: person.idCard! }, session)).data).toBeNull()
  }
  await send(deleteUserPatient, ids, keeper)
  for (const session of [stranger, otherDoctor]) await expect(send(getUserPatientInfo, ids, session)).rejects.toThrow('就诊人不存在')
  // Deleting takes the person off the keeper's list and keeps the record: both still get exactly
  // the person that was read before.
  for (const session of [doctor, keeper]) expect((await send(getUserPatientInfo, ids, session)).data).toEqual(person)
})

test('doctors sell what is on offer, to the patient who asks, at the server’s price', async () => {
  const [patient, newcomer, doctor] = [await signIn(accounts.patient), await signIn(accounts.newcomer), await signIn(accounts.doctor)]
  // The order claims a price of 0. The server must take the price from the service, which is why
  // 129 is expected once it is placed.
  const order = { userPatientId: 'up2', doctorUserId: '2001', patientSaid: '咳嗽', orderMoney: 0, isPay: '0' } as unknown as ServiceOrder
  const buy = (doctorSrvId: string, buyer = patient) => send(addIhospSvcOrder, { ...order, doctorSrvId }, buyer)
  const stop = (session: string) => send(updateIhospDoctorSvcShowFlag, { id: 'svc-2001-2', showFlag: '0' }, session)

  await expect(buy('svc-2001-6')).rejects.toThrow('该服务已售罄')
  await expect(buy('svc-2001-2', newcomer)).rejects.toThrow('就诊人不存在')
  await expect(stop(newcomer)).rejects.toThrow('您无权修改该服务')
  await stop(doctor)
  await expect(buy('svc-2001-2')).rejects.toThrow('该服务已停用')

  const { orderId: id, payMstId = '' } = (await buy('svc-2002-2')).data
  // The first order is still unpaid at this point, and the same request is taken for a repetition.
  await expect(buy('svc-2002-2')).rejects.toThrow('请勿重复提交')
  expect((await send(getOrderInfo, { id }, patient)).data).toMatchObject({ orderStatus: 'ORDER_SUBMIT', realPayMoney: 129 })
  await expect(send(getOrderInfo, { id }, newcomer)).rejects.toThrow('订单不存在')
  await expect(send(payOrder, { id: payMstId }, newcomer)).rejects.toThrow('支付单不存在')

  // Nobody treated the patient of this one.
  await send(cancelOrder, { orderMstId: id, cancelReason: 'BUYER_CANCEL_01' }, patient)
  const read = async (session: string) => (await send(getOrderInfo, { id }, session)).data.orderSvcDetail
  expect(await read(patient)).toMatchObject({ userName: '王小明', contactPhone: accounts.patient })
  // This account can open the cancelled order, but the telephone number and the complaint are left
  // out, while the patient still gets their own data in full.
  const told = await read(await signIn(accounts.doctorWithoutSeal))
  for (const fact of ['contactPhone', 'patientSaid']) expect(told).not.toHaveProperty(fact)
})

test('drugs are advised by those who treat the patient, at the catalogue’s price, and a doctor’s often-used advices are the doctor’s own', async () => {
  const [patient, doctor, stranger] = [await signIn(accounts.patient), await signIn(accounts.doctor), await signIn(accounts.secondDoctor)]
  const own = { doctorId: '2001' }
  const orderId = (await send(queryPatientIhospOrderNotFinish, { buyerUserId: '1001', doctorId: '2001', pageNo: 1, pageSize: 1 }, patient)).data![0].id
  // The price of 0.01 and the name of the drug are false on purpose. After saving, both come from
  // the catalogue: 2 packs at 26.80 make 53.6.
  const written = {
    ...own,
    diagnosisName: '高血压',
    orderId,
    ihospUserPatientId: 'up1',
    id: 'dd1',
    ...unread,
    dtList: [{ drugId: 'g07', drugNum: 2, drugMethod: '口服', dosage: 1, dosageUnit: '片', frequency: '每日一次', price: 0.01, status: '1', drugName: '别的药' }],
  }

  // Three ways to write the same advice, each tried by the patient and by a doctor who doesn't
  // treat them. All of this comes before the valid request, so the order is still open and a
  // refusal isn't owed to an advice already given.
  for (const advise of [editOrderSvcDiagDrug, advice.saveDiagDrugOrder, advice.modifyAndConfirmBuyDrugService]) {
    for (const session of [patient, stranger]) await expect(send(advise as Endpoint<object, null>, written, session)).rejects.toThrow(/无权|不存在|已处理/)
  }
  await expect(send(advice.saveDiagDrugOrder, { ...written, doctorId: '2005' }, stranger)).rejects.toThrow('请先选择就诊人')
  await expect(send(advice.saveDiagDrugOrder, { ...written, dtList: [{ drugId: 'g44', drugNum: 1 }] }, doctor)).rejects.toThrow('已停用')
  await expect(send(advice.saveDiagDrugOrder, { ...written, dtList: [{ drugId: 'g07', drugNum: -1 }] }, doctor)).rejects.toThrow('请求格式错误')
  await send(advice.saveDiagDrugOrder, written, doctor)
  const {
    data: { dataList: [order] = [] },
  } = await send(queryDiagDrugOrderList, { pageNo: 1, pageSize: 1, keyword: '高血压' }, patient)
  expect(order).toMatchObject({ orderMoney: 53.6, dtList: [{ drugName: '氨氯地平片', price: '26.80' }] })

  const page = { ...own, pageNo: 1, pageSize: 0 }
  const {
    data: { dataList: [template] = [] },
  } = await send(advice.queryNormalSvcDiagDrugList, page, doctor)
  // The doctor hides the entry before the patient's list is read. The entry isn't deleted, so the
  // steps below, which name its id, are refused for want of a right and not because it is gone.
  await send(advice.updateNormalSvcDiagDrugShowFlag, { id: template.id, showFlag: 0 }, doctor)
  expect((await send(advice.queryNormalSvcDiagDrugList, page, patient)).data.dataList).not.toContainEqual(expect.objectContaining({ id: template.id }))
  for (const step of [advice.getNormalSvcDiagDrugById, advice.deleteNormalSvcDiagDrug])
    await expect(send(step as Endpoint<{ id: string }, unknown>, { id: template.id }, stranger)).rejects.toThrow('您无权管理该医生的常用建议')
  await expect(send(advice.queryNormalSvcDiagDrugNameList, own, stranger)).rejects.toThrow('无权')
  await expect(send(advice.queryDiagDrugUserPatientList, { ...page, keyword: '', docUserId: '2001' }, stranger)).rejects.toThrow('无权')
})

test('the contacts of a doctor and their groups are there for the doctor and the assistants, and for nobody else', async () => {
  const own = { id: '2001', doctorId: '2001', doctorUserId: '2001' }
  const bond = '2001-70004'
  // The endpoints take different parameters; typed with `never` they fit into one list, and each
  // is cast back when it is sent. Every entry has to be valid for the assistant, since the same
  // list is used for the refusals and for the requests that must succeed.
  const asked: [Endpoint<never, unknown>, object][] = [
    [contacts.queryDoctorBindUserList, own],
    [contacts.queryDrugSePharmacistBindUserList, own],
    [contacts.queryDoctorNewUserList, { ...own, pageNo: 1, pageSize: 0 }],
    [contacts.getDoctorUserInfo, { ...own, cloudUserId: '70004' }],
    [contacts.queryDoctorUserGrpAndNumList, own],
    [contacts.queryDoctorGrpUserList, { ...own, groupId: '0', pageNo: 0, pageSize: 0 }],
    [contacts.queryDrugSeGrpUser, { id: 'grp-1' }],
    [contacts.saveDoctorPatientGrp, { doctorId: '2001', groupName: '新' }],
    [contacts.saveDoctorGrpUsers, { doctorId: '2005', groupId: 'grp-1', userIds: '70004' }],
    [contacts.saveDoctorPatientGrpMap, { doctorId: '2001', userId: '70004', groupIds: 'grp-1' }],
    [contacts.saveDrugSeGrpMapForUser, { bindId: bond, groupIds: ['grp-1'] }],
    [contacts.modifyDoctorBindRemark, { id: bond, doctorRemark: '别人' }],
    [contacts.deleteDoctorGrpUserMap, { id: 'grp-1_70001' }],
    [contacts.deleteDoctorPatientGrp, { id: 'grp-1' }],
  ]
  for (const account of [accounts.patient, accounts.secondDoctor, accounts.pharmacist]) {
    const session = await signIn(account)
    for (const [endpoint, param] of asked) await expect(send(endpoint as Endpoint<object, unknown>, param, session), endpoint.address).rejects.toThrow(/无权|不存在|没有找到/)
  }
  const assistant = await signIn(accounts.assistant)
  // One after another and in the order of the list: the last entries take a member out of grp-1
  // and delete the group, which the entries before them still use.
  for (const [endpoint, param] of asked) await send(endpoint as Endpoint<object, unknown>, param, assistant)
  // Nobody comes into a group who isn't a patient of its doctor.
  const { data: groups } = await send(contacts.queryDoctorUserGrpAndNumList, { doctorId: '2001' }, assistant)
  const { id: groupId } = groups!.find(({ groupName }) => groupName === '新')!
  // Three ids are sent and one is kept; the other two aren't patients of this doctor and are
  // dropped without a refusal.
  await send(contacts.saveDoctorGrpUsers, { doctorId: '2001', groupId, userIds: '70004,3002,2005' }, assistant)
  const members = async () => (await send(contacts.queryDrugSeGrpUser, { id: groupId }, assistant)).data!.map(({ cloudUserId }) => cloudUserId).sort()
  expect(await members()).toEqual(['70004'])
  // A colleague who began with the empty group takes nobody out of it.
  await send(contacts.saveDoctorGrpUsers, { doctorId: '2001', groupId, userIds: '70001', formerIds: [] }, assistant)
  // formerIds says which members the sender had seen. As it is empty, leaving 70004 out of the new
  // list doesn't count as removing it, so the result is the union of both.
  expect(await members()).toEqual(['70001', '70004'])
})

test('nobody learns of others, or acts on what is theirs, by naming ids in a request of their own', async () => {
  const [patient, clerk, manager] = await Promise.all([accounts.patient, accounts.shop, accounts.manager].map(phone => signIn(phone)))
  const {
    data: { dataList: reminders = [] },
  } = await send(queryDoctorRemindList, { id: '1001', pageNo: 1, pageSize: 0 }, patient)
  // At least one reminder must carry the part in question, or the search for the forbidden field
  // would pass on data that couldn't hold it.
  expect(reminders.some(({ docSendResp }) => docSendResp)).toBe(true)
  expect(JSON.stringify(reminders)).not.toContain('sendUserList')

  await send(duties.doctor.goOn, { id: '2001', appId: 'APP' }, await signIn(accounts.doctor))
  const request = { clearFlag: '1', doctorId: '2001', shopId: 's1', patientId: 'cp1', patientName: '王秀兰', patientPhone: accounts.patient } as NewTask
  const ofStranger = { ...request, patientCashHistoryId: 'ch1' }
  // The same request is refused to the patient and accepted from the clerk, so it is the right to
  // see that visit which decides, not the form of the request.
  await expect(send(txAddDoctorPrescApp, ofStranger, patient)).rejects.toThrow('您无权查看就诊记录')
  const { data: id } = await send(txAddDoctorPrescApp, ofStranger, clerk)
  expect((await send(getCommunicationById, { id }, clerk)).data.cashHistoryResp?.hospitalName).toBe('澄江市人民医院')
  // The second value is a list separated by a comma whose first address is fine: every address in
  // it has to be checked, not just the beginning.
  for (const historyPrescUrl of ['https://elsewhere.example/x.png', '/files/a.png,//elsewhere.example/x.png']) {
    await expect(send(txAddDoctorPrescApp, { ...request, historyPrescUrl }, clerk)).rejects.toThrow('文件地址有误')
  }

  // A record of somebody else's names nobody: neither gets a word into it, nor opens it to a doctor.
  const [stranger, otherDoctor] = [await signIn(accounts.newcomer), await signIn(accounts.secondDoctor)]
  await send(duties.doctor.goOn, { id: '2005', appId: 'APP' }, otherDoctor)
  for (const patientId of ['up1', 'cp1001']) {
    const forged = { ...request, doctorId: '2005', patientId, patientPhone: accounts.newcomer, patientAllergy: '花粉过敏' }
    await send(txAddDoctorPrescApp, forged, stranger)
    await expect(send(queryKnownHealth, { id: patientId }, otherDoctor)).rejects.toThrow('无权')
    // The clerk may read the record and so can show that the forged allergy never reached it. The
    // doctor's refusal alone wouldn't tell.
    expect(JSON.stringify((await send(queryKnownHealth, { id: patientId }, clerk)).data)).not.toContain('花粉')
  }

  const visit = { patientId: 'cp2', chDate: '2026-12-01 00:00:00', hospitalName: '澄江市人民医院', diagnosisName: '高血压', dtlList: [] }
  await send(addPatientCashHistoryInfo as Endpoint<object, null>, visit, clerk)
  const [{ id: uploaded }] = (await send(queryPatientCashHistoryList, { patientId: 'cp2' }, manager)).data!
  // The manager can read the clerk's entry, as the line before shows, but deleting is left to
  // whoever uploaded it.
  await expect(send(delPatientCashHistoryInfo, { id: uploaded }, manager)).rejects.toThrow('该记录由他人上传，不能删除')
  await send(delPatientCashHistoryInfo, { id: uploaded }, clerk)

  // Who enters somebody's identity number under their own reads nothing of what that person was treated for.
  const patientIdcard = '11010119680412002X'
  // Looks up the entry kept under a telephone number, picks the one with this identity number and
  // counts the visits it leads to.
  const visitsUnder = async (patientPhone: string, session: string) => {
    const { data } = await send(queryPatientInfoExactList, { keyword: patientPhone, pageNo: 1, pageSize: 9, ignoreNoCardFlag: '1' }, session)
    const { id: patientId } = data.dataList!.find(({ idCard }) => idCard === patientIdcard)!
    return (await send(queryPatientCashHistoryList, { patientId }, session)).data!.length
  }
  const newcomer = await signIn(accounts.newcomer)
  await send(createPatientInfo, { patientName: '王秀兰', patientPhone: accounts.newcomer, patientIdcard }, newcomer)
  expect(await visitsUnder(accounts.patient, patient)).toBeGreaterThan(0)
  // The clerk gets visits through the newcomer's entry, so the identity number does connect it
  // with them. The 0 for the newcomer is therefore a matter of rights and not of an entry that
  // leads nowhere.
  expect(await visitsUnder(accounts.newcomer, clerk)).toBeGreaterThan(0)
  expect(await visitsUnder(accounts.newcomer, newcomer)).toBe(0)
})

test('a doctor who acts as a patient finds those whom they consult, and none who consult them', async () => {
  const [patient, both] = [await signIn(accounts.patient), await signIn(accounts.doctorAndPatient)]
  const consult = (doctorSrvId: string, userPatientId: string, session: string) =>
    send(addIhospSvcOrder, { doctorSrvId, userPatientId, patientSaid: '皮疹' } as unknown as ServiceOrder, session)
  const person = { userName: '唐雨桐', contactPhone: accounts.doctorAndPatient, sex: '2' }
  const { data: own } = await send(addOrEditUserPatient as Endpoint<object, string>, person, both)
  // Its first order is free.
  await consult('svc-2001-8', own, both)
  // This order has to be paid before the conversation shows up, unlike the free one above. Now
  // there are two talks: one with a patient of theirs and one with the doctor they consult. In the
  // role of a patient only the second remains.
  await pay((await consult('svc-2010-1', 'up2', patient)).data.payMstId, patient)
  const talksWith = async () => (await send(getConversationList, {}, both)).data.map(({ userID }) => userID)
  expect(await talksWith()).toEqual(['1001', '2001'])
  await send(setUserDefaultRoleByObject, { roleId: 'NORMAL' }, both)
  expect(await talksWith()).toEqual(['2001'])
})

test('a phone that another person took over reads no chat for its former user', async () => {
  const [former, next] = [await signIn(accounts.patient), await signIn(accounts.doctor)]
  const socket = new WebSocket(`ws://localhost:${port}/${await chatOf(former)}`, { headers: { cookie: next } })
  // The address belongs to the former user and the cookie to the next one. A refused handshake is
  // reported by the library as an error that names the status, so either event settles the
  // promise; openSocket would wait for an opening that never comes.
  const outcome = await new Promise(resolve => socket.on('open', () => resolve('open')).on('error', ({ message }) => resolve(message)))
  expect(outcome).toContain('401')
})

test('a doctor writes to those who came, and learns nothing of others', async () => {
  const session = await signIn(accounts.secondDoctor)
  await expect(send(getChatInfo, { chatId: '1002' }, session)).rejects.toThrow('会话不存在')
  expect((await send(getChatInfo, { chatId: '2001' }, session)).data.name).toBe('陈志远')
  await expect(send(saveImTempSessionDoctor, { cloudUserId: '1002', doctorUserId: '2005' }, session)).rejects.toThrow('无法发起会话')
})

test('a new patient takes nobody’s place who has the same identity number, and comes back as the same person', async () => {
  const session = await signIn(accounts.secondDoctor)
  const [name, number] = ['周小燕', '110101202003151019']
  const keep = async (userName: string, mobilePhone = '13900001234', idCard = number) => (await send(editPatientInfo, { userName, mobilePhone, idCard }, session)).data
  const id = await keep(name)
  const relation = { patientId: id, userId: '2005' }
  await send(AddUserPatientRel, relation, session)
  // Name, number and telephone are all the same, so it counts as a repetition. With another name
  // or telephone it is refused as long as the entry is on the list, and the entry stays unchanged.
  expect(await keep(name), 'sent again after a lost answer').toBe(id)
  for (const other of [() => keep('周大海'), () => keep(name, '13900005678')]) await expect(other()).rejects.toThrow('周小燕已在您的列表中')
  expect((await send(getPatientInfo, { id }, session)).data).toMatchObject({ userName: name, mobilePhone: '13900001234' })
  await send(delPatientListByUserRel, relation, session)
  // Off the list, the name decides: another name under the same number makes a new person, while
  // the old name brings back the old id even with a new telephone number.
  expect(await keep('周大海')).not.toBe(id)
  expect(await keep(name, '13900005678')).toBe(id)
})

test('a prescription is read by those whom it concerns, and by nobody who only has its address', async () => {
  const id = 'pold1'
  const [patient, shop, stranger] = await Promise.all([accounts.patient, accounts.shop, accounts.newcomer].map(mobilePhone => signIn(mobilePhone)))
  const address = (await send(getLastPdf, { id }, patient)).data ?? ''
  const read = (cookie: string) => fetch(`http://localhost:${port}${address}`, { headers: { cookie } })
  const { status, headers } = await read(patient)
  // `no-cache` makes the browser ask the server again before it uses a kept copy, so the rights
  // are looked at each time, also after another person has signed in on the same device.
  expect([status, headers.get('cache-control')]).toEqual([200, 'private, no-cache'])
  // Naming it makes it nobody's own.
  const visit = { cloudUserId: '1002', patientId: '1002', chDate: '2020-01-01', hospitalName: '澄江市人民医院', diagnosisName: '高血压' }
  await expect(send(addPatientCashHistoryInfo, { ...visit, dtlList: [{ chType: 'CH', fileUrl: address }] }, stranger)).rejects.toThrow('文件不存在')
  const { socket, ended } = await openSocket(stranger)
  const otherwiseSpelled = address.replace(/\d/, digit => `\\u003${digit}`)
  socket.send(`{"call":1,"name":"send","args":[{"chatId":"2001","key":"k","body":{"type":"IMAGE","content":{"url":"${otherwiseSpelled}"}}}]}`)
  await ended
  // The shop is refused here as well, until it asks for the prescription by its id two lines
  // below. That request is checked, and after it the address opens for the shop.
  for (const other of ['', stranger, shop]) expect((await read(other)).status).toBe(404)
  await send(getLastPdf, { id }, shop)
  expect((await read(shop)).status).toBe(200)
})

test('a code can not be found by trying', async () => {
  const who = { appId: 'NORMAL', mobilePhone: accounts.seller, openId: '' }
  const smsCheckCode = await codeFor(accounts.seller, scences.login)
  for (let tries = 0; tries < 5; tries++) await expect(send(loginBySmsCheckCode, { ...who, smsCheckCode: '000000' })).rejects.toThrow('验证码错误')
  // After five wrong tries even the right code is refused, and a new one can't be had at once,
  // which keeps the number of guesses small.
  await expect(send(loginBySmsCheckCode, { ...who, smsCheckCode })).rejects.toThrow('验证码错误')
  await expect(codeFor(accounts.seller, scences.login)).rejects.toThrow('请1分钟后重新获取')
})

test('nor can a password', async () => {
  for (let tries = 0; tries < 10; tries++) await expect(signIn(accounts.colleague, `guess${tries}`)).rejects.toThrow('账号或密码错误')
  // The right password is refused after ten wrong ones. The count belongs to the account, so the
  // pharmacist can still sign in; an account used up here is of no use to later tests that sign
  // in.
  await expect(signIn(accounts.colleague)).rejects.toThrow('密码输错次数过多')
  expect(await signIn(accounts.pharmacist), 'others go on').toContain('session=')
})

test('a new password ends the sessions that the old one opened', async () => {
  const session = await signIn(accounts.manager)
  const { ended } = await openSocket(session)
  // No session goes with this request: the code sent to the number stands in for it. The session
  // opened before and its socket both end, though neither took part in the change.
  await send(resetLoginPwd, { mobilePhone: accounts.manager, loginPwd: 'another', smsCheckCode: await codeFor(accounts.manager, scences.password) })
  await ended
  await expect(send(modifyUserInfo, { userName: '别人' }, session)).rejects.toThrow('请先登录')
  expect(await signIn(accounts.manager, 'another')).toContain('session=')
})

// It has to stay the last test that uses the patient's account, because the data behind that
// number is gone afterwards.
test('a cancelled account leaves nothing to the next owner of its number', async () => {
  const mobilePhone = accounts.patient
  const session = await signIn(mobilePhone)
  const { ended } = await openSocket(session)
  await send(destroyAccount, { smsCheckCode: await codeFor(mobilePhone, scences.destroyAccount) }, session)
  await ended
  const smsCheckCode = await codeFor(mobilePhone, scences.register)
  await send(register, { appId: 'NORMAL', mobilePhone, openId: '', userName: '新用户', userRole: 'NORMAL', loginPwd: '654321', smsCheckCode })
  const next = await signIn(mobilePhone, '654321')
  for (const list of [queryPatientInfoExactList, queryMvrxByPatientId]) {
    // The second list is asked without a keyword, so that it isn't empty merely because nothing
    // matches; the first is searched by the very number that both owners share.
    const found = await send(list as Endpoint<object, PageResult<unknown>>, { keyword: list === queryMvrxByPatientId ? '' : mobilePhone, pageNo: 1, pageSize: 10 }, next)
    expect(found.data.dataList).toEqual([])
  }
  await expect(send(getMvrxDtlById, { id: 'pold1' }, next)).rejects.toThrow('处方不存在')
})
