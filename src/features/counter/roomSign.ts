import { isUnanswered } from '@/common/request'
import { $navigateTo, $simpleToast } from '@/common/ui'
import { loading } from '@/platform/notices'
import { untilAnswered } from '@/platform/patience'
import { useUser } from '@/store/user'
import { getTxSig } from './api'

/** Learns the signature for the video rooms; answers whether there is one. */
async function readRoomSign() {
  const user = useUser()
  const sign = await getTxSig({ id: user.userInfo.id ?? user.userId })
  if (sign?.user) user.txSign = sign
  return !!sign?.user
}

/** Whoever asks for a consultation needs it. Answers whether it is there. */
export async function ensureRoomSign() {
  if (!useUser().userId) {
    $simpleToast('请先登录')
    await $navigateTo('/pages/user/login', { returnUrl: '/pages/remotePresc/doctor' })
    return false
  }
  const done = loading('请稍候')
  const isThere = await readRoomSign().catch(() => false)
  done()
  if (!isThere) $simpleToast('获取txSign 失败,请稍后重试')
  return isThere
}

/** The same in the middle of a consultation, which no lost answer ends. */
export async function keepRoomSign(isWanted: () => boolean) {
  const orRefused = (error: unknown) => {
    if (isUnanswered(error)) throw error
    return false
  }
  return !!useUser().txSign.sig || !!(await untilAnswered(() => readRoomSign().catch(orRefused), isWanted))
}
