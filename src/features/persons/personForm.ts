import { $getIdCardInfo, IdentityCodeValid, isMobile, type Sex } from '@/common/identity'
import type { Flag } from '@/common/records'
import type { Check } from '@/components/useSubmit'
import type { UserPatient } from './records'

// A person as the forms hold it, and as it is saved.

const blank = {
  id: '', userName: '', idCard: '', contactPhone: '', sex: '1' as Sex, age: '', patientRelation: '', tall: '', weight: '',
  liverFun: '1' as Flag | '', kidneyFun: '1' as Flag | '', patientAllergy: '', medicalHistory: '', medicalFamily: '', attachId: '', dimPatientId: '',
}
/** Heights and weights are as they were typed. */
export type PersonDraft = typeof blank

/** What a form begins with: an empty person, or one whom the server knows. */
export function draftOf(person: { [Field in keyof PersonDraft]?: UserPatient[Field] | null } = {}): PersonDraft {
  const fields = Object.entries(blank).map(([field, otherwise]) => [field, String(person[field as keyof PersonDraft] ?? '') || otherwise])
  return Object.fromEntries(fields)
}

const measure = (text: string): number | '' => (Number(text) > 0 ? Number(text) : '')

/** The person to save. A valid identity number tells the sex and the age, whatever stood there. */
export function personOf(draft: PersonDraft) {
  const { sex, age } = IdentityCodeValid(draft.idCard) ? $getIdCardInfo(draft.idCard) : draft
  return { ...draft, sex, age: String(age || ''), tall: measure(draft.tall), weight: measure(draft.weight) }
}

// What every form asks for; each has an order of its own.
export const phoneCheck = ({ contactPhone }: PersonDraft): Check => [!isMobile(contactPhone), '请输入正确的手机号']
export const numberCheck = ({ idCard }: PersonDraft): Check => [idCard && !IdentityCodeValid(idCard), '身份证不合法']
