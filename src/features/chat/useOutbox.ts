import { computed, ref } from 'vue'
import { useEvent } from '@/common/bus'
import type { MessageBody } from '@/platform/chat/records'
import { useUser } from '@/store/user'
import { useOutgoing, type Outgoing, type Receiver } from './outgoing'

function nameOf(receiver: Receiver) {
  if ('chatId' in receiver) return receiver.chatId
  return 'way' in receiver ? `${receiver.way} ${receiver.consultationId}` : `${receiver.toUserId} ${receiver.doctorId}`
}

/** What leaves from a chat or board: who left it and comes back finds what could not be sent. */
export function useOutbox(receiver: () => Receiver) {
  const outgoing = useOutgoing()
  const { userId } = useUser()
  const isFor = (item: Outgoing) => item.sender === userId && nameOf(item.receiver) === nameOf(receiver())

  /** The server has them, while the screen is still to read them there. */
  const sent = ref<Outgoing[]>([])
  useEvent('messageSent', item => isFor(item) && sent.value.push(item))

  const waiting = computed(() => outgoing.items.filter(isFor))

  const add = (body: MessageBody, file?: File) => outgoing.add(receiver(), body, file)

  return {
    sent,
    waiting,
    /** What is read from the server is on its way no more, even when the answer to it was lost. */
    settle: (found: { key?: string }[]) => waiting.value.filter(({ key }) => found.some(message => message.key === key)).forEach(outgoing.discard),
    add,
    send: outgoing.send,
    discard: outgoing.discard,
    sendText: (text: string) => add({ type: 'TEXT', content: text }),
    async sendPictures(files: File[]) {
      for (const file of files) {
        const { width, height } = await createImageBitmap(file)
        await add({ type: 'IMAGE', content: { url: URL.createObjectURL(file), width, height } }, file)
      }
    },
  }
}
