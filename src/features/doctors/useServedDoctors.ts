import { rowsOf } from '@/common/records'
import { messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { actionSheet, loading } from '@/platform/notices'
import { usePage } from '@/platform/page'
import { useUser } from '@/store/user'
import { getIhospDoctorListByAssId } from './api'
import type { ConsultDoctor } from './records'

/** The doctors whom the signed-in assistant serves, loaded when they are first needed; who serves none is told that this isn't allowed. */
export function useServedDoctors(refusal = '您没有权限开用药建议') {
  const page = usePage()
  let doctors: ConsultDoctor[] = []

  async function served() {
    if (!doctors.length) doctors = rowsOf(await getIhospDoctorListByAssId({ id: useUser().assistant.id ?? '', pageNo: 1, pageSize: 0 }))
    return doctors
  }

  async function load() {
    const done = loading()
    try {
      if (!(await served()).length) $simpleToast(refusal)
    } catch (error) {
      $simpleToast(messageOf(error))
    } finally {
      done()
    }
  }

  /** For whom the assistant acts: the only doctor, or the one chosen from the list. */
  async function chooseDoctor(): Promise<ConsultDoctor | undefined> {
    if (!doctors.length) await load()
    if (!page.visible) return undefined
    if (doctors.length < 2) return doctors[0]
    return actionSheet(doctors, undefined, { textOf: ({ doctorName }) => doctorName })
  }

  return { served, chooseDoctor }
}
