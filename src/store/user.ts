import { defineStore } from 'pinia'
import { emit } from '@/common/bus'
import { setCaller } from '@/common/caller'
import { $storage } from '@/common/storage'
import { emptyAccountStores } from '.'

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

interface State {
  userInfo: Partial<UserInfo> | null
  loginInfo: Partial<LoginInfo> | null
  txSign: Partial<RoomSign>
  subApplyList: ServiceLink[]
  phInfo: BoundPharmacist | null
}

export const useUser = defineStore('user', {
  ofPhone: true,
  state: (): State => ({
    userInfo: $storage.getData<UserInfo>('appUserInfo'),
    loginInfo: $storage.getData<LoginInfo>('appLoginInfo'),
    txSign: {},
    subApplyList: $storage.getData<ServiceLink[]>('userSubApplyList') ?? [],
    phInfo: null,
  }),
  getters: {
    userId: state => state.loginInfo?.userId ?? '',
    role: (state): Role => state.loginInfo?.defaultRole?.id ?? 'NORMAL',
    who(): Who {
      return { id: this.userId, role: this.role }
    },
    isPharmacist: state => state.loginInfo?.defaultRole?.id === 'DOCTOR' && state.userInfo?.doctorServiceType === 'PHARMACIST',
  },
  actions: {
    setUserInfo(record: Partial<UserInfo>) {
      this.userInfo = record
      emit('authUserChange', record)
    },
    /** Another person, another role, or nobody: whatever the former one left in the stores goes with them. */
    setLoginInfo(record: Partial<LoginInfo>) {
      if (this.loginInfo?.userId !== record.userId || this.loginInfo?.defaultRole?.id !== record.defaultRole?.id) {
        emptyAccountStores()
        Object.assign(this, { txSign: {}, subApplyList: [], phInfo: null })
        this.setUserInfo({})
      }
      this.loginInfo = record
    },
    setSubApplyList(links: ServiceLink[]) {
      this.subApplyList = links
      $storage.set('userSubApplyList', links)
    },
  },
})

/** Answers may arrive when somebody else, or the same person in another role, has taken the phone. */
export const isStillHere = ({ id, role }: Who) => useUser().userId === id && useUser().role === role

setCaller(() => useUser().userId)
