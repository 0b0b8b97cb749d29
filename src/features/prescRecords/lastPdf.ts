import { $getFileByValue } from '@/common/ui'
import { openDocument } from '@/platform/documents'
import { usePage } from '@/platform/page'
import { UserError } from '@/platform/userError'
import { getLastPdf } from './api'

/** Answers how to show a prescription's newest document above this page. */
export function useLastPdf() {
  const page = usePage()
  return async (id: string) => {
    const path = await getLastPdf({ id })
    if (!path) throw new UserError('处方文件不存在')
    if (page.visible) await openDocument($getFileByValue(path), '处方')
  }
}
