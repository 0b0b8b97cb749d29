/*
 * Builds one lookup from a dictionary's name to its codes and their words. Each group is made once
 * at load by items or words, which turn the keys of an object into string values in key order, and
 * the groups are then spread into a single map. labelOf searches that map by strict comparison of
 * strings: labelOf('sex', '2') gives 女, while an unlisted '9' comes back as it is. The words of
 * states come from the tables of the features, so they are kept in one place.
 */
import type { DictItem } from '@/common/records'
import { adviceStates } from '@/features/advisedDrugs/records'
import { consultStates } from '@/features/consultations/records'
import { deliveryStates } from '@/features/delivery/records'
import { wishStates } from '@/features/wishes/records'

// The words of codes, as the app and the server read them.

const items = (entries: Record<string, string>): DictItem[] => Object.entries(entries).map(([value, label]) => ({ value, label }))

/** The words of a table of states. */
const words = (states: Record<string, { text: string }>) => Object.entries(states).map(([value, { text: label }]): DictItem => ({ value, label }))

/**
 * Keys that are whole numbers come out in ascending order, however they are written here; others,
 * such as SCAN or ARTICLE, keep the written order. Either way the value becomes a string, so
 * 100001 is found only as '100001'.
 */
const people = {
  sex: items({ 1: '男', 2: '女' }),
  // Written out, since an object would put the key 0 first.
  yes_no: [
    { value: '1', label: '是' },
    { value: '0', label: '否' },
  ],
  PATIENT_RELATION: items({
    PATIENT_RELATION_01: '本人',
    PATIENT_RELATION_02: '配偶',
    PATIENT_RELATION_03: '父母',
    PATIENT_RELATION_04: '子女',
    PATIENT_RELATION_05: '兄弟姐妹',
    PATIENT_RELATION_06: '其他亲友',
  }),
  CERTIFICATE_TYPE: items({ 100001: '居民身份证', 100002: '护照', 100003: '港澳居民来往内地通行证', 100004: '台湾居民来往大陆通行证' }),
  IHOSP_BIND_TYPE: items({ SCAN: '扫码添加', INTEREST: '关注医生', CONSULT: '在线问诊', INVITE: '邀请注册' }),
  CLOUD_FAVORITE_TYPE: items({ DOCTOR_DYNAMIC: '医生动态', ARTICLE: '文章', DRUG: '药品', SHOP: '药店' }),
}

/**
 * '3A' and its like don't count as whole numbers to an object, so the hospital levels stay as
 * written, from the highest down, with NONE last.
 */
const doctors = {
  dtp_doctor_title: items({
    CHIEF_PHYSICIAN: '主任医师',
    DEPUTY_CHIEF_PHYSICIAN: '副主任医师',
    ATTENDING_PHYSICIAN: '主治医师',
    RESIDENT_PHYSICIAN: '住院医师',
    CHIEF_PHARMACIST: '主任药师',
    SUPERVISING_PHARMACIST: '主管药师',
    LICENSED_PHARMACIST: '执业药师',
  }),
  DIM_HOSPITAL_LEVEL: items({ '3A': '三级甲等', '3B': '三级乙等', '2A': '二级甲等', '2B': '二级乙等', '1A': '一级甲等', NONE: '未定级' }),
  DOCTOR_WORK_TIME: items({ MORNING: '上午', AFTERNOON: '下午', EVENING: '晚上' }),
  LIVE_BROADCAST_STATUS: items({ BROADCAST_CREATE: '预告', BROADCAST_UNDERWAY: '直播中', BROADCAST_FINISH: '已结束' }),
}

/**
 * A state added to consultStates gets its word here without further work. The reasons keep the
 * written order, so a new one belongs above 其他原因 if that is to stay last.
 */
