import { computed, shallowRef, type Ref } from 'vue'
import { useEvent } from '@/common/bus'
import type { MessageBody } from '@/platform/chat/records'
import { useOutgoing, type Outgoing, type Receiver } from '@/store/outgoing'
import type { ShownMessage } from './messages'
import { add, nameOf, sendAgain } from './outgoing'

interface Options {
  /** What was read from the server. */
  read: Readonly<Ref<{ key?: string }[]>>
  wording: (item: Outgoing) => ShownMessage
}

/** What leaves from a chat or board: who left it and comes back finds what could not be sent. */
export function useOutbox(receiver: () => Receiver, { read, wording }: Options) {
  const outgoing = useOutgoing()
  const isFor = (item: Outgoing) => nameOf(item.receiver) === nameOf(receiver())

  /** The server has them; the screen may still have to read them there. */
  const sent = shallowRef<Outgoing[]>([])
  const isRead = ({ key }: Outgoing) => !!read.value.findLast(message => message.key === key)
  useEvent('messageSent', item => isFor(item) && (sent.value = [...sent.value, item]))

  const waiting = computed(() => outgoing.own.filter(isFor))

  const write = (body: MessageBody, file?: File) => add(receiver(), body, file)

  return {
    sent,
    waiting,
    /** Below what was read: what has left, and what is on its way. */
    shown: computed((): ShownMessage[] => [...sent.value.filter(item => !isRead(item)).map(wording), ...waiting.value.map(item => ({ ...wording(item), outgoing: item }))]),
    /**
     * What is read from the server is on its way no more, even when the answer to it was lost. `earlier` had left before the question: it
     * is among them, also where the server names no message.
     */
    settle(found: { key?: string }[], earlier: Outgoing[] = []) {
      waiting.value.filter(({ key }) => found.some(message => message.key === key)).forEach(outgoing.discard)
      sent.value = sent.value.filter(item => !earlier.includes(item))
    },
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
