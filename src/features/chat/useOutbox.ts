import { reactive, ref } from 'vue'
import { messageOf } from '@/common/request'
import { upload } from '@/components/upload'
import type { MessageBody } from '@/platform/chat/records'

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

/** Sends messages as they are written, and keeps those that fail for another try. */
export function useOutbox(deliver: (body: MessageBody, key: string) => Promise<unknown>, fileDesc: string) {
  const items = ref<Outgoing[]>([])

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
    async sendPicture(file: File) {
      const { width, height } = await createImageBitmap(file)
      return add({ type: 'IMAGE', content: { url: URL.createObjectURL(file), width, height } }, file)
    },
  }
}
