import { defineStore } from 'pinia'
import { setCaller } from '@/common/caller'
import type { AssistantInfo } from '@/features/doctors/records'
import type { PatientInfo } from '@/features/persons/records'
import { emptyRole, forgetPerson } from '.'
import { getDoctorAssistantByUserId, getIhospAssistantByUserId } from './api'

export type Role = 'NORMAL' | 'DOCTOR' | 'SENDER' | 'SELLER'

export interface RoleRecord {
  id: Role
  name?: string
  orgId?: string
}

/** Who signed in, and in which role. */
export interface LoginInfo {
  userId: string
  mobilePhone: string
  defaultRole: RoleRecord
  roleList?: RoleRecord[]
  /** "1" for the manager of a shop. */
  isShopManager?: string
}

/** The signed-in person as the role's own server keeps the record. */
export interface UserInfo {
  id: string
  userName: string
  /** What the online shop calls the user. */
  nickName?: string
  mobilePhone: string
  headImgUrl?: string
  sex?: string
  birthday?: string
  idCard?: string
  shopId?: string
  shopName?: string
  selectShopId?: string
  factoryId?: string
  factoryName?: string
  hospitalId?: string
  hospitalName?: string
  hospitalDeptId?: string
  hospitalDeptName?: string
  /** "PHARMACIST" tells a pharmacist from the doctors, whose role both have. */
  doctorServiceType?: string
  /** The same person's id at the internet hospital. */
  ihospDoctorId?: string
}

/** A person in one of their roles. */
export interface Who {
  id: string
  role: Role
}

/** The signature for video rooms. */
export interface RoomSign {
  user: string
  sig: string
  sdkappid: string
}

/** The pharmacist who looks after a customer. */
export interface BoundPharmacist {
  id: string
  doctorUserId: string
  doctorName?: string
  headImgUrl?: string
}

/** An entry that the server configures: a page, a web address, a mini program, the hotline. */
export interface ServiceLink {
  id: string
  name?: string
  iconUrl?: string
  /** The label and picture of an entry in a grid. */
  subAppName?: string
  subAppLogoUrl?: string
  resourceAccessType: 'Telephone' | 'Vitanest' | 'Web' | 'MiniProgram' | 'IMYunSuiFang'
  resourceUrl?: string
  miniProOriginId?: string
  loginCheckFlag?: string
  drugName?: string
}

/** What belongs to the person in one role. */
const ofRole = () => ({
  userInfo: {} as Partial<UserInfo>,
  /** The person as a patient; of patients alone. */
  patientInfo: null as Partial<PatientInfo> | null,
  /** Whether the signed-in doctor's account is that of an assistant, and the record under which an assistant serves doctors. */
  isAssistant: false,
  assistant: {} as Partial<AssistantInfo>,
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
    isAssistant: 'isAssistant',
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
    isPharmacist: state => state.loginInfo.defaultRole?.id === 'DOCTOR' && state.userInfo.doctorServiceType === 'PHARMACIST',
  },
  actions: {
    /** Another person, another role, or nobody: whatever the former one left goes with them. */
    setLoginInfo(record: Partial<LoginInfo>) {
      const former = this.userId || this.awaited
      if (record.userId && former && record.userId !== former) forgetPerson()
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
      const found = await getDoctorAssistantByUserId({ id: who.id }).catch(() => null)
      if (!found || !isStillHere(who)) return
      this.isAssistant = found.assistantRoleFlag === '1'
      const record = this.isAssistant && (await getIhospAssistantByUserId({ id: who.id }).catch(() => null))
      if (record && isStillHere(who)) this.assistant = record
    },
  },
})

/** Answers may arrive when somebody else, or the same person in another role, has taken the phone. */
export const isStillHere = ({ id, role }: Who) => useUser().userId === id && useUser().role === role

setCaller(() => ({ userId: useUser().userId, recordId: useUser().userInfo.id }))
