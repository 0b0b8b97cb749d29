import { messageOf } from '@/common/request'
import { $redirectTo } from '@/common/ui'
import { UNKNOWN_TASK } from '@/features/counter/api'
import { backTo } from '@/platform/stack'
import type { CurrentTask } from '@/store/diagnoseDoctor'

export type DeskKind = 'doctor' | 'pharmacist'

const desks = { doctor: '/pages/mvrxDoctor/main', pharmacist: '/pages/mvrxPh/main' }

/** The page on which a task is worked on, whether it begins or goes on. */
export function taskPage(kind: DeskKind, { communicationType, type }: Pick<CurrentTask, 'communicationType' | 'type'>) {
  const isRichtext = communicationType === 'RICHTEXT'
  if (kind === 'doctor') return `/pages/mvrxDoctor/presc/${isRichtext ? 'richtext' : 'index'}`
  const isPhoto = type === 'SHOP' || type === 'THIRD_INTERFACE'
  return `/pages/mvrxPh/presc/${isRichtext ? 'richtext' : isPhoto ? 'shop' : 'doctor'}`
}

/** Ends a consultation's or review's page: its desk is seen again. */
export async function returnToDesk(kind: DeskKind) {
  if (!(await backTo(desks[kind]))) await $redirectTo(desks[kind])
}

/** A task that nobody knows any more leads back to the desk. */
export const readForDesk = <T>(kind: DeskKind, reading: Promise<T>) =>
  reading.catch(async error => {
    if (messageOf(error) === UNKNOWN_TASK) await returnToDesk(kind)
    throw error
  })
