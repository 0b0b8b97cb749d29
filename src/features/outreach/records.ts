import type { Flag } from '@/common/records'
import type { ConsultDoctor, DoctorService } from '@/features/doctors/records'
import type { BoundPatient } from '@/features/contacts/records'
import type { CatalogDrug } from '@/features/shop/records'

/** An article that a doctor wrote. */
export interface DoctorArticle {
  id: string
  title: string
  description?: string
  image?: string
  authorUserId?: string
  authorUserName?: string
  hits?: number
  /** The same article in the content system: likes and favourites are kept there. */
  cmsArticleId?: string
  /** "2" until patients may read it. */
  showFlag?: string
  /** "1" when other doctors may cite it. */
  scopeStatus?: Flag
}

/** An article as it is read. */
export interface ArticlePage extends DoctorArticle {
  authorUserImgUrl?: string
  professionalTitle?: string
  hospitalDeptName?: string
  hospitalName?: string
  /** 1 when the reader may publish it and let others cite it. */
  editableFlag?: Flag
  favoriteFlag?: Flag
  favoriteCount?: number
  thumbUpFlag?: Flag
  thumbUps?: number
  articleData?: { content?: string } | null
  /** Their ids are user ids; some entries have none. */
  articleDoctorList?: Partial<ConsultDoctor>[] | null
  articleDrugList?: PostedDrug[] | null
}

export type DynamicType = 'IMG_TEXT' | 'BROADCAST' | 'DRUG' | 'SERVICE' | 'ARTICLE'

/** What a doctor's post carries besides its text. All lines of a post are of one kind. */
export type DynamicLine = { id: string; dataId: string } & (
  | { dynamicType: 'IMG_TEXT'; imgTextUrl: string; imgWidth?: number; imgHeight?: number; thumbnailUrl?: string }
  | { dynamicType: 'BROADCAST'; broadcastData: PostedBroadcast; broadcastStatus?: string; businessSysCode?: string }
  | { dynamicType: 'DRUG'; drugData: PostedDrug }
  | { dynamicType: 'SERVICE'; serviceData: DoctorService }
  | { dynamicType: 'ARTICLE'; articleData: DoctorArticle }
)

export type LineOf<T extends DynamicType> = Extract<DynamicLine, { dynamicType: T }>

export interface PostedBroadcast {
  broadcastCoverImgUrl?: string
  broadcastStartDate?: string
  broadcastEndDate?: string
  broadcastIntroduce?: string
  broadcastSubject?: string
}

export type PostedDrug = Pick<CatalogDrug, 'id' | 'drugName' | 'spec' | 'otcType' | 'drugImgUrl'> & {
  factoryName?: string
  factory?: string
  price?: number | string
}

/** Who speaks to the patients, as posts and reminders name the doctor. */
export interface PostAuthor {
  /** The doctor's user id, and the id in the internet hospital. */
  doctorId: string
  ihospDoctorId?: string
  doctorName: string
  doctorHeadImgUrl?: string
  /** A value of the dictionary of titles. */
  professionalTitle?: string
  hospitalDeptName?: string
  hospitalName?: string
  /** 1 when the hospital's name may be shown, as in records without the flag. */
  hospitalOutShowFlag?: Flag
}

/** A doctor's post. */
export interface DoctorDynamic extends PostAuthor {
  id: string
  /** May hold markup. */
  dynamicContent?: string
  dynamicType: DynamicType
  /** For everybody without a reminder, or with one to all or to some of the doctor's patients. */
  scopeType: 'PUBLIC' | 'ALL' | 'PART'
  publishTime?: string
  viewCnt?: number
  thumbUpCnt?: number
  thumbUpFlag?: Flag
  collectCnt?: number
  collectFlag?: Flag
  /** Null when the post is a text alone. */
  dtlList?: DynamicLine[] | null
}

/** A message that a doctor sent to many patients: pictures with a text, or an article. */
export interface DoctorSend extends PostAuthor {
  id: string
  createDate?: string
  msgType: 'IMG_TEXT' | 'ARTICLE'
  msgContent?: string
  fileList?: { id: string; thumbnailUrl: string; originFileUrl?: string }[]
  articleList?: DoctorArticle[]
  /** Only the sender's own side reads to whom it went. */
  sendScopeType?: Scope
  sendUserList?: { id: string; toUserId: string; toUserName: string }[]
}

/** All patients of a doctor, or some. */
export type Scope = 'ALL' | 'PART'

/** Whoever is chosen by hand, and whoever belongs to a chosen group. */
export type Recipient = Pick<BoundPatient, 'cloudUserId' | 'userName'>
export interface RecipientGroup {
  id: string
  groupName: string
  users: Recipient[]
}
