/*
 * Works out which kind of professional is signed in and puts together that person's profile. The
 * flags are computed from the user store; the loaded record is laid over the stored user data,
 * except for an assistant, whose details come from the store alone.
 */
import { computed } from 'vue'
import { useLoad } from '@/components/useLoad'
import type { UserInfo } from '@/store/records'
import { useUser } from '@/store/user'
import { getDoctorInfo, getIhospDoctorByDocId } from './api'
import type { ConsultDoctor } from './records'

export type OwnProfile = Partial<UserInfo & ConsultDoctor>

/** The signed-in doctor, assistant or pharmacist. */
export function useOwnProfile() {
  const user = useUser()
  const isPh = computed(() => user.isPharmacist)
  const isDoctor = computed(() => user.isKnown && !user.isAssistant && !isPh.value)
  /** Whoever registers patients has a doctor's account too, and advises no drugs. */
  const isAdviser = computed(() => isDoctor.value && (user.userInfo.doctorServiceType ?? 'DOCTOR') === 'DOCTOR')

  const record = useLoad<OwnProfile>(() => (isPh.value ? getDoctorInfo({ id: user.userId }) : getIhospDoctorByDocId({ doctorId: user.userId })))

  return {
    isPh,
    isDoctor,
    isAdviser,
    profile: computed<OwnProfile>(() => ({ ...user.userInfo, ...(user.isAssistant ? user.assistant : record.data) })),
    // Does nothing until the user is known, nor for assistants, whose profile leaves the record
    // out.
    reload: async () => void (user.isKnown && !user.isAssistant && (await record.reload())),
  }
}
