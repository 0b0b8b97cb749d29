import { computed, ref } from 'vue'
import { useEvent } from '@/common/bus'
import type { MessageBody } from '@/platform/chat/records'
import { useOutgoing, type Outgoing, type Receiver } from '@/store/outgoing'
import { add, nameOf, sendAgain } from './outgoing'

/** What leaves from a chat or board: who left it and comes back finds what could not be sent. */
export function useOutbox(receiver: () => Receiver) {
  const outgoing = useOutgoing()
  const isFor = (item: Outgoing) => nameOf(item.receiver) === nameOf(receiver())

  /** The server has them, while the screen is still to read them there. */
  const sent = ref<Outgoing[]>([])
  useEvent('messageSent', item => isFor(item) && sent.value.push(item))

  const waiting = computed(() => outgoing.own.filter(isFor))

  const write = (body: MessageBody, file?: File) => add(receiver(), body, file)

  return {
    sent,
    waiting,
    /** What is read from the server is on its way no more, even when the answer to it was lost. */
    settle: (found: { key?: string }[]) => waiting.value.filter(({ key }) => found.some(message => message.key === key)).forEach(outgoing.discard),
    add: write,
    send: sendAgain,
    discard: outgoing.discard,
    sendText: (text: string) => write({ type: 'TEXT', content: text }),
    async sendPictures(files: File[]) {
      for (const file of files) {
        const { width, height } = await createImageBitmap(file)
        await write({ type: 'IMAGE', content: { url: URL.createObjectURL(file), width, height } }, file)
      }
    },
  }
}
