import { isIdCard, isMobile } from '@/common/identity'
import { useForm } from '@/components/useForm'
import type { NewPatient } from './api'

/** What is said where something is missing, or is no phone number. */
const usual = { userName: '请输入姓名', idCard: '请输入身份证号', contactPhone: '请输入联系电话', noPhone: '请输入正确的联系电话' }

/** Somebody new, in three lines. */
export const usePatientForm = (save: (patient: NewPatient) => unknown, sent?: () => unknown, texts = usual) =>
  useForm({
    name: 'patient',
    start: () => ({ userName: '', idCard: '', contactPhone: '' }),
    checks: ({ userName, idCard, contactPhone }) => [
      [!userName, texts.userName],
      [!idCard, texts.idCard],
      [!isIdCard(idCard), '请输入正确的身份证号'],
      [!contactPhone, texts.contactPhone],
      [!isMobile(contactPhone), texts.noPhone],
    ],
    send: ({ contactPhone: mobilePhone, ...patient }) => save({ ...patient, mobilePhone }),
    sent,
  })
