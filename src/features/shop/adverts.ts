import { rowsOf } from '@/common/records'
import { $navigateTo, openAddress } from '@/common/ui'
import { useLoad } from '@/components/useLoad'
import { $launchMiniProgram } from '@/features/links/serviceLinks'
import { inApp, queryAdvertiseList, queryProductMaterialByProductIdList } from './api'
import type { AdvertType, ShopAdvert } from './records'

/** An advert for a drug looks like the drug's own card, with the frame that lies over its picture. */
async function withFrame(advert: ShopAdvert): Promise<ShopAdvert> {
  if (advert.advertiseContentType === 'IMAGE_ADVERTISE' || !advert.drugId) return advert
  const materials = await queryProductMaterialByProductIdList({ productId: advert.drugId }).catch(() => null)
  return { ...advert, productMaterialRespList: rowsOf(materials).filter(({ showStatus }) => showStatus === '1') }
}

/** The adverts of a kind. Those of last time stay until the new ones are there, and when they can't be had. */
export const useAdverts = (advertiseType: AdvertType) =>
  useLoad(async () => Promise.all(rowsOf(await queryAdvertiseList({ ...inApp, advertiseType })).map(withFrame)), { report: false, keep: advertiseType })

/** Opens what the server's layout names: a web address, or a page of the app. */
export const openTarget = (target = '') => {
  if (!target) return undefined
  return /^https?:/i.test(target) ? $navigateTo('/pages/web-view/newweb', { linkUrl: target }) : openAddress(target)
}

export const handleAdvertise = ({ targetTerminal, targetUrl = '', miniProgramId = '' }: ShopAdvert) =>
  targetTerminal === 'WECHAT_MINI_PROGRAM' ? $launchMiniProgram(miniProgramId, targetUrl) : openTarget(targetUrl)
