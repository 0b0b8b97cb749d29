import { ref } from 'vue'
import { useForm } from '@/components/useForm'
import { phoneChecks } from '@/components/useSubmit'
import type { Scence } from './api'
import { useSmsCode } from './useSmsCode'

/** The first of two steps to a new password: the number to which the code goes that confirms it. */
export function usePhoneStep(scence: Scence) {
  const step = ref<1 | 2>(1)
  const phone = useForm({
    name: 'phone',
    isSecret: true,
    start: () => ({ mobilePhone: '' }),
    checks: ({ mobilePhone }) => phoneChecks(mobilePhone),
    async send() {
      if (await sms.send()) step.value = 2
    },
    busyText: '',
  })
  const sms = useSmsCode(scence, () => phone.words.mobilePhone)
  return { step, phone, sms }
}
