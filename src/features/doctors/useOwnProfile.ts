import { computed } from 'vue'
import { useLoad } from '@/components/useLoad'
import { getDoctorInfo } from '@/store/imApi'
import { useTxIm } from '@/store/txIm'
import { useUser, type UserInfo } from '@/store/user'
import { getIhospDoctorByDocId } from './api'
import type { ConsultDoctor } from './records'

export type OwnProfile = Partial<UserInfo & ConsultDoctor>

/** The signed-in doctor, assistant or pharmacist. The chat tells late which of them it is; the user's own record tells a pharmacist at once. */
export function useOwnProfile() {
  const user = useUser()
  const txIm = useTxIm()
  const isPh = computed(() => txIm.isPh || user.isPharmacist)
  const isDoctor = computed(() => !txIm.isAss && !isPh.value)

  const record = useLoad<OwnProfile>(
    () => (isPh.value ? getDoctorInfo({ id: user.userId }) : getIhospDoctorByDocId({ doctorId: user.userId })),
  )

  return {
    isPh,
    isDoctor,
    profile: computed<OwnProfile>(() => ({ ...user.userInfo, ...(txIm.isAss ? txIm.assInfo : record.data) })),
    reload: async () => void (txIm.isAss || (await record.reload())),
  }
}
