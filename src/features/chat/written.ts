/*
 * Sends one text or picture by the route its task names: `partner` gets flat fields, while the
 * other ways get a JSON string as `body`, and the caller receives the promise of the chosen call.
 */
import { MessageType } from '@/common/push'
import { $getFileByValue } from '@/common/ui'
import type { MessageBody } from '@/platform/chat/records'
import type { WrittenTask } from '@/store/outgoing'
import { sendDoctorMsg, sendMsg, sendMsgToDoctor } from './api'

/** Sends a text or a picture. */
export function write({ consultationId, way, reciveUserId }: WrittenTask, sender: string, key: string, { type, content }: MessageBody) {
  const isPicture = type === 'IMAGE'
  // A picture is told by its url alone, so its width and height stay behind.
  const said = isPicture ? content.url : String(content)
  if (way === 'partner') {
    return sendMsgToDoctor({
      outOrderId: consultationId,
      prescReqSystem: 'MVRX',
      fromUserId: sender,
      key,
      ...(isPicture ? { msgType: 'LEAVE_MSG_TYPE_IMG', msgContent: $getFileByValue(said) } : { msgType: 'LEAVE_MSG_TYPE_TXT', msgContent: said }),
    })
  }
  const body = JSON.stringify({ cmd: String(MessageType.chatLine), content: { msgType: isPicture ? 'image' : 'txt', msgContent: said, cid: consultationId } })
  // For a picture the spread adds nothing: neither `msgType` nor `reciveUserId` goes beside
  // `body`.
  return (way === 'doctor' ? sendDoctorMsg : sendMsg)({ requestId: consultationId, sendUserId: sender, key, body, ...(!isPicture && { msgType: 'txt', reciveUserId }) })
}
