import { connect } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import type { Endpoint } from '@/common/api'
import { buildEnvelope, type Param } from '@/common/envelope'
import { destroyAccount, modifyUserInfo } from '@/features/account/api'
import { getPrescRep, queryPatientInfoExactList, txAddDoctorPrescApp, type ConsultRequest } from '@/features/counter/api'
import { getSmsCheckCode, loginByLoginPwd, loginBySmsCheckCode, register, resetLoginPwd, scences } from '@/features/signin/api'
import { duties } from '@/store/diagnoseDoctor'
import { accounts, startServer } from './run'

// What the server must not take from anybody, asked for without the app.

let port: number
let stop = () => {}
beforeAll(async () => void ({ port, stop } = await startServer()))
afterAll(() => stop())

/** Sends a request as the holder of a session; answers the reply's data and the session that came with it. */
async function send<P extends object, R>({ address, method }: Endpoint<P, R>, param: P, session = '') {
  const response = await fetch(`http://localhost:${port}${address}`, { method, headers: { cookie: session }, body: JSON.stringify(buildEnvelope(param as Param)) })
  const { resultCode, resultMessage, data } = await response.json()
  if (resultCode) throw new Error(resultMessage)
  return { data: data as R, session: response.headers.get('set-cookie')?.split(';')[0] ?? '' }
}

const signIn = async (mobilePhone: string, loginPwd = '123456') => (await send(loginByLoginPwd, { appId: 'NORMAL', mobilePhone, openId: '', loginPwd })).session

async function codeFor(mobilePhone: string, scence: (typeof scences)[keyof typeof scences]) {
  await send(getSmsCheckCode, { mobilePhone, scence })
  const page = await (await fetch(`http://localhost:${port}/dev`)).text()
  return page.match(new RegExp(`${mobilePhone}[^<]*　(\\d{6})`))?.[1] ?? ''
}

async function openChat(session: string) {
  const socket = new WebSocket(`ws://localhost:${port}/im`, { headers: { cookie: session } })
  await new Promise(resolve => socket.on('open', resolve))
  return { socket, ended: new Promise(resolve => socket.on('close', resolve)) }
}

test('no request ends the server', async () => {
  const upgrade = 'Host: x\r\nConnection: Upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n'
  for (const text of ['GET // HTTP/1.1\r\nHost: x\r\n\r\n', `GET // HTTP/1.1\r\n${upgrade}`, `GET /im HTTP/1.1\r\n${upgrade}`]) {
    await new Promise(resolve => {
      const stream = connect(port, 'localhost', () => stream.write(text, () => stream.resetAndDestroy()))
      stream.on('close', resolve)
    })
  }
  const { socket, ended } = await openChat(await signIn(accounts.patient))
  const { _socket: stream } = socket as unknown as { _socket: NodeJS.WritableStream }
  stream.write(Buffer.alloc(6, 0xff))
  await ended
  expect((await fetch(`http://localhost:${port}/dev`)).status).toBe(200)
})

test('a request for a consultation brings no verdict of its own', async () => {
  await send(duties.doctor.goOn, { id: '2001', appId: 'APP' }, await signIn(accounts.doctor))
  const request: ConsultRequest = {
    clearFlag: '1', doctorId: '2001', patientId: 'cp1', patientName: '张桂芳', patientPhone: '13800000031', patientSaid: '头晕', patientUserId: '', patientCertificateType: '',
    shopId: 's1', shopUserId: '3001', terminalType: 'APP', version: '1', wantDrugList: [], diagnosisName: '高血压病',
  }
  const session = await signIn(accounts.shop)
  const { data: id } = await send(txAddDoctorPrescApp, { ...request, presc: { pharmacistAuthStatus: '1' } }, session)
  expect((await send(getPrescRep, { id }, session)).data.pharmacistAuthStatus).toBe('')
})

test('a code can not be found by trying', async () => {
  const who = { appId: 'NORMAL', mobilePhone: accounts.seller, openId: '' }
  const smsCheckCode = await codeFor(accounts.seller, scences.login)
  for (let tries = 0; tries < 5; tries++) await expect(send(loginBySmsCheckCode, { ...who, smsCheckCode: '000000' })).rejects.toThrow('验证码错误')
  await expect(send(loginBySmsCheckCode, { ...who, smsCheckCode })).rejects.toThrow('验证码错误')
})

test('a new password ends the sessions that the old one opened', async () => {
  const session = await signIn(accounts.manager)
  const { ended } = await openChat(session)
  await send(resetLoginPwd, { mobilePhone: accounts.manager, loginPwd: 'another', smsCheckCode: await codeFor(accounts.manager, scences.password) })
  await ended
  await expect(send(modifyUserInfo, { userId: '3002', userName: '别人' }, session)).rejects.toThrow('请先登录')
  expect(await signIn(accounts.manager, 'another')).toContain('session=')
})

test('a cancelled account leaves nothing to the next owner of its number', async () => {
  const mobilePhone = accounts.patient
  const session = await signIn(mobilePhone)
  const { ended } = await openChat(session)
  await send(destroyAccount, { userId: '1001', smsCheckCode: await codeFor(mobilePhone, scences.destroyAccount) }, session)
  await ended
  const smsCheckCode = await codeFor(mobilePhone, scences.register)
  await send(register, { appId: 'NORMAL', mobilePhone, openId: '', userName: '新用户', userRole: 'NORMAL', loginPwd: '654321', smsCheckCode })
  const persons = await send(queryPatientInfoExactList, { keyword: mobilePhone, ignoreNoCardFlag: '0', pageNo: 1, pageSize: 10 }, await signIn(mobilePhone, '654321'))
  expect(persons.data.dataList).toEqual([])
})
