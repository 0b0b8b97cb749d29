import { money } from '@/common/money'
import type { DoctorService } from './records'

// How a service is described wherever it is sold.

/** A time in minutes as "1天1小时"; parts of 0 are left out. */
export function durationText(minutes = 0) {
  const parts = [
    [minutes / 1440, '天'],
    [(minutes % 1440) / 60, '小时'],
    [minutes % 60, '分钟'],
  ] as const
  return parts
    .map(([value, unit]) => [Math.floor(value), unit] as const)
    .filter(([value]) => value)
    .map(([value, unit]) => `${value}${unit}`)
    .join('')
}

const NO_PICTURE = '/static/imgs/doctorIM/svctype750.png'

/** The pictures of a service, its cover first; one that has none gets the usual one. */
export function picturesOf({ fileList }: Pick<DoctorService, 'fileList'>) {
  const pictures = (fileList || []).flatMap(({ imgUrl }) => imgUrl || [])
  return pictures.length ? pictures : [NO_PICTURE]
}

/** -1, or nothing, stands for as many as want it. */
export const isLimited = ({ limitNum = -1 }: Pick<DoctorService, 'limitNum'>) => Number(limitNum) >= 0
/** How many are on sale and left; empty when there is no limit. */
export const limitText = (service: Pick<DoctorService, 'limitNum' | 'usedLimitNum'>) =>
  isLimited(service) ? `限量：${service.limitNum}人次（余量：${Math.max(0, service.limitNum! - (service.usedLimitNum ?? 0))}人次）` : ''

export interface PriceText {
  /** The price is that of the user's first order. */
  first?: boolean
  now: string
  /** The usual price, where a better one takes its place. */
  usual?: string
}

interface Offer {
  /** Whether this user gets the price of a first order. Where the service doesn't tell, it is offered to all. */
  firstOrder?: boolean
}

function offerOf(service: DoctorService, { firstOrder = service.isUseFirstPreferential !== '0' }: Offer = {}) {
  const { preferentialPrice = '', firstPreferentialPrice = '' } = service
  const first = firstOrder && firstPreferentialPrice !== ''
  return { first, better: first ? firstPreferentialPrice : preferentialPrice }
}

/** What the user is to pay for a service, by all that is told of it. */
export function priceOf(service: DoctorService) {
  const { better } = offerOf(service)
  return Number(better === '' ? service.price : better)
}

export function priceText(service: DoctorService, offer?: Offer): PriceText {
  const { price } = service
  const { first, better } = offerOf(service, offer)
  if (better !== '') return { first, now: Number(better) > 0 ? `优惠价${money(better)}` : '免费', usual: `原价:${money(price)}` }
  return { now: price > 0 ? `${money(price)}/次` : '免费' }
}
