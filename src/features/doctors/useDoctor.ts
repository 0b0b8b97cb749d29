import { useEvent } from '@/common/bus'
import { useLoad } from '@/components/useLoad'
import { whenSeen } from '@/components/whenSeen'
import { onShow } from '@/platform/page'
import type { Opened } from '@/platform/pages'
import { useChats } from '@/store/chats'
import { useUser } from '@/store/user'
import { getIhospDoctorByDocId, getIhospDoctorById } from './api'

export interface DoctorQuery extends Opened {
  id?: string
  cloudUserId?: string
}

/** The doctor whom a page is about. Above a board that is the board's doctor, whatever the address says. */
export function useDoctor({ id = '', cloudUserId = '', openedBy }: DoctorQuery) {
  const board = openedBy === 'board' ? useChats().board : null
  const ids = board ? { id: board.ihospDoctorId ?? '', cloudUserId: board.doctorId } : { id, cloudUserId }

  const doctor = useLoad(() =>
    ids.id ? getIhospDoctorById({ doctorUserId: ids.cloudUserId, ihospDoctorId: ids.id, patientUserId: useUser().userId }) : getIhospDoctorByDocId({ doctorId: ids.cloudUserId }),
  )
  onShow(doctor.reload)
  // The number of followers has changed.
  const hear = whenSeen(doctor.reload)
  useEvent('doctorFollowed', ({ doctorId }) => doctorId === ids.cloudUserId && hear())

  return { ...ids, doctor }
}
