import { md5 } from 'js-md5'
import { liveSystemCode, liveSystemSecret, signingSalt } from './settings'

export type Param = Record<string, unknown>

export interface ApiEnvelope {
  transactionId: string
  transactionTime: string
  signType: 'MD5'
  userId?: string | number
  sysCode?: string
  sysSecret?: string
  param: Param
  sign: string
}

const isRecord = (value: unknown): value is Param => typeof value === 'object' && value !== null
const sortedEntries = (param: Param) =>
  Object.keys(param)
    .sort()
    .map(name => [name, param[name]] as const)

/** Sorted by name, without empty members; 0 stays. Records inside lists are cleaned alike, other records are not. */
function clean(param: Param): Param {
  const kept = sortedEntries(param)
    .filter(([, value]) => value || value === 0)
    .map(([name, value]) => [name, Array.isArray(value) ? value.map(item => (isRecord(item) ? clean(item) : item)) : value])
  return Object.fromEntries(kept)
}

/** Sorted by name, without empty members and zeros; lists and records stay as they are. */
const cleanLightly = (param: Param): Param => Object.fromEntries(sortedEntries(param).filter(([, value]) => value))

export function signatureOf({ param, transactionId, transactionTime, userId }: Omit<ApiEnvelope, 'sign' | 'signType'>) {
  const pieces = [
    `param=${JSON.stringify(param)}`,
    'signType=MD5',
    `transactionId=${transactionId}`,
    `transactionTime=${transactionTime}`,
    userId !== undefined && userId !== '' && `userId=${userId}`,
    signingSalt,
  ]
  return md5(pieces.filter(Boolean).join('|'))
}

/** Year to second by the phone's own clock, which requests name. */
const phoneTime = (now = new Date()) => [now.getFullYear(), now.getMonth() + 1, now.getDate(), now.getHours(), now.getMinutes(), now.getSeconds()]

export function buildEnvelope(param: Param, userId?: string | number, sysCode?: string, sysSecret?: string): ApiEnvelope {
  const stamp = phoneTime().slice(0, 5).join('')
  const envelope = { transactionId: stamp, transactionTime: stamp, signType: 'MD5' as const, userId, sysCode, sysSecret, param: clean(param) }
  return { ...envelope, sign: signatureOf(envelope) }
}

/** The live-broadcast platform knows the app itself, not its users. */
export const ApiMkbsStr = (param: Param) => buildEnvelope(param, '84931', liveSystemCode, liveSystemSecret)

export function buildPaddedEnvelope(param: unknown, userId: string | number = ''): unknown {
  if (!isRecord(param)) return param
  const stamp = phoneTime()
    .map(part => String(part).padStart(2, '0'))
    .join('_')
  const envelope = { signType: 'MD5' as const, userId, transactionId: stamp, transactionTime: stamp, param: cleanLightly(param) }
  return { ...envelope, sign: signatureOf(envelope) }
}
