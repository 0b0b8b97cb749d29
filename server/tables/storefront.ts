/*
 * Lays out the shop's data once, when the module loads. Drugs are named by place, counted from 1:
 * `drug` turns a place into the record at that position in `drugs`, while `id` turns it into a
 * text such as g07. Both mean the same drug only while the order of `drugs` follows those ids. The
 * class tree is built from `shelves`, and building it also fills `drugsOfClass`; topics look their
 * drugs up at each call.
 */
import type { AdvertType, DrugClass, ModularConfig, ShopAdvert } from '@/features/shop/records'
import { drugs } from './drugs'

// How the online shop is laid out: its words, adverts, tabs and classes.

const id = (place: number) => `g${String(place).padStart(2, '0')}`
/**
 * Place 1 is `drugs[0]`. A place beyond the end gives undefined, on which reading a field, as
 * `offered.id` does, would stop the module from loading.
 */
const drug = (place: number) => drugs[place - 1]
const productPage = (place: number) => `pages/online-shop/patient/product/detail?id=${id(place)}`

export const findWords = ['感冒灵颗粒', '维生素D滴剂', '电子血压计', '健胃消食片']
export const hotWords = ['感冒', '血糖仪', '退热', '维生素', '止咳', '高血压']
/**
 * The records themselves, in the order of these places: 15 comes first and is `drugs[14]`.
 */
export const hotDrugs = [15, 37, 32, 26, 24, 30].map(drug)

/**
 * `more` is spread last, so it can replace the defaults: ad4 leaves the app as its terminal, ad6
 * the image as its content.
 */
const advert = (id: string, advertiseType: AdvertType, fileUrl: string, targetUrl: string, more: Partial<ShopAdvert> = {}): ShopAdvert => ({
  id,
  advertiseType,
  targetTerminal: 'APP',
  advertiseContentType: 'IMAGE_ADVERTISE',
  fileUrl,
  targetUrl,
  ...more,
})
const offered = drug(31)

/**
 * ad5 names topic1 in its address, so that id has to stay the same in `topics`. ad6 copies its
 * drug's name and picture at load; a later change to the record doesn't reach it.
 */
export const adverts: ShopAdvert[] = [
  advert('ad1', 'OPEN_SCREEN_ADVERTISE', '/static/seed/poster-02.png', productPage(37)),
  advert('ad2', 'BANNER_ADVERTISE', '/static/seed/banner-01.png', 'pages/online-shop/classify/index'),
  advert('ad3', 'BANNER_ADVERTISE', '/static/seed/banner-03.png', 'pages/online-shop/patient/search/result?keyword=感冒'),
  advert('ad4', 'BANNER_ADVERTISE', '/static/seed/banner-02.png', '/pages/doctors/index', { targetTerminal: 'WECHAT_MINI_PROGRAM', miniProgramId: 'gh_000000000001' }),
  advert('ad5', 'INDEX_PAGE_RECOMMEND_ADVERTISE', '/static/seed/poster-01.png', 'pages/online-shop/patient/product/index?id=topic1', { showPosition: 3 }),
  advert('ad6', 'INDEX_PAGE_RECOMMEND_ADVERTISE', '', productPage(31), {
    showPosition: 6,
    advertiseContentType: 'DRUG_ADVERTISE',
    drugId: offered.id,
    drugName: offered.drugName,
    drugImgUrl: offered.drugImgUrl,
  }),
]

/** The tabs of the feed, each with the kinds of drugs that it shows. */
export const tabs = [
  { id: 'tab1', tabName: '慢病用药', kinds: ['内分泌', '心血管'] },
  { id: 'tab2', tabName: '家庭常备', kinds: ['感冒发热', '消化', '呼吸', '外用'], tagFileUrl: '/static/seed/service-15.png' },
  { id: 'tab3', tabName: '营养保健', kinds: ['维生素与矿物质'] },
  { id: 'tab4', tabName: '医疗器械', kinds: ['医疗器械'] },
]

