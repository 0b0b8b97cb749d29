import { messageOf } from '@/common/request'
import { TAKEN_OVER, UNKNOWN_TASK } from '@/features/counter/api'
import { usePage } from '@/platform/page'
import type { DeskTask } from '@/store/diagnoseDoctor'

export type DeskKind = 'doctor' | 'pharmacist'

/** A doctor may have come from the older desk's address. */
const desks = { doctor: ['/pages/mvrxDoctor/main', '/pages/video-diagnose/doctor/index'], pharmacist: ['/pages/mvrxPh/main'] } as const

/** The page on which a task is worked on, whether it begins or goes on. */
export function taskPage(kind: DeskKind, { communicationType, type }: Pick<DeskTask, 'communicationType' | 'type'>) {
  const isRichtext = communicationType === 'RICHTEXT'
  if (kind === 'doctor') return `/pages/mvrxDoctor/presc/${isRichtext ? 'richtext' : 'index'}` as const
  const isPhoto = type === 'SHOP' || type === 'THIRD_INTERFACE'
  return `/pages/mvrxPh/presc/${isRichtext ? 'richtext' : isPhoto ? 'shop' : 'doctor'}` as const
}

/** The way from the page of a consultation or review back to its desk. */
export function useDesk(kind: DeskKind) {
  const page = usePage()
  async function returnToDesk() {
    for (const desk of desks[kind]) if (await page.backTo(desk)) return
    await page.replace(desks[kind][0])
  }
  return {
    returnToDesk,
    /** A task that nobody knows any more leads back, too, and a prescription that a colleague reviews. */
    readForDesk: <T>(reading: Promise<T>) =>
      reading.catch(async error => {
        if ([UNKNOWN_TASK, TAKEN_OVER].includes(messageOf(error))) await returnToDesk()
        throw error
      }),
  }
}
