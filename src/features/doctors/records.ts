import type { Flag } from '@/common/records'
/** A doctor of the internet hospital. */
export interface ConsultDoctor {
  /** The id in the internet hospital; other records call it `ihospDoctorId`. */
  id: string
  /** The doctor's user id. */
  cloudUserId: string
  doctorId: string
  doctorName: string
  headImgUrl?: string
  doctorShowPicUrl?: string
  /** A value of the dictionary of titles. */
  professionalTitle?: string
  hospitalName?: string
  hospitalDeptName?: string
  deptName?: string
  /** A value of the dictionary of hospital levels. */
  hospitalGrade?: string
  /** 1 when the hospital's name may be shown. */
  hospitalOutShowFlag?: Flag
  hospitalLogoImg?: string
  advantage?: string
  education?: string
  description?: string
  fansCnt?: number
  /** "1" when the signed-in user follows the doctor. */
  interestFlag?: string
  quickPreDiagnosisDoctorId?: string
  svcUsedNum?: number
  /** "YST" for a doctor of the partner platform. */
  dataFrom?: string
  /** The code by which patients find the doctor; only a doctor's own record has it. */
  sceneCodeQueryResp?: { sceneQrcodeImgUrl?: string }
  unReadCnt?: number
  /** How many patients the doctor has, for assistants. */
  bindCnt?: number
}

export interface AssistantInfo {
  id: string
  userId: string
  doctorId: string
  doctorName: string
  headImgUrl?: string
  mobilePhone?: string
  hospitalName?: string
  hospitalDeptName?: string
}

/** A colleague in a doctor's expert team. */
export interface TeamDoctor {
  doctorId: string
  doctorName: string
  headImgUrl?: string
  deptName?: string
  /** The expert team that the doctor belongs to. */
  teamName?: string
  hospitalName?: string
  isAss?: Flag
}

export interface ExpertTeam {
  id: string
  teamLogoUrl?: string
  teamDesc?: string
}

/** A member of an expert team: one of its doctors, under other names for the two ids. */
export type ExpertTeamMember = Omit<ConsultDoctor, 'id' | 'cloudUserId'> & { ihospDoctorId: string }

/** A department that patients look for. */
export interface DoctorTag {
  id: string
  tagName: string
  tagShowPicUrl?: string
}

/** A banner of the content system. Its other fields tell the doctor list what to look for. */
export interface AppBanner {
  bannerImgUrl: string
  bannerName?: string
  deptId?: string
  keyword?: string
}

/** When a doctor sees patients at one hospital. */
export interface DoctorWorkPlan {
  hospitalName: string
  hospitalAddress?: string
  planList?: {
    workDate: string
    week: string
    /** A value of the dictionary of the parts of a day. */
    workTime: string
    workHospitalDeptName?: string
  }[]
}

/** A service that a doctor offers to patients. */
export interface DoctorService {
  id: string
  /** The doctor's user id. */
  doctorId: string
  serviceType: string
  serviceTypeName: string
  imgUrl?: string
  fileList?: { imgUrl?: string }[] | ''
  svcName: string
  svcDesc?: string
  /** How the service runs, with markup. */
  svcFlow?: string
  /** In yuan; 0 is free. */
  price: number
  preferentialPrice?: number | ''
  firstPreferentialPrice?: number | ''
  /** "1" when the price of a user's first order applies. */
  isUseFirstPreferential?: Flag
  /** How long a bought service stays open, in minutes. */
  svcValidLengthMs?: number
  hotFlag?: Flag
  /** How many are on sale; -1 for any number. */
  limitNum?: number
  usedLimitNum?: number
  sellOutFlag?: Flag
  showFlag?: Flag
  validTimeBegin?: string
  validTimeEnd?: string
  sceneCodeQueryResp?: { sceneQrcodeImgUrl: string }
}
