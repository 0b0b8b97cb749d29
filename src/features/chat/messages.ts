import { inject, type InjectionKey } from 'vue'
import { subjectOf, type ConsultOrder } from '@/features/consultations/records'
import type { CardType, ChatMessage, MessageBody } from '@/platform/chat/records'
import type { Opener } from '@/platform/opener'
import type { Outgoing } from '@/store/outgoing'

export interface Sender {
  userId: string
  name: string
  picture?: string
  isDoctor: boolean
  ihospDoctorId?: string
}

/** A message as the screens of chats and boards show it. */
export interface ShownMessage {
  key: string | number
  sender: Sender
  own: boolean
  /** Milliseconds; 0 where nobody knows. */
  time: number
  /** The time as a stored chat tells it. */
  sendTime?: string
  body: MessageBody
  /** The consultation that it is about, and who is treated there. */
  orderId?: string
  subject?: ChatMessage['subject']
  /** Set while it is on its way. */
  outgoing?: Outgoing
}

/** Puts messages in their places by their ids. Only those between the first and the last of them are gone through. */
export function merged<M extends { id: number | string }>(held: M[], found: M[]) {
  const byId = (one: M, other: M) => Number(one.id) - Number(other.id)
  const [first, ...later] = [...found].sort(byId)
  if (!first) return held
  const from = held.findLastIndex(message => byId(message, first) < 0) + 1
  const to = held.findLastIndex(message => byId(message, later.at(-1) ?? first) <= 0) + 1
  const between = new Map([...held.slice(from, to), first, ...later].map(message => [Number(message.id), message]))
  return [...held.slice(0, from), ...[...between.values()].sort(byId), ...held.slice(to)]
}

/** Puts a message into the words of the screen, once: what stands there is drawn anew only when it has changed. */
export function wordingOf<M extends object, Shown extends ShownMessage | undefined = ShownMessage>(wording: (message: M) => Shown) {
  const shown = new WeakMap<M, Shown>()
  return (message: M) => {
    const words = shown.get(message) ?? wording(message)
    shown.set(message, words)
    return words
  }
}

const LABEL_GAP = 100_000

/** Puts a time before the first message, and before each that comes later than the last time shown by more than the gap. */
export function timeLabels(messages: Pick<ShownMessage, 'time'>[]) {
  let last = -Infinity
  return messages.map(({ time }) => {
    if (!time || time - last <= LABEL_GAP) return false
    last = time
    return true
  })
}

/**
 * Tells of which consultation the messages are that follow, where they are about several persons, or several run side by side: a
 * mother and her son must never be taken for each other, also once a consultation is over.
 */
export function subjectLabels(messages: Pick<ShownMessage, 'orderId' | 'subject'>[], running: ConsultOrder[]) {
  const subjects = new Map<string | undefined, Partial<ConsultOrder>>(running.map(order => [order.id, order]))
  for (const { orderId, subject } of messages) if (subject) subjects.set(orderId, subject)
  const persons = new Set([...subjects.values()].map(({ userName }) => userName))
  const areSeveral = persons.size > 1 || running.length > 1
  let last = ''
  return messages.map(({ orderId }) => {
    const subject = subjectOf(subjects.get(orderId) ?? {})
    const isNew = subject !== last
    last = subject
    return areSeveral && isNew ? subject || '其他咨询' : undefined
  })
}

export type CardOf<Type extends CardType> = Extract<MessageBody, { type: Type }>

/** Where a card stands, for what its buttons do. */
export interface CardPlace {
  opener: Exclude<Opener, 'page'>
  /** The signed-in person is the doctor's or pharmacist's side. */
  staff: boolean
  /** The other side's user id. */
  partnerId: string
  doctorId: string
  /** A chat, or the board of a doctor of the internet hospital; any other is a pharmacist's. */
  ofHospital: boolean
  /** The consultation is over: nothing is decided here. */
  readOnly?: boolean
}

export const cardPlace: InjectionKey<() => CardPlace> = Symbol('card place')
export const useCardPlace = () => inject(cardPlace)!