const consultations = {
  IHOSP_ORDER_STATUS: words(consultStates),
  IHOSP_PAY_STATUS: items({ WAIT_PAY: '待支付', PAY_SUCCESS: '支付成功' }),
  BUYER_CANCEL_REASON: items({
    BUYER_CANCEL_01: '不想咨询了',
    BUYER_CANCEL_02: '信息填写错误',
    BUYER_CANCEL_03: '医生长时间未接诊',
    BUYER_CANCEL_04: '已到医院就诊',
    BUYER_CANCEL_05: '其他原因',
  }),
  DOCTOR_CANCEL_REASON: items({
    DOCTOR_CANCEL_01: '暂时没有时间接诊',
    DOCTOR_CANCEL_02: '病情不属于擅长领域',
    DOCTOR_CANCEL_03: '病情描述不清楚',
    DOCTOR_CANCEL_04: '病情紧急，建议尽快到医院就诊',
    DOCTOR_CANCEL_05: '患者要求取消',
    DOCTOR_CANCEL_06: '其他原因',
  }),
}

/**
 * Both names have a list of their own with the same words, so a change to one doesn't reach the
 * other.
 */
const remotePrescriptions = {
  cloud_doctor_lty_type: items({ 0: '西药', 1: '中药' }),
  presc_drug_type: items({ 0: '西药', 1: '中药' }),
}

/**
 * A number must keep its meaning once it is in use: giving 5 another word would change what
 * labelOf says of everything that already holds '5'.
 */
const drugs = {
  SPECIAL_DRUG_TYPE: items({ TB: '特病', YB: '医保', LC: '冷藏', JK: '进口' }),
  DRUG_ADMINISTRATION_METHOD: items({
    1: '口服',
    2: '饭前口服',
    3: '饭后口服',
    4: '睡前口服',
    5: '含服',
    6: '舌下含服',
    7: '嚼服',
    8: '冲服',
    9: '外用',
    10: '滴眼',
    11: '滴耳',
    12: '滴鼻',
    13: '吸入',
    14: '皮下注射',
    15: '肌肉注射',
    16: '静脉滴注',
    17: '直肠给药',
    18: '阴道给药',
  }),
  /** Records keep a unit as it is written. */
  DRUG_DOSAGE_UNIT: ['片', '粒', '袋', '支', '丸', '瓶', '贴', '滴', '喷', 'mg', 'g', 'μg', 'ml', 'IU'].map(unit => ({ value: unit, label: unit })),
  DRUG_PERFORM_FREQ: items({
    1: '每日一次',
    2: '每日两次',
    3: '每日三次',
    4: '每日四次',
    5: '每晚一次',
    6: '隔日一次',
    7: '每周一次',
    8: '每周两次',
    9: '每两周一次',
    10: '每四周一次',
    11: '每六小时一次',
    12: '每八小时一次',
    13: '每十二小时一次',
    14: '必要时',
  }),
}

/**
 * The 0 of NOTIFY_DRUG_MEMO and NOTIFY_AE is a real answer, that there is nothing special, and it
 * comes first. Code that turns it into a number mustn't take it for a missing one.
 */
const plans = {
  DICT_NOTIFY_DATE_STATUS: items({ WAIT: '未开始', EFF: '进行中', EXP: '已过期' }),
  NOTIFY_DRUG_MEMO: items({
    0: '无特殊要求',
    1: '饭前服用',
    2: '饭后服用',
    3: '空腹服用',
    4: '睡前服用',
    5: '整片吞服，不可嚼碎',
    6: '用药期间禁酒',
    7: '避免驾驶和高空作业',
    8: '避免与牛奶同服',
    9: '避免食用西柚',
    10: '多喝水',
    11: '注意防晒',
    12: '冷藏保存',
  }),
  NOTIFY_FEEL: items({ 1: '好转', 2: '没有变化', 3: '变差' }),
  NOTIFY_AE: items({
    0: '无不适',
    1: '恶心',
    2: '呕吐',
    3: '腹泻',
    4: '便秘',
    5: '食欲下降',
    6: '头痛',
    7: '头晕',
    8: '乏力',
    9: '失眠',
    10: '嗜睡',
    11: '皮疹',
    12: '瘙痒',
    13: '发热',
    14: '咳嗽',
    15: '心悸',
    16: '关节疼痛',
  }),
}

/**
 * The labels of IHOSP_PAGE_PHONE are telephone numbers, not words. labelOf returns the number for
 * 'SERVICE', but a misspelt code returns itself, which nobody can dial.
 */
