import { fitsNumber, plainIdCard } from '@/common/identity'
import { $getFileByValue } from '@/common/ui'
import { upload } from '@/components/upload'
import { loading } from '@/platform/notices'
import { confirm } from '@/platform/ownQuestions'
import { UserError } from '@/platform/userError'
import { useUser } from '@/store/user'
import { canUserPatientAdd, getUserPatientInfoByIdCard, idCardOCR } from './api'
import { ownPersons } from './useOwnPersons'

// The real-name check: a photo of the identity card tells who somebody is, and the server whether the user may take that person.

/** What an identity card says, and the photo that shows it. */
export interface Identity {
  userName: string
  idCard: string
  attachId: string
}

function during<T>(text: string, step: Promise<T>) {
  const done = loading(text)
  return step.finally(done)
}

export async function readIdentity(photo: File): Promise<Identity> {
  const { attachId, realAccessUrl } = await during('正在上传图片', upload(photo, '实名认证'))
  const read = await during('正在读取身份信息', idCardOCR({ str: $getFileByValue(realAccessUrl) }))
  if (!read?.IdNum) throw new UserError('身份信息读取失败，请重新上传')
  return { userName: read.Name, idCard: plainIdCard(read.IdNum), attachId }
}

export const confirmIdentity = ({ userName, idCard }: Identity, note = '*身份信息一旦确认，提交之后不可修改') =>
  confirm(`姓 名：${userName}\n身份证：${idCard}\n\n${note}`, { title: '确认身份信息' })

/** Why the user may not take a person with this number, or else the person whom the server knows under it. */
export async function lookUp(idCard: string) {
  const refusal = await canUserPatientAdd({ cloudUserId: useUser().userId, idCard })
  return refusal ? { refusal } : { known: await getUserPatientInfoByIdCard({ idCard }) }
}

/** What the user has told of whoever has this number: under it, or of the only person of that name who has none yet and may have this one. */
export async function toldOf(idCard: string, userName: string) {
  const known = await getUserPatientInfoByIdCard({ idCard })
  if (known) return known
  const persons = await ownPersons()
  const possible = persons.filter(person => person.userName === userName && !person.idCard && fitsNumber(idCard, person))
  return possible.length === 1 ? possible[0] : null
}
