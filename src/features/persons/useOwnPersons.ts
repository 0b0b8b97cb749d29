import { type Ref, watch } from 'vue'
import { rowsOf } from '@/common/records'
import { useLoad } from '@/components/useLoad'
import { onShow } from '@/platform/page'
import { dropDrafts } from '@/store/drafts'
import { useUser } from '@/store/user'
import { queryUserPatientInfoList } from './api'
import type { UserPatient } from './records'

/** All whom the user keeps. */
export const ownPersons = async () => rowsOf(await queryUserPatientInfoList({ cloudUserId: useUser().userId, pageNo: 0, pageSize: 0 }))

/**
 * The same for a page that acts for one of them, whose record is taken as it stands whenever the page is seen: it may be changed where one
 * is chosen, or on another phone. Who was deleted there is chosen no more, and what was written for them goes too.
 */
export function useOwnPersons(chosen: Ref<Partial<UserPatient> | undefined>) {
  const persons = useLoad(ownPersons)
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