const reservations = {
  DIAG_DRUG_ORDER_STATUS: words(adviceStates),
  DIAG_DRUG_BUYER_CANCEL_REASON: items({
    DIAG_DRUG_BUYER_CANCEL_REASON_01: '不想要了',
    DIAG_DRUG_BUYER_CANCEL_REASON_02: '药品或数量有误',
    DIAG_DRUG_BUYER_CANCEL_REASON_03: '已在别处购药',
    DIAG_DRUG_BUYER_CANCEL_REASON_04: '其他原因',
  }),
  CLOUD_ORDER_DRAWBACK: items({ DRAWBACK_INIT: '退款中', DRAWBACK_FINISH: '退款成功' }),
  IHOSP_PAGE_PHONE: items({ PHARMACIST: '400-000-1234', SERVICE: '400-000-5678' }),
}

/**
 * In OPEN_SCREEN_ADVERTISE_TIME the value holds the figure, and the label only says that it counts
 * seconds. POSTAGE_TYPE sorts itself: an added 6 would stand between 5 and 8 wherever it is
 * written.
 */
const shopOrders = {
  OPEN_SCREEN_ADVERTISE_TIME: items({ 5: '开屏广告秒数' }),
  // The order form offers these from the last to the first.
  DELIVERY_TYPE: items({ SELF_RAISE: '门店自提', DELIVERY_MAIL: '送货邮寄' }),
  // The values are the amounts.
  POSTAGE_TYPE: items({ 0: '包邮', 5: '5元', 8: '8元', 10: '10元', 12: '12元', 15: '15元', 20: '20元' }),
  RESERVE_PAY_METHOD: items({ ONLINE_PAYMENT: '线上支付', OFFLINE_PAYMENT: '线下支付' }),
  RESERVE_PAY_STATE: items({ WAIT_PAYMENT: '待支付', FINISH_PAYMENT: '已支付' }),
}

/**
 * Only REQ_DEAL_STATE follows a table of states. A new code for the other lists has to be added
 * here, or labelOf shows the bare code.
 */
const wishes = {
  REQ_SOURCE_FROM: items({ APP: '手机应用', AGENT_ORDER: '药师代下单' }),
  REQ_DEAL_STATE: words(wishStates),
  REQ_DEAL_STATE_CANCEL_DESC: items({ USER_CANCEL: '用户取消', PHARMACIST_CANCEL: '药师取消', PAY_TIMEOUT: '超时未支付' }),
  RESPONSE_STATE: items({ COMMON_SALE: '立即销售', DELAY_SALE: '延迟销售', OUT_OF_STOCK: '暂时缺货', NOT_NEEDED: '用户不需要', NO_CONTACT: '联系不上用户' }),
}

/**
 * A code means nothing without the name of its dictionary: '1' is 已下单 in SF_SEND_ORDER_STATUS but
 * 销售 in ORDER_STATUS.
 */
const delivery = {
  EXPRESS_COMPANY: items({ SF: '顺丰快递', EMS: '邮政快递', JD: '京东快递', SHOP_DELIVERY: '门店配送' }),
  SF_SEND_ORDER_STATUS: items({ 1: '已下单', 2: '已取件', 3: '运输中', 4: '派送中', 5: '已签收', 6: '异常件' }),
  dtp_order_state: words(deliveryStates),
  ORDER_STATUS: items({ 1: '销售', 2: '退货' }),
}

/**
 * Names must differ across all groups. If two groups had the same one, the later list would
 * replace the earlier as a whole, without an error and without merging.
 */
export const dictionaries = new Map<string, DictItem[]>(
  Object.entries({
    ...people,
    ...doctors,
    ...consultations,
    ...remotePrescriptions,
    ...drugs,
    ...plans,
    ...reservations,
    ...shopOrders,
    ...wishes,
    ...delivery,
  }),
)

/** The text of a code; the code itself when no dictionary has it. */
export const labelOf = (type: string, code = '') => dictionaries.get(type)?.find(({ value }) => value === code)?.label ?? code
