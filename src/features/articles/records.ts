import type { Flag } from '@/common/records'

/** A category of the content system. Two of them hold no written articles. */
export interface ArticleCategory {
  id: 'live_video' | 'his_video' | (string & {})
  categoryName: string
}

export interface CmsArticle {
  id: string
  /** May hold markup. */
  title: string
  content?: string
  description?: string
  /** The cover's path. */
  image?: string
  /** The address of an outside page or of a video; empty for an article that is read in the app. */
  link?: string
  categoryId: string
  categoryName: string
  srcFrom?: string
  updateDate: string
  thumbUps?: number
  thumbUpFlag?: Flag
}

export interface LiveBroadcast {
  id: string
  broadcastSubject: string
  broadcastCoverImgUrl?: string
  /** Live now, announced, or over. */
  broadcastStatus: 'BROADCAST_UNDERWAY' | 'BROADCAST_CREATE' | (string & {})
  /** The speakers: "name-company-office", joined by commas. */
  broadcastUserInfo?: string
  broadcastVisitNumber?: number
  /** "1" keeps the number of viewers back. */
  isShowBroadcastNumber?: string
  broadcastStartDate?: string
  broadcastEndDate?: string
  broadcastIntroduce?: string
  businessSysCode?: string
  /** The same code in broadcasts that the home page's module names. */
  businessSystemCode?: string
}

export const speakersOf = ({ broadcastUserInfo }: LiveBroadcast) =>
  (broadcastUserInfo ?? '')
    .split(',')
    .filter(Boolean)
    .map(speaker => {
      const [name, companyName = '', officeName = ''] = speaker.split('-')
      return { name, companyName, officeName }
    })

/** A drug that a foundation gives to patients. */
export interface CharityMedicine {
  id: string
  name: string
  imgPath: string
  charityOrgName: string
  /** What it helps against. */
  illFun: string
  /** Markup. */
  description?: string
  telphone: string
}

export interface CharityOrg {
  name: string
  picPath: string
  phone: string
}
