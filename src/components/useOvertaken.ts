import { watch } from 'vue'
import { $simpleToast } from '@/platform/notices'
import { usePage } from '@/platform/page'

/** Leaves a form about something that has ended on another phone: the page below tells what became of it. `ended` says so once nothing is left to send. */
export function useOvertaken(ended: () => string | false | undefined) {
  const page = usePage()
  watch(ended, text => {
    if (!text || page.closed) return
    $simpleToast(text)
    void page.close()
  })
}
