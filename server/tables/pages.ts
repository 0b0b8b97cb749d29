/*
 * Describes the tiles, banners and pictures of the home pages as plain records, grouped by the
 * section or role that shows them. Everything is built on page, which sets the defaults, and
 * mostly through entry, which adds a name and an icon. The lists are fixed at load, except
 * experts, which asks for the doctors at each call. Order within a list is the order given to the
 * app.
 */
import { liveSite } from '@/common/settings'
import type { ModuleDataItem } from '@/store/serverModules'
import { consultDoctors } from '../tables/doctors'
import { drugs } from './drugs'

// The entries of the home pages: where each leads, and its picture.

const two = (number: number) => String(number).padStart(2, '0')
/**
 * The number only picks a picture: icon(3) is service-03.png. Several entries may share one.
 */
const icon = (number: number) => `/static/seed/service-${two(number)}.png`

/**
 * more is spread last, so it can replace every default, even the id. What isn't overridden asks
 * for a log-in and opens as a page of the app.
 */
const page = (id: string, resourceUrl: string, more: Partial<ModuleDataItem> = {}): ModuleDataItem => ({
  id,
  resourceAccessType: 'Vitanest',
  resourceUrl,
  loginCheckFlag: '1',
  ...more,
})
/**
 * The path serves as the id too. An id is therefore unique only within a list: 附近药房 in services
 * and 附近门店 in waysToBuy have the same one.
 */
const entry = (subAppName: string, picture: number, resourceUrl: string, more: Partial<ModuleDataItem> = {}) =>
  page(resourceUrl, resourceUrl, { subAppName, subAppLogoUrl: icon(picture), ...more })

/**
 * featuresOf hands out this same array as the grid of NORMAL, so an entry added here appears there
 * as well. Entries that open something other than a page of the app must say so with their own
 * resourceAccessType.
 */
export const services = [
  entry('在线购药', 1, 'pages/online-shop/patient/main', { subAppTitle: '送药到家' }),
  entry('找专家', 3, 'pages/patientIM/newDoctor/index', { subAppTitle: '名医在线问诊' }),
  entry('用药提醒', 4, 'pages/drug-remind/index', { subAppTitle: '按时吃药不忘记' }),
  entry('预约订单', 6, 'pages/patientIM/drugRemind/index'),
  entry('在线找药', 12, 'pages/online-medicine/main', { tagName: 'hot' }),
  entry('附近药房', 8, 'pages/online-medicine/shop/nearShop'),
  entry('就诊人', 20, 'pages/patientIM/IM/patient/list'),
  entry('医生动态', 7, 'pages/patientIM/trends/main'),
  entry('慈善援助', 5, 'pages/normal/charity/index'),
  entry('健康资讯', 9, 'pages/normal/article/index', { loginCheckFlag: '0' }),
  entry('会员中心', 10, 'pages/vip/index'),
  entry('我的处方', 18, 'pages/remotePresc/presc/index'),
  entry('我的收藏', 11, 'pages/me/collect'),
  entry('名医讲堂', 7, liveSite, { resourceAccessType: 'Web', loginCheckFlag: '0' }),
  entry('药师咨询', 3, '', { resourceAccessType: 'IMYunSuiFang' }),
]

/**
 * A banner's target stands in bannerDetailUrl, not in resourceUrl, and its id comes from the
 * number: banner 1 is 'banner1' with banner-01.png. Numbers mustn't repeat.
 */
const banner = (number: number, name: string, bannerDetailUrl: string) =>
  page(`banner${number}`, '', { name, bannerImgUrl: `/static/seed/banner-${two(number)}.png`, bannerDetailUrl })
/**
 * A target may carry a query; the third opens the search results for a word straight away.
 */
export const banners = [
  banner(1, '慢病用药，省心到家', 'pages/online-shop/patient/main'),
  banner(2, '名医在线，视频问诊', 'pages/patientIM/newDoctor/index'),
  banner(3, '换季时节，呵护呼吸', 'pages/online-shop/patient/search/result?keyword=感冒'),
]

/**
 * The 1 handed to entry has no effect, since the subAppLogoUrl given here overrides the icon made
 * from it: number 2 shows entry-02.png.
 */
const consultation = (number: number, subAppName: string, subAppTitle: string, resourceUrl: string) =>
  entry(subAppName, 1, resourceUrl, { subAppTitle, subAppLogoUrl: `/static/seed/entry-${two(number)}.png` })
/**
 * The number is that of the picture, and the order on the page comes from the array.
 */
export const consultations = [
  consultation(1, '专家问诊', '三甲医生，图文咨询', 'pages/patientIM/newDoctor/index'),
  consultation(2, '专家团队', '多学科一起看', 'pages/patientIM/doctor/expert'),
  consultation(3, '我的咨询', '接着上次聊', 'pages/patientIM/presc/index'),
]

/**
 * A function and not a constant, because the doctors' profiles start out as an empty map and are
 * read at the call; a list made at load would miss those added later. It holds at most six, in the
 * order in which the people were added.
 */
export const experts = () =>
  consultDoctors()
    .slice(0, 6)
    .map(doctor =>
      page(doctor.id, `pages/patientIM/newDoctor/detail?id=${doctor.id}&cloudUserId=${doctor.cloudUserId}`, {
        dataTitle: doctor.doctorName,
        dataDesc: doctor.professionalTitle,
        dataImgUrl: doctor.headImgUrl,
      }),
    )

