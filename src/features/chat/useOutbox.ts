import { reactive, ref, type Ref } from 'vue'
import { messageOf } from '@/common/request'
import { upload } from '@/components/upload'
import type { MessageBody } from '@/platform/chat/records'
import { useUser } from '@/store/user'

/** A message that the other side doesn't have yet. */
export interface Outgoing {
  key: string
  time: number
  body: MessageBody
  /** A picture from this phone, and its path once it was uploaded. */
  file?: File
  uploaded?: string
  /** Why it could not be sent. */
  failure?: string
}

/** By sender and receiver: who leaves a chat and comes back finds what could not be sent. */
const boxes = new Map<string, Ref<Outgoing[]>>()

function boxOf(receiver: string) {
  const name = `${useUser().userId} ${receiver}`
  const box = boxes.get(name) ?? ref([])
  boxes.set(name, box)
  return box
}

/** Sends messages as they are written, and keeps those that fail for another try. */
export function useOutbox(receiver: string, deliver: (body: MessageBody, key: string) => Promise<unknown>, fileDesc: string) {
  const sender = useUser().userId
  const items = boxOf(receiver)

  /** One picture at a time, so that they arrive in the order in which they were chosen. */
  let uploads: Promise<unknown> = Promise.resolve()
  function uploadInTurn(file: File) {
    const uploaded = uploads.then(() => upload(file, fileDesc))
    uploads = uploaded.catch(() => {})
    return uploaded
  }

  async function send(item: Outgoing) {
    item.failure = undefined
    try {
      const { file, body } = item
      if (file && body.type === 'IMAGE') {
        item.uploaded ??= (await uploadInTurn(file)).realAccessUrl
        // Somebody else may have signed in meanwhile.
        if (useUser().userId !== sender) throw new Error('已退出登录')
        await deliver({ type: 'IMAGE', content: { ...body.content, url: item.uploaded } }, item.key)
        URL.revokeObjectURL(body.content.url)
      } else {
        await deliver(body, item.key)
      }
      items.value = items.value.filter(({ key }) => key !== item.key)
    } catch (error) {
      item.failure = messageOf(error, '发送失败')
    }
  }

  function add(body: MessageBody, file?: File) {
    const item = reactive<Outgoing>({ key: crypto.randomUUID(), time: Date.now(), body, file })
    items.value.push(item)
    return send(item)
  }

  return {
    items,
    send,
    add,
    sendText: (text: string) => add({ type: 'TEXT', content: text }),
    async sendPictures(files: File[]) {
      for (const file of files) {
        const { width, height } = await createImageBitmap(file)
        void add({ type: 'IMAGE', content: { url: URL.createObjectURL(file), width, height } }, file)
      }
    },
  }
}
