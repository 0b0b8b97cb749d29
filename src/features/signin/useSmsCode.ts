import { computed, ref } from 'vue'
import { now } from '@/common/clock'
import { messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { useCountdown } from '@/components/useCountdown'
import { getSmsCheckCode, type Scence } from './api'

/** The button that sends an SMS code and then waits before it can send the next one. */
export function useSmsCode(scence: Scence, mobilePhone: () => string, seconds = 59) {
  const until = ref(0)
  const sending = ref(false)
  const countdown = useCountdown(() => until.value)

  function wait() {
    until.value = now().getTime() + seconds * 1000
    countdown.refresh()
  }

  /** Answers whether a code is on its way. */
  async function send() {
    if (sending.value || countdown.seconds.value) return false
    sending.value = true
    try {
      await getSmsCheckCode({ mobilePhone: mobilePhone(), scence })
      wait()
      return true
    } catch (error) {
      $simpleToast(messageOf(error))
      return false
    } finally {
      sending.value = false
    }
  }

  return {
    send,
    wait,
    stop: () => void (until.value = 0),
    disabled: computed(() => sending.value || countdown.seconds.value > 0),
    /** Counts from 60 on, also where the button is free after 59 seconds. */
    label: computed(() => (countdown.seconds.value ? `${countdown.seconds.value + 60 - seconds}秒后重新获取` : '获取验证码')),
  }
}
