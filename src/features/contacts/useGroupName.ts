import { rowsOf } from '@/common/records'
import { useForm } from '@/components/useForm'
import { contactService } from './contactService'
import { nameOf, type PatientGroup } from './records'

interface Outcome {
  /** What to say when nothing was written. */
  missing: string
  success: string
  sent: () => unknown
}

/** Gives a group another name, wherever that is done. An assistant may have given it one meanwhile. */
export function useGroupName(group: PatientGroup, doctorId: string | undefined, { missing, ...outcome }: Outcome) {
  const service = contactService(doctorId)
  return useForm({
    name: 'groupName',
    about: () => group.id,
    shared: {
      wordsOf: (known?: PatientGroup | null) => ({ groupName: nameOf(known ?? group) }),
      read: async () => rowsOf(await service.groups()).find(({ id }) => id === group.id),
      labels: { groupName: '分组名称' },
    },
    checks: ({ groupName }) => [[!groupName.trim(), missing]],
    send: ({ groupName }, readVersion) => service.renameGroup(group.id, groupName.trim(), readVersion),
    ...outcome,
  })
}
