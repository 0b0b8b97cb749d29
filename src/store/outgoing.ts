import { defineStore } from 'pinia'
import type { MessageBody } from '@/platform/chat/records'
import { dropFile } from '@/platform/storage'
import type { NewLeaveMessage } from './boardApi'
import { useUser } from './user'

/** A written consultation, and on which way this side writes: as the shop or the doctor, or from the shop to the partner hospital. */
export interface WrittenTask {
  consultationId: string
  way: 'shop' | 'doctor' | 'partner'
  reciveUserId?: string
}

/** A chat, a written consultation, or one side of a leave-message board. */
export type Receiver =
  | { chatId: string; /** The consultation that it was written for. */ orderId?: string }
  | WrittenTask
  | Pick<NewLeaveMessage, 'fromUserId' | 'toUserId' | 'doctorId' | 'ihospDoctorId' | 'serviceType'>

export const isForChat = (id: string) => (receiver: Receiver) => 'chatId' in receiver && receiver.chatId === id

/** A message that the other side doesn't have yet. */
export interface Outgoing {
  key: string
  /** The signed-in user who wrote it. */
  sender: string
  receiver: Receiver
  time: number
  /** Until a picture is uploaded its address leads to this phone's memory. */
  body: MessageBody
  /** Why it could not be sent. */
  failure?: string
  /** The server said no: it goes out again only when its writer says so. */
  isRefused?: boolean
}

/**
 * What was written and hasn't arrived, for the chats and boards and for the lists that lead to them; features/chat/outgoing.ts sends
 * it. It lies on the phone until the server has it, and waits for its writer, who may have to sign in again.
 */
export const useOutgoing = defineStore('outgoing', {
  of: 'person',
  kept: true,
  state: () => ({ items: [] as Outgoing[] }),
  getters: {
    own: ({ items }) => items.filter(({ sender }) => sender === useUser().userId),
  },
  actions: {
    discard({ key, body }: Outgoing) {
      this.items = this.items.filter(item => item.key !== key)
      if (body.type === 'IMAGE') dropFile(key).catch(() => {})
    },
  },
})
