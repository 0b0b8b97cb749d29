import { deepLinkPrefix, shareUrl } from '@/common/settings'
import { shareBar } from '@/components/shareBar'
import type { ConsultDoctor } from './records'

/** Shares the page of a doctor. The landing page reads the inner address as it stands, without its own encoding. */
export const shareDoctor = ({ id, cloudUserId, doctorName, hospitalName = '', headImgUrl }: ConsultDoctor) =>
  shareBar({
    strShareUrl: `${shareUrl}?type=linkUrl&url=${deepLinkPrefix}/pages/patientIM/newDoctor/detail?id=${id}&cloudUserId=${cloudUserId}`,
    strShareTitle: `向您推荐${doctorName}`,
    strShareSummary: `医院：${hospitalName}`,
    strShareImageUrl: headImgUrl,
  })
