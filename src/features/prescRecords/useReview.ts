import { appVersion } from '@/common/settings'
import { $storage } from '@/common/storage'
import { useSubmit } from '@/components/useSubmit'
import { orTakeBack, useCreateTask } from '@/features/counter/createTask'
import { systemInfo } from '@/platform/device'
import { usePage } from '@/platform/page'
import { submitPrescPharmacistAuthApp } from './api'

/** What requests from a prescription tell of the phone. */
export const phoneFacts = () => ({ terminalId: String($storage.get('terminalId') ?? ''), version: appVersion, equipmentModel: systemInfo().model })

/** Has a partner's prescription reviewed, and waits for the pharmacist. */
export function useReview() {
  const page = usePage()
  const createTask = useCreateTask('审方')
  return useSubmit(async (prescId: string) => {
    const taskId = await createTask(clearFlag => submitPrescPharmacistAuthApp({ clearFlag, prescId, terminalType: 'APP', ...phoneFacts() }), prescId)
    if (taskId) await orTakeBack(taskId, page.open('/pages/remotePresc/txVideo/third', { taskId }))
  })
}
