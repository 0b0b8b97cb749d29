import { emit, on } from '@/common/bus'
import { now } from '@/common/clock'
import { isRefused, messageOf, RequestError } from '@/common/request'
import { upload } from '@/components/upload'
import { sendMessage, SignedOut } from '@/platform/chat/client'
import type { MessageBody } from '@/platform/chat/records'
import { downloadFile } from '@/platform/http'
import { networkType, onNetworkChange } from '@/platform/network'
import { pause } from '@/platform/pause'
import { keepFile, keptFile } from '@/platform/storage'
import { Refusal, UserError } from '@/platform/userError'
import { addLeaveMsg, type LeaveMsgType } from '@/store/boardApi'
import { useOutgoing, type Outgoing, type Receiver } from '@/store/outgoing'
import { useUser } from '@/store/user'
import { write } from './written'

// Brings messages on their way. No reload loses one, none is sent twice, and those for one receiver arrive in the order in which they
// were written.

declare module '@/common/bus' {
  interface AppEvents {
    /** The server has taken a message from this phone. */
    messageSent: Outgoing
  }
}

export function nameOf(receiver: Receiver) {
  if ('chatId' in receiver) return receiver.chatId
  return 'way' in receiver ? `${receiver.way} ${receiver.consultationId}` : `${receiver.toUserId} ${receiver.doctorId}`
}

// --- one message ------------------------------------------------------------------------------------

/** How a message travels to a board. */
function noteOf({ type, content }: MessageBody): { msgType: LeaveMsgType; msgJson: string } {
  if (type === 'TEXT') return { msgType: 'LEAVE_MSG_TYPE_TXT', msgJson: content }
  if (type === 'IMAGE') return { msgType: 'LEAVE_MSG_TYPE_IMG', msgJson: content.url }
  return { msgType: type as LeaveMsgType, msgJson: JSON.stringify({ templateType: type, ...content }) }
}

function deliver({ receiver, sender, key, body }: Outgoing): Promise<unknown> {
  if ('chatId' in receiver) return sendMessage({ ...receiver, key, body })
  return 'way' in receiver ? write(receiver, sender, key, body) : addLeaveMsg({ ...receiver, key, ...noteOf(body) })
}

/** What the file server calls a picture. */
const pictureName = (receiver: Receiver) => ('chatId' in receiver ? '聊天图片' : 'way' in receiver && receiver.way === 'partner' ? 'radazav' : '留言板')

/** The picture of a message, as long as only this phone has it. */
const ownPicture = ({ body }: Outgoing) => (body.type === 'IMAGE' && body.content.url.startsWith('blob:') ? body.content : undefined)

async function uploadPicture(item: Outgoing) {
  const picture = ownPicture(item)
  if (!picture) return
  const file = await downloadFile(picture.url).catch(() => {
    throw new Refusal('图片已失效，请重新选择')
  })
  const { realAccessUrl } = await upload(new File([file], 'picture.jpg', { type: file.type }), pictureName(item.receiver))
  URL.revokeObjectURL(picture.url)
  picture.url = realAccessUrl
}

async function recallPicture(item: Outgoing) {
  const picture = ownPicture(item)
  const file = picture && (await keptFile(item.key).catch(() => undefined))
  if (file) picture.url = URL.createObjectURL(file)
}
let recalled: Promise<unknown> | undefined
/** A reload empties the phone's memory, not its storage. */
const recallPictures = () => (recalled ??= Promise.all(useOutgoing().items.map(recallPicture)))

/** Whoever leaves or reloads the app ends its requests, which is no failure. */
let leaving = false
for (const event of ['pagehide', 'pageshow']) addEventListener(event, () => (leaving = event === 'pagehide'))

/** Who only has to sign in again has the message sent then. */
const isSignedOut = (error: unknown) => error instanceof SignedOut || (error instanceof RequestError && error.isSessionEnd)

/** To ask again changes nothing. */
const isRefusal = (error: unknown) => !(error instanceof UserError) || error instanceof Refusal || isRefused(error)

/** Answers whether it is the turn of those behind it. */
async function send(item: Outgoing) {
  try {
    await uploadPicture(item)
    // Somebody else may have signed in meanwhile.
    if (useUser().userId !== item.sender) return false
    await deliver(item)
    emit('messageSent', item)
    useOutgoing().discard(item)
    return true
  } catch (error) {
    // The app hears that it is left only after its requests have ended.
    await pause(0)
    if (leaving || isSignedOut(error)) return false
    Object.assign(item, { failure: messageOf(error, '发送失败'), isRefused: isRefusal(error) })
    // A picture too large for a poor network holds up no words.
    return item.isRefused || (!!ownPicture(item) && networkType() !== 'none')
  }
}

// --- their order ------------------------------------------------------------------------------------

const [FIRST_PAUSE, LONGEST_PAUSE] = [15_000, 600_000]
let wait = FIRST_PAUSE
let timer: ReturnType<typeof setTimeout> | undefined

/** The network tells when it is back; a server that gave no answer doesn't. */
function tryLater() {
  if (networkType() === 'none') return
  timer ??= setTimeout(() => {
    timer = undefined
    wait = Math.min(wait * 2, LONGEST_PAUSE)
    resume()
  }, wait)
}

const isWaiting = ({ failure, isRefused }: Outgoing) => !!failure && !isRefused

/** Whom something is being sent to. */
const served = new Set<string>()

const unsentFor = (name: string) => useOutgoing().own.filter(({ receiver }) => nameOf(receiver) === name)

async function sendInOrder(name: string) {
  await recallPictures()
  for (const item of unsentFor(name).filter(isWaiting)) item.failure = undefined
  const next = () => unsentFor(name).find(({ failure }) => !failure)
  for (let item = next(); item; item = next()) {
    if (await send(item)) continue
    for (const other of unsentFor(name)) other.failure ??= item.failure
    return
  }
}

/** Sends what one receiver is to get, one after the other, beginning with what found no way before. */
async function serve(name: string) {
  if (served.has(name)) return
  served.add(name)
  await sendInOrder(name).finally(() => served.delete(name))
  if (unsentFor(name).some(isWaiting)) tryLater()
}

/** Sends all that has found no way yet. What was refused waits until its writer says so. */
export function resume() {
  const { userId } = useUser()
  if (!userId) return
  const outgoing = useOutgoing()
  // Anybody else on the phone ends what its former user wrote.
  outgoing.items.filter(({ sender }) => sender !== userId).forEach(outgoing.discard)
  for (const name of new Set(outgoing.items.map(({ receiver }) => nameOf(receiver)))) void serve(name)
}

function resumeSoon() {
  wait = FIRST_PAUSE
  resume()
}
on('pushRestored', resumeSoon)
onNetworkChange(connected => connected && resumeSoon())

// --- what users do ----------------------------------------------------------------------------------

/** Takes a message over, with the file of its picture. What is seen as on its way has been kept. */
export async function add(receiver: Receiver, body: MessageBody, file?: File) {
  const key = crypto.randomUUID()
  if (file) await keepFile(key, file).catch(() => {})
  useOutgoing().items.push({ key, sender: useUser().userId, receiver, time: now().getTime(), body })
  void serve(nameOf(receiver))
}

/** Its writer wants it sent now, and with it what was written before. */
export function sendAgain(item: Outgoing) {
  Object.assign(item, { failure: undefined, isRefused: false })
  resumeSoon()
}
