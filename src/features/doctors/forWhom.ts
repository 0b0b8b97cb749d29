import { shallowRef, watch, watchEffect } from 'vue'
import { usePage } from '@/platform/page'
import { untilAnswered } from '@/platform/patience'
import { currentPage } from '@/platform/stack'
import { useUser } from '@/store/user'
import type { ConsultDoctor } from './records'
import { servedDoctors } from './useServedDoctors'

// An assistant of several doctors reads below the title of each page for whom she acts there.

const served = shallowRef<ConsultDoctor[]>([])

function noteFor(...doctorIds: unknown[]) {
  const doctor = served.value.length > 1 && served.value.find(({ cloudUserId }) => doctorIds.includes(cloudUserId))
  return doctor ? `为${doctor.doctorName}医生操作` : ''
}

let isFollowing = false
/** Names the doctor of every page that was opened for one. */
export function followServed() {
  if (isFollowing) return
  isFollowing = true
  const user = useUser()
  watch(
    () => (user.isAssistant ? user.assistant.id : undefined),
    async id => {
      served.value = []
      const isWanted = () => user.assistant.id === id
      const found = id && (await untilAnswered(servedDoctors, isWanted))
      if (found && isWanted()) served.value = found
    },
    { immediate: true },
  )
  watchEffect(() => {
    const page = currentPage()
    // A patient's page names the doctor whom its user asks.
    const note = page && !page.path.startsWith('pages/patientIM/') && noteFor(page.query.doctorId, page.query.id)
    if (note) page.note = note
  })
}

/** The same for a page that learns later whose patient it is about. */
export function useForWhom(doctorId: () => string | undefined) {
  const page = usePage()
  watchEffect(() => page.setNote(noteFor(doctorId())))
}
