import { defineStore } from 'pinia'
import { emit, on } from '@/common/bus'
import { now } from '@/common/clock'
import { messageOf, RequestError } from '@/common/request'
import { upload } from '@/components/upload'
import { sendMessage, SignedOut } from '@/platform/chat/client'
import type { MessageBody } from '@/platform/chat/records'
import { downloadFile } from '@/platform/http'
import { pause } from '@/platform/pause'
import { dropFile, keepFile, keptFile } from '@/platform/storage'
import { UserError } from '@/platform/userError'
import { addLeaveMsg, type LeaveMsgType, type NewLeaveMessage } from '@/store/boardApi'
import { useUser } from '@/store/user'
import { write, type WrittenTask } from './written'

declare module '@/common/bus' {
  interface AppEvents {
    /** The server has taken a message from this phone. */
    messageSent: Outgoing
  }
}

/** A chat, a written consultation, or one side of a leave-message board. */
export type Receiver =
  | { chatId: string; /** The consultation that it was written for. */ orderId?: string }
  | WrittenTask
  | Pick<NewLeaveMessage, 'fromUserId' | 'toUserId' | 'doctorId' | 'ihospDoctorId' | 'serviceType'>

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

/** One at a time, so that they arrive in the order in which they were chosen or written. */
function inOrder() {
  let last: Promise<unknown> = Promise.resolve()
  return <Result>(take: () => Promise<Result>) => {
    const taken = last.then(take)
    last = taken.catch(() => {})
    return taken
  }
}
const uploads = inOrder()
const notes = inOrder()

function deliver({ receiver, sender, key, body }: Outgoing): Promise<unknown> {
  if ('chatId' in receiver) return sendMessage({ ...receiver, key, body })
  return 'way' in receiver ? write(receiver, sender, key, body) : notes(() => addLeaveMsg({ ...receiver, key, ...noteOf(body) }))
}

/** What the file server calls a picture. */
const pictureName = (receiver: Receiver) => ('chatId' in receiver ? '聊天图片' : 'way' in receiver && receiver.way === 'partner' ? 'radazav' : '留言板')

/** The picture of a message, as long as only this phone has it. */
const ownPicture = ({ body }: Outgoing) => (body.type === 'IMAGE' && body.content.url.startsWith('blob:') ? body.content : undefined)

async function uploadPicture(address: string, fileDesc: string) {
  const picture = await downloadFile(address).catch(() => {
    throw new UserError('图片已失效，请重新选择')
  })
  return upload(new File([picture], 'picture.jpg', { type: picture.type }), fileDesc)
}

/** Whoever leaves or reloads the app ends its requests, which is no failure. */
let leaving = false
for (const event of ['pagehide', 'pageshow']) addEventListener(event, () => (leaving = event === 'pagehide'))

/** Who only has to sign in again has the message sent then. */
const isSignedOut = (error: unknown) => error instanceof SignedOut || (error instanceof RequestError && error.isSessionEnd)

const sending = new Set<string>()

/**
 * The messages on their way. They lie on the phone until the server has them: no reload loses one, and none is sent twice.
 * They wait for their writer, who may have to sign in again; anybody else on the phone ends them.
 */
export const useOutgoing = defineStore('outgoing', {
  of: 'person',
  kept: true,
  state: () => ({ items: [] as Outgoing[] }),
  actions: {
    /** What was on its way is sent again; what had failed waits until its writer says so. */
    async resume() {
      const { userId } = useUser()
      if (!userId) return
      this.items.filter(({ sender }) => sender !== userId).forEach(this.discard)
      for (const item of this.items.filter(({ key }) => !sending.has(key))) {
        const picture = ownPicture(item)
        const file = picture && (await keptFile(item.key).catch(() => undefined))
        if (file) picture.url = URL.createObjectURL(file)
        if (!item.failure) void this.send(item)
      }
    },

    /** Takes a message over, with the file of its picture. What is seen as on its way has been kept. */
    async add(receiver: Receiver, body: MessageBody, file?: File) {
      const key = crypto.randomUUID()
      if (file) await keepFile(key, file).catch(() => {})
      this.items.push({ key, sender: useUser().userId, receiver, time: now().getTime(), body })
      void this.send(this.items.at(-1)!)
    },

    async send(item: Outgoing) {
      if (sending.has(item.key)) return
      sending.add(item.key)
      item.failure = undefined
      try {
        const picture = ownPicture(item)
        if (picture) {
          const { realAccessUrl } = await uploads(() => uploadPicture(picture.url, pictureName(item.receiver)))
          URL.revokeObjectURL(picture.url)
          picture.url = realAccessUrl
        }
        // Somebody else may have signed in meanwhile.
        if (useUser().userId !== item.sender) return
        await deliver(item)
        emit('messageSent', item)
        this.discard(item)
      } catch (error) {
        // The app hears that it is left only after its requests have ended.
        await pause(0)
        if (!leaving && !isSignedOut(error)) item.failure = messageOf(error, '发送失败')
      } finally {
        sending.delete(item.key)
      }
    },

    discard({ key, body }: Outgoing) {
      this.items = this.items.filter(item => item.key !== key)
      if (body.type === 'IMAGE') dropFile(key).catch(() => {})
    },
  },
})

on('signedIn', () => void useOutgoing().resume())
