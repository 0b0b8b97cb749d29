import { $getIdCardInfo, ageText, IdentityCodeValid, isMobile, type Sex, yearsOf } from '@/common/identity'
import type { Flag } from '@/common/records'
import type { Check } from '@/components/useSubmit'
import type { UserPatient } from './records'

// A person as the forms hold it, and as it is saved.

const blank = {
  id: '',
  userName: '',
  idCard: '',
  contactPhone: '',
  sex: '1' as Sex,
  age: '',
  birthday: '',
  patientRelation: '',
  tall: '' as number | '',
  weight: '' as number | '',
  liverFun: '' as Flag | '',
  kidneyFun: '' as Flag | '',
  patientAllergy: '',
  medicalHistory: '',
  medicalFamily: '',
  attachId: '',
  dimPatientId: '',
}
export type PersonDraft = typeof blank

/** What a form begins with: an empty person, or one whom the server knows. */
export function draftOf(person: { [Field in keyof PersonDraft]?: UserPatient[Field] | null } = {}): PersonDraft {
  const fields = Object.entries(blank).map(([field, otherwise]) => [field, String(person[field as keyof PersonDraft] ?? '') || otherwise])
  return { ...Object.fromEntries(fields), tall: measure(person.tall), weight: measure(person.weight) }
}

/** Nobody measures nothing. */
const measure = (size?: string | number | null): number | '' => (Number(size) > 0 ? Number(size) : '')

/** The person to save. A valid identity number tells the sex and the age, whatever stood there. */
export function personOf(draft: PersonDraft) {
  const hasNumber = IdentityCodeValid(draft.idCard)
  const { sex } = hasNumber ? $getIdCardInfo(draft.idCard) : draft
  return { ...draft, sex, age: yearsOf(draft), birthday: (!hasNumber && draft.birthday) || undefined, tall: measure(draft.tall), weight: measure(draft.weight) }
}

// What every form asks for; each has an order of its own.
export const phoneCheck = ({ contactPhone }: PersonDraft): Check => [!isMobile(contactPhone), '请输入正确的手机号']
export const numberCheck = ({ idCard }: PersonDraft): Check => [idCard && !IdentityCodeValid(idCard), '身份证不合法']
/** No doctor can treat a child without knowing the age. */
export const ageCheck = (draft: PersonDraft): Check => [!ageText(draft), '请选择出生日期']
