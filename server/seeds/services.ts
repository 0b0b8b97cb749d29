/*
 * Gives each doctor one service of each kind, in the order of kinds, with ids such as svc-2005-1
 * for the first.
 */
import type { DoctorService } from '@/features/consultations/records'
import { consultDoctors } from './doctors'

/**
 * The svcValidLengthMs values count minutes: 2880 is the 48 hours and 10 080 the 7 days of the
 * names. A kind's position sets the number at the end of its id.
 */
const kinds = [
  { serviceType: 'IMG_TEXT', imgUrl: '/static/seed/service-07.png', serviceTypeName: '图文咨询', svcName: '图文咨询（48小时）', svcDesc: '以文字和图片与医生交流，48小时内不限次数', price: 39, svcValidLengthMs: 2880 },
  { serviceType: 'VIDEO', imgUrl: '/static/seed/service-02.png', serviceTypeName: '视频咨询', svcName: '视频咨询（15分钟）', svcDesc: '与医生预约时间进行视频交流', price: 99, svcValidLengthMs: 1440 },
  { serviceType: 'FOLLOW_UP', imgUrl: '/static/seed/service-06.png', serviceTypeName: '复诊随访', svcName: '复诊随访（7天）', svcDesc: '医生跟踪病情并调整用药，7天内有效', price: 129, svcValidLengthMs: 10_080 },
]

/** What each doctor offers. */
export const doctorServices: DoctorService[] = consultDoctors.flatMap(({ cloudUserId }) =>
  kinds.map((kind, index) => ({
    id: `svc-${cloudUserId}-${index + 1}`,
    doctorId: cloudUserId,
    svcFlow: '<p>1. 填写就诊人和病情描述</p><p>2. 支付费用</p><p>3. 等待医生接诊，开始沟通</p>',
    limitNum: -1,
    usedLimitNum: 0,
    showFlag: '1',
    ...kind,
  })),
)
