import { defineStore } from 'pinia'
import { emit } from '@/common/bus'
import { messageOf } from '@/common/request'
import { upload } from '@/components/upload'
import { ask } from '@/platform/chat/client'
import type { MessageBody } from '@/platform/chat/records'
import { downloadFile } from '@/platform/http'
import { dropFile, keepFile, keptFile } from '@/platform/storage'
import type { LeaveMsgType, NewLeaveMessage } from '@/store/imApi'
import { useUser } from '@/store/user'
import { press } from './buttons'

declare module '@/common/bus' {
  interface AppEvents {
    /** The server has taken a message from this phone. */
    messageSent: Outgoing
  }
}

/** A chat, or one side of a leave-message board. */
export type Receiver = { chatId: string } | Pick<NewLeaveMessage, 'fromUserId' | 'toUserId' | 'doctorId' | 'ihospDoctorId' | 'serviceType'>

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
}

/** How a message travels to a board. */
function noteOf({ type, content }: MessageBody): { msgType: LeaveMsgType; msgJson: string } {
  if (type === 'TEXT') return { msgType: 'LEAVE_MSG_TYPE_TXT', msgJson: content }
  if (type === 'IMAGE') return { msgType: 'LEAVE_MSG_TYPE_IMG', msgJson: content.url }
  return { msgType: type as LeaveMsgType, msgJson: JSON.stringify({ templateType: type, ...content }) }
}

const deliver = ({ receiver, key, body }: Outgoing): Promise<unknown> =>
  'chatId' in receiver ? ask('send', { ...receiver, key, body }) : press({ type: 'EventType_addLeaveMsg', ...receiver, key, ...noteOf(body) })

/** The picture of a message, as long as only this phone has it. */
const ownPicture = ({ body }: Outgoing) => (body.type === 'IMAGE' && body.content.url.startsWith('blob:') ? body.content : undefined)

/** One picture at a time, so that they arrive in the order in which they were chosen. */
let uploads: Promise<unknown> = Promise.resolve()
function uploadInTurn(address: string, fileDesc: string) {
  const uploaded = uploads.then(async () => {
    const picture = await downloadFile(address)
    return upload(new File([picture], 'picture.jpg', { type: picture.type }), fileDesc)
  })
  uploads = uploaded.catch(() => {})
  return uploaded
}

/** Whoever leaves or reloads the app ends its requests, which is no failure. */
let leaving = false
for (const event of ['pagehide', 'pageshow']) addEventListener(event, () => (leaving = event === 'pagehide'))

/** The messages on their way. They lie on the phone until the server has them: no reload loses one, and none is sent twice. */
export const useOutgoing = defineStore('outgoing', {
  kept: true,
  state: () => ({ items: [] as Outgoing[] }),
  actions: {
    /** After a start: what was on its way is sent again, what had failed waits for its writer. */
    async resume() {
      const { userId } = useUser()
      this.items = this.items.filter(({ sender }) => sender === userId)
      for (const item of [...this.items]) {
        const picture = ownPicture(item)
        const file = picture && (await keptFile(item.key).catch(() => undefined))
        if (file) picture.url = URL.createObjectURL(file)
        if (picture && !file) this.discard(item)
        else if (!item.failure) void this.send(item)
      }
    },

    /** Takes a message over, with the file of its picture. What is seen as on its way has been kept. */
    async add(receiver: Receiver, body: MessageBody, file?: File) {
      const key = crypto.randomUUID()
      if (file) await keepFile(key, file).catch(() => {})
      this.items.push({ key, sender: useUser().userId, receiver, time: Date.now(), body })
      void this.send(this.items.at(-1)!)
    },

    async send(item: Outgoing) {
      item.failure = undefined
      try {
        const picture = ownPicture(item)
        if (picture) {
          const { realAccessUrl } = await uploadInTurn(picture.url, 'chatId' in item.receiver ? '聊天图片' : '留言板')
          URL.revokeObjectURL(picture.url)
          picture.url = realAccessUrl
        }
        // Somebody else may have signed in meanwhile.
        if (useUser().userId !== item.sender) return
        await deliver(item)
        emit('messageSent', item)
        this.discard(item)
      } catch (error) {
        if (!leaving) item.failure = messageOf(error, '发送失败')
      }
    },

    discard({ key, body }: Outgoing) {
      this.items = this.items.filter(item => item.key !== key)
      if (body.type === 'IMAGE') dropFile(key).catch(() => {})
    },
  },
})
