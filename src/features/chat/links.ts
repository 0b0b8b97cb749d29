import { $navigateTo, openAddress } from '@/common/ui'
import { IMUrl } from '@/features/links/addresses'
import { useUser } from '@/store/user'
import type { CardPlace, Sender } from './messages'

// What the cards and faces of chats and boards lead to. A page that is told so leads back to where it was opened.

export const fromBoard = { isOpenChat: 'true' }

/** A link that came with a message: a page of the app, an address on the web, or the partner's follow-up site. */
export function openMessageLink(url: string, resourceAccessType: string, { openFrom }: CardPlace) {
  const back = openFrom === 'guestbook' ? { ...fromBoard, openType: 'guestbook' } : {}
  const openWeb = (linkUrl: string) => $navigateTo('/pages/web-view/newweb', { ...back, linkUrl })
  if (resourceAccessType === 'Vitanest') return openAddress(url, back)
  if (resourceAccessType === 'Web') return openWeb(url)
  return resourceAccessType === 'IMYunSuiFang' ? openWeb(IMUrl({ mobileNo: useUser().userInfo.mobilePhone })) : undefined
}

/** Doctors see their patients, patients the doctors; nobody sees a colleague or themselves. */
export function openProfile({ userId: id, isDoctor, ihospDoctorId }: Sender, { openFrom, doctorId, ofHospital }: CardPlace) {
  const { userId, role, isAssistant } = useUser()
  if (id === userId) return undefined
  const back = openFrom === 'chat' ? { isImChat: 'true' } : fromBoard
  if (role === 'DOCTOR') {
    if (isDoctor) return undefined
    return $navigateTo(`/pages/doctorIM/me/patient/${ofHospital ? 'detail' : 'phDetail'}`, { id, doctorId: isAssistant ? doctorId : userId, ...back })
  }
  if (!ofHospital) return $navigateTo('/pages/online-shop/patient/phCode', { id, ...back })
  return $navigateTo('/pages/patientIM/newDoctor/detail', { id: ihospDoctorId, cloudUserId: id, ...back })
}
