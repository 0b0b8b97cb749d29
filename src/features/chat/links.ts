import { $navigateTo, openAddress } from '@/common/ui'
import { IMUrl } from '@/features/links/addresses'
import { useUser } from '@/store/user'
import type { CardPlace, Sender } from './messages'

// What the cards and faces of chats and boards lead to. A page that is told so leads back to where it was opened.

/** A link that came with a message: a page of the app, an address on the web, or the partner's follow-up site. */
export function openMessageLink(url: string, resourceAccessType: string, { opener }: CardPlace) {
  const back = opener === 'board' ? { openedBy: opener } : {}
  const openWeb = (linkUrl: string) => $navigateTo('/pages/web-view/newweb', { ...back, linkUrl })
  if (resourceAccessType === 'Vitanest') return openAddress(url, back)
  if (resourceAccessType === 'Web') return openWeb(url)
  return resourceAccessType === 'IMYunSuiFang' ? openWeb(IMUrl({ mobileNo: useUser().userInfo.mobilePhone })) : undefined
}

/** Doctors see their patients, patients the doctors; nobody sees a colleague or themselves. */
export function openProfile({ userId: id, isDoctor, ihospDoctorId }: Sender, { opener: openedBy, staff, doctorId, ofHospital }: CardPlace) {
  const { userId, isAssistant } = useUser()
  if (id === userId) return undefined
  if (staff) {
    if (isDoctor) return undefined
    return $navigateTo(`/pages/doctorIM/me/patient/${ofHospital ? 'detail' : 'phDetail'}`, { id, doctorId: isAssistant ? doctorId : userId, openedBy })
  }
  if (!ofHospital) return $navigateTo('/pages/online-shop/patient/phCode', { id, openedBy })
  return $navigateTo('/pages/patientIM/newDoctor/detail', { id: ihospDoctorId, cloudUserId: id, openedBy })
}