/** The places of the drugs in each class of the third level. */
const shelves: Record<string, Record<string, Record<string, number[]>>> = {
  慢病用药: {
    糖尿病与甲状腺: { 降糖药: [1, 2, 3, 4], 胰岛素与注射剂: [5, 41], 甲状腺用药: [6] },
    心脑血管: { 降压药: [7, 8, 9], 降脂药: [10, 11], 抗血栓: [12, 13], 活血化瘀: [14] },
  },
  家庭常备: {
    感冒发热: { 感冒药: [15, 18, 19], 退热止痛: [16, 17, 47] },
    呼吸: { 止咳化痰: [20, 21, 44], 鼻炎哮喘: [22, 23], 抗过敏: [24] },
    肠胃: { 胃药: [26], 止泻: [27], 助消化: [28, 45], 通便: [29] },
    抗感染: { 抗生素: [25], 抗病毒: [42, 43] },
  },
  营养保健: { 维生素与矿物质: { 维生素: [30, 31], 钙: [32], 叶酸: [33] } },
  外用药: { 皮肤与眼部: { 眼部用药: [34], 皮炎湿疹: [36], 跌打止痛: [35], 隐形眼镜护理: [] } },
  医疗器械: { 家用检测: { 血压计: [37], 血糖仪: [38, 46], 体温计: [39] }, 防护: { 口罩: [40] } },
  中医养生: {},
}

/**
 * Places start at 1, so a missing one is the only falsy case: the upper two levels and an empty
 * shelf get no picture.
 */
const classOf = (classificationCode: string, classificationName: string, childrens?: DrugClass[], place?: number): DrugClass => ({
  id: classificationCode,
  classificationCode,
  classificationName,
  childrens,
  classificationImgUrl: place ? drug(place).drugImgUrl : '',
})

/**
 * Drug ids by the code of a third-level class; upper codes aren't keys. It has to stand before
 * `classes`, which fills it.
 */
export const drugsOfClass = new Map<string, string[]>()

export const classes: DrugClass[] = Object.entries(shelves).map(([name, groups], first) =>
  classOf(
    `c${first}`,
    name,
    Object.entries(groups).map(([group, kinds], second) =>
      classOf(
        `c${first}-${second}`,
        group,
        Object.entries(kinds).map(([kind, places], third) => {
          // Codes count positions from 0, so moving an entry in `shelves` renumbers those after
          // it. 胰岛素与注射剂 is c0-0-1, holds g05 and g41, and takes its picture from place 5.
          const code = `c${first}-${second}-${third}`
          drugsOfClass.set(code, places.map(id))
          return classOf(code, kind, undefined, places[0])
        }),
      ),
    ),
  ),
)

export const modules: ModularConfig[] = [
  {
    showPosition: '5',
    isShow: true,
    details: [
      { detailsImgUrl: '/static/seed/banner-01.png', detailsUrl: productPage(1) },
      { detailsImgUrl: '/static/seed/banner-03.png', detailsUrl: productPage(15) },
    ],
  },
]

/** Stories about a brand, each with its drugs. */
export const topics = [
  {
    id: 'topic1',
    activityContent: '<h2>家里常备这几样，小毛病不慌</h2><p><img src="/static/seed/article-09.png"></p><p>感冒发热、肠胃不适、小伤口，按用途分开放，定期检查有效期。</p>',
    places: [15, 16, 27, 34, 39, 47],
  },
]
/**
 * An unknown topic gives an empty list; otherwise the drugs come in the order of `places`.
 */
export const drugsOfTopic = (topic: string) => topics.find(({ id }) => id === topic)?.places.map(drug) ?? []

/** The frames that lie over the pictures of some drugs. */
export const frames: Record<string, string> = { [id(15)]: '/static/seed/frame-02.png', [id(31)]: '/static/seed/frame-01.png', [id(37)]: '/static/seed/frame-01.png' }
