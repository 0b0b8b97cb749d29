import { type Ref, watch } from 'vue'
import { rowsOf } from '@/common/records'
import { useLoad } from '@/components/useLoad'
import { onShow } from '@/platform/page'
import { dropDrafts } from '@/store/drafts'
import { useUser } from '@/store/user'
import { queryUserPatientInfoList } from './api'
import type { UserPatient } from './records'

/**
 * All whom a user keeps, and among them the one for whom a page acts: as the record stands whenever the page is seen, since it may be
 * changed where one is chosen, or on another phone. Who was deleted there is chosen no more, and what was written for them goes too.
 */
export function useOwnPersons(chosen: Ref<Partial<UserPatient> | undefined>) {
  const persons = useLoad(async () => rowsOf(await queryUserPatientInfoList({ cloudUserId: useUser().userId, pageNo: 0, pageSize: 0 })))
  onShow(persons.reload)
  watch(
    () => persons.data,
    all => {
      const id = chosen.value?.id
      if (!all || !id) return
      chosen.value = all.find(person => person.id === id)
      if (!chosen.value) dropDrafts(id)
    },
  )
  return persons
}
