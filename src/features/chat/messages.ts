import { inject, type InjectionKey } from 'vue'
import type { CardType, MessageBody } from '@/platform/chat/records'
import type { Outgoing } from './outgoing'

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
  /** Milliseconds. */
  time: number
  /** The time as a stored chat tells it. */
  sendTime?: string
  body: MessageBody
  /** Set while it is on its way. */
  outgoing?: Outgoing
}

const LABEL_GAP = 100_000

/** Puts a time before the first message, and before each that comes later than the last time shown by more than the gap. */
export function timeLabels(messages: Pick<ShownMessage, 'time'>[]) {
  let last = -Infinity
  return messages.map(({ time }) => {
    if (time - last <= LABEL_GAP) return false
    last = time
    return true
  })
}

export type CardOf<Type extends CardType> = Extract<MessageBody, { type: Type }>

/** Where a card stands, for what its buttons do. */
export interface CardPlace {
  openFrom: 'chat' | 'guestbook'
  /** The signed-in person is the doctor's or pharmacist's side. */
  staff: boolean
  /** The other side's user id. */
  partnerId: string
  doctorId: string
  /** The consultation is over: nothing is decided here. */
  readOnly?: boolean
}

export const cardPlace: InjectionKey<() => CardPlace> = Symbol('card place')
export const useCardPlace = () => inject(cardPlace)!