/**
 * The last one dials instead of opening a page and needs no log-in. The const assertion keeps
 * 'Telephone' a literal type, where it would otherwise widen to string.
 */
export const waysToBuy = [
  entry('线上药房', 1, 'pages/online-shop/patient/main', { subAppTitle: '药师审方，配送到家', tagName: 'new' }),
  entry('附近门店', 8, 'pages/online-medicine/shop/nearShop', { subAppTitle: '看库存，到店自取' }),
  entry('愿望单', 11, 'pages/online-shop/patient/demand/index', { subAppTitle: '找不到的药，帮您找' }),
  { ...entry('药事热线', 7, 'hotline', { subAppTitle: '有疑问，打给药师' }), resourceAccessType: 'Telephone' as const, loginCheckFlag: '0' },
]

/**
 * These are indexes from 0, one less than the number in the id: 14 is g15. A row moved within the
 * table changes what is shown here, and an index past its end fails at load. The price is the
 * plain one, without the word for restocking that priceOf would give.
 */
export const hotDrugs = [14, 31, 36, 25, 23, 29, 19, 38]
  .map(place => drugs[place])
  .map(drug => page(drug.id, `pages/online-shop/patient/product/detail?id=${drug.id}`, { dataTitle: drug.drugName, dataDesc: drug.price, dataImgUrl: drug.drugImgUrl }))

/**
 * Strips and posters name their picture imgUrl and their target detailUrl, unlike banners.
 */
export const strips = [page('strip1', '', { name: '慈善援助，为爱减负', imgUrl: '/static/seed/strip-01.png', detailUrl: 'pages/normal/charity/index' })]

/** What customers find on their own page: their records, then everything that helps them. */
export const ownRecords = [
  entry('药品订单', 13, 'pages/online-shop/patient/order/list'),
  entry('预约订单', 6, 'pages/patientIM/drugRemind/index'),
  entry('咨询订单', 3, 'pages/patientIM/presc/index'),
  entry('我的处方', 18, 'pages/remotePresc/presc/index'),
  entry('愿望单', 11, 'pages/online-shop/patient/demand/index'),
]
/**
 * Most of these lead to the same pages as entries of services but are records of their own, so a
 * changed path has to be changed in both lists.
 */
export const tools = [
  entry('用药提醒', 4, 'pages/drug-remind/index'),
  entry('在线找药', 12, 'pages/online-medicine/main', { tagName: 'hot' }),
  entry('附近药房', 8, 'pages/online-medicine/shop/nearShop'),
  entry('找专家', 3, 'pages/patientIM/newDoctor/index'),
  entry('医生动态', 7, 'pages/patientIM/trends/main'),
  entry('健康资讯', 9, 'pages/normal/article/index'),
  entry('慈善援助', 5, 'pages/normal/charity/index'),
  entry('收货地址', 14, 'pages/online-shop/address/index'),
]

/**
 * The pictures are the ones that the drug finder offers for sharing, so a new drawing shows in
 * both places.
 */
export const posters = [
  page('poster1', '', { name: '家庭常备药', imgUrl: '/static/seed/poster-01.png', detailUrl: 'pages/online-shop/patient/main' }),
  page('poster2', '', { name: '在家测一测', imgUrl: '/static/seed/poster-02.png', detailUrl: 'pages/online-shop/patient/main' }),
]

/** What each role can do, as the grid of its home shows it. */
export const featuresOf: Record<string, ModuleDataItem[]> = {
  NORMAL: services,
  SENDER: [
    entry('远程问诊', 2, 'pages/remotePresc/doctor'),
    entry('远程审方', 19, 'pages/remotePresc/ph'),
    entry('问诊记录', 18, 'pages/remotePresc/presc/recordPresc'),
    entry('我的配送', 13, 'pages/shop/order/index'),
    entry('转单', 14, 'pages/shop/order/turnOrder'),
    entry('备货订单', 15, 'pages/stocking/index'),
    entry('患者管理', 20, 'pages/stocking/patient/index'),
    entry('库存管理', 16, 'pages/inventory/index'),
    entry('三方处方', 9, 'pages/remotePresc/presc/thirdPresc'),
  ],
  SELLER: [
    entry('销售管理', 17, 'pages/sales/index'),
    entry('产品管理', 1, 'pages/product/index'),
    entry('库存管理', 16, 'pages/inventory/index'),
    entry('备货订单', 15, 'pages/stocking/index'),
    entry('患者管理', 20, 'pages/stocking/patient/index'),
    entry('下载明细', 21, 'pages/sales/download'),
  ],
  DOCTOR: [entry('备货订单', 15, 'pages/stocking/index'), entry('患者管理', 20, 'pages/stocking/patient/index')],
}
/** Pharmacists and assistants have the role of a doctor, but write no articles and have no patients of their own. */
export const featuresOfDoctors: Record<string, ModuleDataItem[]> = {
  DOCTOR: [entry('我的文章', 9, 'pages/doctorIM/message/myArticle'), entry('病历管理', 18, 'pages/doctorIM/file/list')],
  ASSISTANT: [entry('病历管理', 18, 'pages/doctorIM/file/doctor-list')],
}
