import { reactive, ref } from 'vue'
import { messageOf } from '@/common/request'
import { upload } from '@/components/upload'
import type { MessageBody } from '@/platform/chat/records'

/** A message that the other side doesn't have yet. */
export interface Outgoing {
  key: string
  time: number
  body: MessageBody
  /** A picture that is still to be uploaded. */
  file?: File
  /** Why it could not be sent. */
  failure?: string
}

/** Sends messages one after another as they are written, and keeps those that fail for another try. */
export function useOutbox(deliver: (body: MessageBody, key: string) => Promise<unknown>, fileDesc: string) {
  const items = ref<Outgoing[]>([])

  async function send(item: Outgoing) {
    item.failure = undefined
    try {
      if (item.file && item.body.type === 'IMAGE') {
        const { realAccessUrl } = await upload(item.file, fileDesc)
        item.body = { type: 'IMAGE', content: { ...item.body.content, url: realAccessUrl } }
        item.file = undefined
      }
      await deliver(item.body, item.key)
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
