import { isIdCard, isMobile } from '@/common/identity'
import { useForm } from '@/components/useForm'
import type { NewPatient } from './api'

/** Somebody new, in three lines. */
export const usePatientForm = (save: (patient: NewPatient) => unknown, sent?: () => unknown) =>
  useForm({
    name: 'patient',
    start: () => ({ userName: '', idCard: '', contactPhone: '' }),
    checks: ({ userName, idCard, contactPhone }) => [
      [!userName, '请输入姓名'],
      [!idCard, '请输入身份证号'],
      [!isIdCard(idCard), '请输入正确的身份证号'],
      [!contactPhone, '请输入联系电话'],
      [!isMobile(contactPhone), '请输入正确的联系电话'],
    ],
    send: ({ contactPhone: mobilePhone, ...patient }) => save({ ...patient, mobilePhone }),
    sent,
  })
