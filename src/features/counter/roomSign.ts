import { $navigateTo, $simpleToast } from '@/common/ui'
import { loading } from '@/platform/notices'
import { useUser } from '@/store/user'
import { getTxSig } from './api'

/** Whoever asks for a consultation needs the signature for its video room. Answers whether it is there. */
export async function ensureRoomSign() {
  const user = useUser()
  if (!user.userId) {
    $simpleToast('请先登录')
    await $navigateTo('/pages/user/login', { returnUrl: '/pages/remotePresc/doctor' })
    return false
  }
  const done = loading('请稍候')
  const sign = await getTxSig({ id: user.userInfo.id ?? user.userId }).catch(() => null)
  done()
  if (sign?.user) user.txSign = sign
  else $simpleToast('获取txSign 失败,请稍后重试')
  return !!sign?.user
}
