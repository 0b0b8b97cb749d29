import { healthLabels, lacking, personHealth, untold } from '@/common/health'
import { $getIdCardInfo, ageText, fitsNumber, IdentityCodeValid, isMobile, type Sex, yearsOf } from '@/common/identity'
import type { Check } from '@/components/useSubmit'
import type { UserPatient } from './records'

// A person as the forms hold it, and as it is saved.

const blank = {
  id: '',
  userName: '',
  idCard: '',
  contactPhone: '',
  /** As somebody said; where there is a number, that tells it. */
  sex: '' as Sex | '',
  age: '',
  birthday: '',
  patientRelation: '',
  tall: '' as number | '',
  weight: '' as number | '',
  attachId: '',
  dimPatientId: '',
}
export type PersonDraft = typeof blank & ReturnType<typeof untold>

/** What a form begins with: an empty person, or one whom the server knows. */
export function draftOf(person: { [Field in keyof UserPatient]?: UserPatient[Field] | null } = {}): PersonDraft {
  const fields = Object.keys(blank).map(field => [field, String(person[field as keyof typeof blank] ?? '')])
  return {
    ...(Object.fromEntries(fields) as typeof blank),
    ...(IdentityCodeValid(person.idCard ?? '') && { sex: '', age: '' }),
    tall: measure(person.tall),
    weight: measure(person.weight),
    ...personHealth.read(person),
  }
}

/** Nobody measures nothing. */
const measure = (size?: string | number | null): number | '' => (Number(size) > 0 ? Number(size) : '')

/** The person to save. A valid identity number tells the sex and the age, whatever stood there. */
export function personOf({ allergies, illnesses, family, liver, kidneys, pregnancy, ...draft }: PersonDraft) {
  const hasNumber = IdentityCodeValid(draft.idCard)
  const { sex } = hasNumber ? $getIdCardInfo(draft.idCard) : draft
  return {
    ...draft,
    sex: sex as Sex,
    age: yearsOf(draft),
    birthday: (!hasNumber && draft.birthday) || undefined,
    tall: measure(draft.tall),
    weight: measure(draft.weight),
    ...personHealth.write({ allergies, illnesses, family, liver, kidneys, pregnancy }),
  }
}

/** How forms tell what others have written of a person meanwhile. */
export const labelsOf = (sexText: (sex: string) => string) => ({
  ...{ id: null, attachId: null, dimPatientId: null },
  userName: '姓名',
  idCard: '身份证号',
  // A number tells these.
  sex: ['性别', (_: string, person: PersonDraft) => sexText(personOf(person).sex)] as const,
  birthday: ['出生日期', (birthday: string, { idCard }: PersonDraft) => birthday || (IdentityCodeValid(idCard) ? $getIdCardInfo(idCard).birthday : '')] as const,
  age: ['年龄', (_: string, person: PersonDraft) => ageText(person)] as const,
  contactPhone: '手机号',
  patientRelation: '关系',
  weight: '体重',
  tall: '身高',
  ...healthLabels,
})

// What every form asks for; each has an order of its own.
export const phoneCheck = ({ contactPhone }: Pick<PersonDraft, 'contactPhone'>): Check => [!isMobile(contactPhone), '请输入正确的手机号']
/** A number can't be that of somebody who is known to be of another sex or age. */
export const numberCheck = ({ idCard, ...known }: Pick<PersonDraft, 'idCard' | 'sex' | 'birthday' | 'age'>): Check => {
  const isValid = !idCard || IdentityCodeValid(idCard)
  return [!isValid || (idCard && !fitsNumber(idCard, known)), isValid ? '身份证号与性别或出生日期不符，请核对' : '身份证不合法']
}
/** No doctor can treat a child without knowing the age. */
export const ageChecks = (draft: PersonDraft): Check[] => [
  [!personOf(draft).sex, '请选择性别'],
  [!ageText(draft), '请选择出生日期'],
]
export const healthChecks = (draft: PersonDraft): Check[] => lacking(draft, 'allergies', 'illnesses', 'family')
