import { defineStore } from 'pinia'
import { setCaller } from '@/common/caller'
import { isSet, type Flag } from '@/common/records'
import { existing } from '@/common/request'
import { $storage } from '@/common/storage'
import type { AssistantInfo } from '@/features/doctors/records'
import type { PatientInfo } from '@/features/persons/records'
import { FORMER } from '@/platform/storage'
import { emptyRole, forgetPerson } from '.'
import { getDoctorAssistantByUserId, getIhospAssistantByUserId } from './api'
import type { BoundPharmacist, LoginInfo, Role, RoomSign, ServiceLink, UserInfo, Who } from './records'

/** What belongs to the person in one role. */
const ofRole = () => ({
  userInfo: {} as Partial<UserInfo>,
  /** The person as a patient; of patients alone. */
  patientInfo: null as Partial<PatientInfo> | null,
  /** "1" for a doctor's account that is an assistant's; empty until the server has told. */
  assistantRoleFlag: '' as Flag | '',
  /** The record under which an assistant serves doctors. */
  assistant: {} as Partial<AssistantInfo>,
  /** Why it couldn't be learnt yet who this is. */
  unknownBecause: '',
  subApplyList: [] as ServiceLink[],
  txSign: {} as Partial<RoomSign>,
  phInfo: null as BoundPharmacist | null,
})

/** Who is signed in. The phone keeps it through a reload. */
export const useUser = defineStore('user', {
  of: 'phone',
  kept: {
    loginInfo: 'appLoginInfo',
    userInfo: 'appUserInfo',
    patientInfo: 'appPatientInfo',
    assistantRoleFlag: 'assistantRoleFlag',
    assistant: 'assistant',
    subApplyList: 'userSubApplyList',
    awaited: 'awaited',
  },
  state: () => ({
    loginInfo: {} as Partial<LoginInfo>,
    /** Whose sign-in ended, while what they haven't sent waits for them. */
    awaited: '',
    ...ofRole(),
  }),
  getters: {
    userId: state => state.loginInfo.userId ?? '',
    role: (state): Role => state.loginInfo.defaultRole?.id ?? 'NORMAL',
    who(): Who {
      return { id: this.userId, role: this.role }
    },
    isAssistant: state => state.assistantRoleFlag === '1',
    /** Whether the server has told who this is in the role: what a doctor, an assistant and a pharmacist see and do differs. */
    isKnown(): boolean {
      return !!this.userInfo.id && (this.role !== 'DOCTOR' || !!this.assistantRoleFlag)
    },
    isPharmacist: state => state.loginInfo.defaultRole?.id === 'DOCTOR' && state.userInfo.doctorServiceType === 'PHARMACIST',
  },
  actions: {
    /** Another person, another role, or nobody: whatever the former one left goes with them. */
    setLoginInfo(record: Partial<LoginInfo>) {
      const former = this.userId || this.awaited
      if (record.userId && former && record.userId !== former) forgetPerson()
      // What somebody wrote before they had signed in may be anybody's.
      if (!former) $storage.clear(FORMER)
      if (record.userId) this.awaited = ''
      if (this.userId !== (record.userId ?? '') || this.loginInfo.defaultRole?.id !== record.defaultRole?.id) {
        emptyRole()
        Object.assign(this, ofRole())
      }
      this.loginInfo = record
    },
    /** Ends the sign-in on this phone. Whoever only has to sign in again finds there what they haven't sent. */
    leave({ returns = false } = {}) {
      const awaited = returns ? this.userId : ''
      forgetPerson({ waits: returns })
      this.setLoginInfo({})
      this.awaited = awaited
    },
    /** Whether this doctor's account serves others, which the user record doesn't tell. */
    async loadAssistant() {
      const { who } = this
      const assistantRoleFlag = isSet((await getDoctorAssistantByUserId({ id: who.id }))?.assistantRoleFlag) ? '1' : '0'
      const assistant = assistantRoleFlag === '1' ? existing(await getIhospAssistantByUserId({ id: who.id })) : {}
      if (isStillHere(who)) Object.assign(this, { assistantRoleFlag, assistant })
    },
  },
})

/** Answers may arrive when somebody else, or the same person in another role, has taken the phone. */
export const isStillHere = ({ id, role }: Who) => useUser().userId === id && useUser().role === role

setCaller(() => ({ userId: useUser().userId, recordId: useUser().userInfo.id, signIn: useUser().loginInfo }))
