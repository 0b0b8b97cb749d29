/*
 * Fills the tables of doctor services at load time. Two templates, `kinds`, are laid over the
 * shared fields in `usual` for the doctors from consultDoctors(), and a handful of offers of
 * doctor 2001 are appended. A second list gets one drug application service per doctor. The bare
 * import of './doctors' runs first, so accounts and profiles are stored before consultDoctors() is
 * read. The ids built here are looked up by other seeds, for example 'svc-2005-1' in a post.
 */
import type { DoctorService } from '@/features/doctors/records'
import { consultDoctors } from '../tables/doctors'
import { doctorServices, drugServices, serviceTeams } from '../tables/services'
import './doctors'

// What the doctors offer.

const picture = (number: number) => ({ fileList: [{ imgUrl: `/static/seed/offer-0${number}.png` }] })

/**
 * The position in this list becomes the end of the service id, so a new kind belongs at the end.
 * svcValidLengthMs is counted in minutes here: 48 hours is 48 × 60 = 2880, 7 days is 10 080. The
 * special offers spread one of these and override what differs; those built on the first kind must
 * set hotFlag back to '0', as they would inherit '1'.
 */
const kinds = [
  {
    ...picture(1),
    serviceType: 'IMG_TEXT',
    imgUrl: '/static/seed/service-07.png',
    serviceTypeName: '图文咨询',
    svcName: '图文咨询（48小时）',
    svcDesc: '以文字和图片与医生交流，48小时内不限次数',
    price: 39,
    svcValidLengthMs: 2880,
    hotFlag: '1',
  },
  {
    ...picture(3),
    serviceType: 'FOLLOW_UP',
    imgUrl: '/static/seed/service-06.png',
    serviceTypeName: '复诊随访',
    svcName: '复诊随访（7天）',
    svcDesc: '医生跟踪病情并调整用药，7天内有效',
    price: 129,
    svcValidLengthMs: 10_080,
  },
] satisfies Partial<DoctorService>[]

/**
 * Spread first in each record, so that whatever follows can override it. Offers with limited
 * places set both numbers themselves, such as 50 with 12 used, or 5 with 5 used and sellOutFlag
 * '1'.
 */
const usual = {
  svcFlow: '<p>1. 填写就诊人和病情描述</p><p>2. 支付费用</p><p>3. 等待医生接诊，开始沟通</p>',
  limitNum: -1,
  usedLimitNum: 0,
  showFlag: '1',
} satisfies Partial<DoctorService>

/** Services of single doctors: free, cheaper the first time, cheaper for all, sold out, of a team, and before a diagnosis. */
const special: DoctorService[] = [
  {
    ...usual,
    ...kinds[0],
    id: 'svc-2001-4',
    doctorId: '2001',
    hotFlag: '0',
    svcName: '血糖解读（24小时）',
    svcDesc: '上传近一周的血糖记录，医生帮您解读',
    price: 0,
    svcValidLengthMs: 1440,
  },
  {
    ...usual,
    ...kinds[1],
    id: 'svc-2001-5',
    doctorId: '2001',
    svcName: '糖尿病全程管理（30天）',
    svcDesc: '首次购买有优惠，30天内随时调整方案',
    price: 299,
    firstPreferentialPrice: 99,
    svcValidLengthMs: 43_200,
    limitNum: 50,
    usedLimitNum: 12,
  },
  {
    ...usual,
    ...kinds[0],
    ...picture(2),
    id: 'svc-2001-6',
    doctorId: '2001',
    hotFlag: '0',
    svcName: '周末门诊答疑',
    svcDesc: '每周六上午在线答疑，名额有限',
    price: 199,
    preferentialPrice: 159,
    svcValidLengthMs: 240,
    limitNum: 5,
    usedLimitNum: 5,
    sellOutFlag: '1',
  },
  {
    ...usual,
    ...kinds[0],
    ...picture(4),
    id: 'svc-2001-7',
    doctorId: '2001',
    serviceType: 'TEAM',
    serviceTypeName: '团队咨询',
    hotFlag: '0',
    svcName: '代谢病专家团队咨询（3天）',
    svcDesc: '内分泌、心血管和神经内科专家共同解答',
    price: 399,
    preferentialPrice: 299,
    svcValidLengthMs: 4320,
  },
  {
    ...usual,
    ...kinds[0],
    ...picture(5),
    id: 'svc-2001-8',
    doctorId: '2001',
    serviceType: 'PRE_DIAGNOSIS',
    serviceTypeName: '诊前咨询',
    hotFlag: '0',
    svcName: '极速诊前咨询',
    svcDesc: '就诊前先问清楚，少跑一趟医院',
    price: 29,
    firstPreferentialPrice: 0,
    svcValidLengthMs: 30,
  },
]

/** A doctor who offers nothing yet. */
const NEWCOMER = '2019'

// Doctor 2002 gets svc-2002-1 and svc-2002-2 from the two kinds. The special ids start at
// svc-2001-4, so a fourth kind would produce that id twice.
doctorServices.push(
  ...consultDoctors()
    .filter(({ cloudUserId }) => cloudUserId !== NEWCOMER)
    .flatMap(({ cloudUserId }) => kinds.map((kind, index): DoctorService => ({ id: `svc-${cloudUserId}-${index + 1}`, doctorId: cloudUserId, ...usual, ...kind }))),
  ...special,
)
// The key must equal the id of the TEAM offer above; the members are the same three doctors as in
// expert team et1.
serviceTeams.set('svc-2001-7', ['2001', '2002', '2005'])

// No doctor is filtered out here, unlike above. The first kind supplies the pictures and the valid
// length, and the fields after the spread replace its type, texts, price and hotFlag.
drugServices.push(
  ...consultDoctors().map(({ cloudUserId }): DoctorService => ({
    ...usual,
    ...kinds[0],
    id: `drugs-${cloudUserId}`,
    doctorId: cloudUserId,
    serviceType: 'BUY_DRUG',
    serviceTypeName: '申请用药',
    svcName: '申请用药',
    svcDesc: '医生确认后开具用药建议',
    price: 0,
    hotFlag: '0',
  })),
)
