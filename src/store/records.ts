// The people who sign in, and what the server tells about them.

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
