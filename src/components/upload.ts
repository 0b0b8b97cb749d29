import { caller } from '@/common/caller'
import * as base from '@/common/endpoints/base'
import type { UploadedFile } from '@/common/records'
import { addressOf, checkSession, isRefused, messageOf, RequestError } from '@/common/request'
import { uploadFile } from '@/platform/http'
import { loading, $simpleToast } from '@/platform/notices'
import { choosePictures, type PictureChoice } from '@/platform/pictures'
import { UserError } from '@/platform/userError'

/** Sends one file to a file server; `fileDesc` names in a few words what it is. */
export async function upload(file: File, fileDesc: string, key: string = base.fileUpload, fields: Record<string, string> = {}): Promise<UploadedFile> {
  const asker = caller()
  const { status, body } = await uploadFile(addressOf(key), file, { fileDesc, userId: asker.recordId ?? '', ...fields }).catch(() => {
    throw new RequestError('上传失败，请检查网络')
  })
  const reply = body as { resultCode?: number; resultMessage?: string; data?: UploadedFile }
  checkSession(asker, reply?.resultCode)
  if (status !== 200 || Number(reply?.resultCode) !== 0 || !reply.data)
    throw new RequestError(reply?.resultMessage || '上传失败', reply?.resultCode ? String(reply.resultCode) : undefined)
  return reply.data
}

/** Sends several at once, in their order. Those that fail are named, with the server's reason; the others stay. */
export async function uploadAll(files: File[], fileDesc: string, key?: string, fields?: Record<string, string>) {
  const done = loading('上传中...')
  const results = await Promise.allSettled(files.map(file => upload(file, fileDesc, key, fields)))
  done()
  const failures = results.flatMap((result, index) => (result.status === 'rejected' ? [{ place: index + 1, error: result.reason as unknown }] : []))
  const refusal = failures.find(({ error }) => isRefused(error))
  if (failures.length) $simpleToast(`第${failures.map(({ place }) => place).join('、')}张图片上传失败${refusal ? `：${messageOf(refusal.error)}` : ''}`)
  return results.flatMap(result => (result.status === 'fulfilled' ? [result.value] : []))
}

/** Lets the user pick pictures and sends them. Whoever picks one that nobody could look at is told so. */
export const pickAndUpload = async (fileDesc: string, choice?: PictureChoice, key?: string, fields?: Record<string, string>) => {
  const files = await choosePictures(choice).catch((error: unknown) => {
    if (!(error instanceof UserError)) throw error
    $simpleToast(error.message)
    return []
  })
  return files.length ? uploadAll(files, fileDesc, key, fields) : []
}
