/*
 * Runs the seal flow against an in-memory server and phone storage, and checks which certificate
 * ends up in use and what the desks are told. The transport answers by endpoint address from the
 * mutable `server` object and notes each request in `asked`, while the certificate lies in
 * `stored`. Tests change these or the user store, call init or sealPdf, then look at the status,
 * the requests and both copies of the serial.
 */
import { readFileSync } from 'node:fs'
import { PDFDocument } from '@cantoo/pdf-lib'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { setTransport } from '@/common/api'
import { emit } from '@/common/bus'
import type { Certificate } from '@/platform/seal/records'
import { useDiagnoseDoctor } from './diagnoseDoctor'
import { doctorCertificateInfoEdit, getDoctorSealInfo, init, saveDoctorSealPin, sealPdf } from './seal'
import { useUser } from './user'

/**
 * Hoisted together with the stub below, which uses it before any import has run.
 */
const stored = vi.hoisted(() => new Map<string, string>())
vi.hoisted(() =>
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  }),
)

const PIN = '204816'
/**
 * The path is relative to the working directory, so the tests have to start at the project root.
 */
const picture = readFileSync('public/static/seed/seal-2001.png').toString('base64')

/** What the server knows, which of its endpoints fail just now, and what its answer about the seal waits for. */
const server = { picture, serial: '', failing: '', late: Promise.resolve() }
const asked: string[] = []

setTransport(async ({ address }, param) => {
  // Noted before the failure below, so a request that fails counts as asked too.
  asked.push(address)
  if (address === server.failing) throw new Error('网络出错')
  if (address === getDoctorSealInfo.address) {
    // Holds the answer back until a test releases it. The picture and serial are read only
    // afterwards.
    await server.late
    return { signatureImgUrlBase64: server.picture, serial: server.serial }
  }
  if (address === saveDoctorSealPin.address) return void (server.serial = (param as { serial: string }).serial)
  return address === doctorCertificateInfoEdit.address ? null : PIN
})

const CERTIFICATE = 'doctor-shield-module-cert'
const certificate = () => JSON.parse(stored.get(CERTIFICATE)!) as Certificate
/**
 * `change` is spread last and so wins over the defaults. The serial "OLD" marks a certificate that
 * was there before the run.
 */
const keep = (change: Partial<Certificate>) => stored.set(CERTIFICATE, JSON.stringify({ serial: 'OLD', endDate: '2999-01-01', account: 'card', userName: '陈志远', ...change }))
const status = () => useDiagnoseDoctor().sealStatus

beforeEach(() => {
  stored.clear()
  asked.length = 0
  Object.assign(server, { picture, serial: '', failing: '', late: Promise.resolve() })
  setActivePinia(createPinia())
  useUser().userInfo = { id: '2001', userName: '陈志远', idCard: 'card', sex: '1' }
})

// The columns are the serial at the server, what the phone holds (undefined stores nothing), and
// whether "OLD" survives. Kept refers to the serial alone: the expired row starts with an end in
// 2020 and must finish with "OLD" and an end in the future.
test.each<[string, string, Partial<Certificate> | undefined, 'kept' | 'new']>([
  ['none anywhere', '', undefined, 'new'],
  ['one on another phone', 'OLD', undefined, 'kept'],
  ['a valid one', 'OLD', {}, 'kept'],
  ['an expired one', 'OLD', { endDate: '2020-01-01' }, 'kept'],
  ['a revoked one', 'OLD', { revoked: true }, 'new'],
  ['one that the server never saw', '', {}, 'kept'],
])('a usable certificate comes from %s', async (_, serial, onPhone, expected) => {
  server.serial = serial
  if (onPhone) keep(onPhone)
  await init()
  expect(status()).toEqual({ canUse: true, isLoading: false, reason: '初始化已成功' })
  expect(certificate().serial === 'OLD').toBe(expected === 'kept')
  // Both sides must agree afterwards. In the last row the server starts with '' and has to learn
  // "OLD".
  expect(server.serial).toBe(certificate().serial)
  expect(Date.parse(certificate().endDate)).toBeGreaterThan(Date.now())
  // Joins the keys and values of all entries, so the PIN may not lie readable anywhere on the
  // phone.
  expect([...stored].join()).not.toContain(PIN)
})

test('the desks learn why a seal cannot be used', async () => {
  server.picture = ''
  await init()
  expect(status()).toMatchObject({ canUse: false, isLoading: false, reason: '您还没有电子签章，请先向管理员申请' })
  await expect(sealPdf('')).rejects.toThrow('您还没有电子签章')
  server.failing = getDoctorSealInfo.address
  await init()
  expect(status()).toMatchObject({ canUse: false, isLoading: false, reason: '未能获取电子签章信息' })
  // The connection is back.
  Object.assign(server, { picture, failing: '' })
  emit('pushRestored')
  // Nothing hands back a promise for the run that the event starts, so the status is polled.
  await expect.poll(() => status().canUse).toBe(true)
})

test('whoever has the phone next is asked for no seal', async () => {
  server.failing = getDoctorSealInfo.address
  await init()
  Object.assign(useUser(), { loginInfo: { userId: '1001' }, userInfo: { id: '1001' } })
  // Emptied after the failed run, so that only requests caused by the event are counted.
  asked.length = 0
  emit('pushRestored')
  // A request that must not happen can't be polled for. One timer turn lets the pending promise
  // callbacks run first.
  await new Promise(resolve => setTimeout(resolve))
  expect(asked).toEqual([])
})

test('a serial that the server missed is sent again by the next run', async () => {
  server.failing = saveDoctorSealPin.address
  await init()
  expect(status().canUse).toBe(true)
  // The seal is usable although the server has no serial, so only a later run can bring the two
  // together.
  expect(server.serial).toBe('')
  server.failing = ''
  // Resets the store's state only. The certificate stays in `stored`, and the next run has to send
  // that one's serial.
  useDiagnoseDoctor().$reset()
  await init()
  expect(server.serial).toBe(certificate().serial)
})

test('two runs apply for one certificate, and nobody gets none', async () => {
  await Promise.all([init(), init()])
  expect(asked.filter(address => address === saveDoctorSealPin.address)).toHaveLength(1)
  // Without an id there is nobody to apply for, and not even the seal may be asked about.
  useUser().userInfo = {}
  useDiagnoseDoctor().$reset()
  asked.length = 0
  await init()
  expect(asked).toEqual([])
})

test('a certificate that ended meanwhile is renewed before it seals', async () => {
  await init()
  const pdf = await PDFDocument.create()
  pdf.addPage()
  const base64 = await pdf.saveAsBase64()
  // Written behind the store's back after a successful init, so sealPdf has to look at the
  // certificate again instead of relying on the earlier status.
  keep({ revoked: true })
  server.failing = getDoctorSealInfo.address
  // While the renewal can't reach the server, sealing must fail with the certificate's own
  // problem.
  await expect(sealPdf(base64)).rejects.toThrow('证书已吊销')
  server.failing = ''
  await sealPdf(base64)
  expect(certificate().serial).not.toBe('OLD')
})

test('a doctor who takes over the phone gets no certificate of the one before', async () => {
  let release = () => {}
  server.late = new Promise(resolve => (release = resolve))
  const late = init()
  // Waits until the first doctor's request is under way, so the change of person falls between
  // question and answer.
  await expect.poll(() => asked).toContain(getDoctorSealInfo.address)
  useUser().userInfo = { id: '2002', userName: '林晓雯', idCard: 'other', sex: '2' }
  release()
  await late
  expect([server.serial, stored.has(CERTIFICATE)]).toEqual(['', false])
})
