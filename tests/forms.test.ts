/*
 * Puts the forms of the app through four shared tests, driven by one table. A row says how a form
 * is reached, which field is written and, by its optional keys, which tests it takes part in:
 * drafts for the forms that aren't secret, and then secrets, a change of subject, new things and
 * shared records. Accounts run side by side, but the tests of one account run one after another,
 * because they work on the same data and hand their phones on through `idle`. A test takes its
 * phones first and puts them down last, back at the home page.
 */
import type { Locator, Page } from 'playwright-core'
import { describe, test } from 'vitest'
import { queryNormalSvcDiagDrugNameList } from '@/features/advice/api'
import { queryMailAddressList } from '@/features/addresses/api'
import { queryDiagDrugOrderList } from '@/features/advisedDrugs/api'
import { getOrderInfo, queryPatientIhospOrderList, queryUserPatientHrList } from '@/features/consultations/api'
import { queryDoctorUserGrpAndNumList } from '@/features/contacts/api'
import { queryRequireList as queryRequirements } from '@/features/finder/api'
import { getConversationList } from '@/features/messages/api'
import { queryDoctorSendList, queryMyDynamicList } from '@/features/outreach/api'
import { queryUserPatientInfoList } from '@/features/persons/api'
import { queryNotifyAppraiseList, queryUserDrugNotifySetList } from '@/features/plans/api'
import { queryOrderListOfUser } from '@/features/shopOrders/api'
import { queryPickingListDoctorClient } from '@/features/stocking/api'
import { queryRequireList, wishOrder } from '@/features/wishes/api'
import { orderOf } from '@/features/wishes/records'
import { allowErrors, answer, ask, backAt, loseAnswer, openPage, openPhone, seen, signIn, useApp, accounts } from './app'

useApp()
// The answers that are lost on purpose.
allowErrors(/ERR_FAILED/)

/**
 * A string has to be the whole accessible name, while a regular expression may match a part of it.
 * Names that carry changing text, such as a count or a chosen value, therefore need an expression.
 */
type Name = string | RegExp
/** What is tapped, or written into fields. */
type Step = Name | Record<string, string>

/**
 * A row of the table below. `about`, `shared`, `makes` and `isSecret` each bring the form into a
 * test of their own, and a row without them only takes the one on drafts. A new form should get
 * each key that fits it, since a key left out means that nothing of the kind is checked.
 */
interface Form {
  /** Its title, or that of its sheet. */
  title: string
  /** The page where it is, or from which it is opened. */
  at: string
  /** What is tapped from there on to open it. */
  by?: Name[]
  /** What is written or ticked there. */
  field: Name
  /**
   * Where it is left out, `write` fills in '7'. It is needed where that would be no change or
   * wouldn't be accepted. Fields that can't be typed into are clicked, and ignore it.
   */
  text?: string
  /** What is chosen where the field leads to. */
  picks?: Name[]
  /** With a password in it, or a code: nothing of it is kept, and nobody asks. */
  isSecret?: true
  /** A tap beside it leaves it open. */
  steady?: true
  /** It outlives its page: nobody asks before a step back. */
  stays?: true
  /** Whom or what it is about: where that is chosen, and two of them. */
  about?: { at: RegExp; one: RegExp; other: RegExp; end?: Name; /** Both are part of one thing, and given up with it. */ goes?: true }
  /** Others write the same record; `besides` is another field of it. */
  shared?: { button: Name; besides?: Name }
  /** It makes something new, where `found` finds what the field said. */
  makes?: {
    /**
     * All else that the form needs before it can be sent. It is done only once, so after the
     * reload the form itself has to bring it back along with the field.
     */
    rest?: Step[]
    /** Where nothing is typed: what is chosen first, and what in its place, under the words that the thing has of it. */
    choices?: Record<string, Step[]>
    /**
     * Its name may change with what is chosen, which an expression allows for, as with /^创建群聊/.
     */
    button: Name
    /**
     * The button of the dialog that asks again before anything is sent.
     */
    sure?: string
    /** It asks for the money at once. */
    pays?: true
    /**
     * Matched against the address of the request. It decides which answer is lost and which one is
     * waited for, so it mustn't fit another request that the form makes at that time.
     */
    to: RegExp
    /**
     * Asks the server for what it has of this kind, old things included. Only the words of the
     * running test are picked out afterwards, so the list needs no filter, but it has to reach far
     * enough to contain the new thing.
     */
    found: (page: Page) => Promise<(string | number | null | undefined)[]>
  }
}

const whole = { pageNo: 1, pageSize: 100 }
/**
 * Two forms for the same kind of wish share this and differ only in their button.
 */
const wishes = {
  to: /submitRequireOrderByPatient/,
  found: async (page: Page) => (await ask(page, queryRequireList, { ...whole, cloudUserId: '', dealState: 'NORMAL' })).dataList!.map(({ reqDesc }) => reqDesc),
}

/** The row of the address that an order goes to. */
const addressed = /路\d+号/

const stocking = 'pages/stocking/index'
const groups = 'pages/doctorIM/me/patient/group/manage'
const oftenUsed = 'pages/doctorIM/me/drugRemind_often/list'
const consultations = 'pages/doctorIM/main/index'
const delivery = 'pages/shop/order/detail?id=PS20261002'

/**
 * The order of the rows counts: tests of one account run one after another, and what one of them
 * leaves on the server is there for the next. `Partial` lets an account go without forms.
 */
const forms: Partial<Record<keyof typeof accounts, Form[]>> = {
  patient: [
    {
      title: '意见反馈',
      at: 'pages/me/components/feedBack',
      field: '您的宝贵意见',
      makes: {
        button: '提交',
        to: /addUserFeedBack/,
        // Feedback is read from the text of the /dev page, fetched from within the page so that it
        // is the same server. The expression takes the digits behind the user's name, so "王秀兰：11"
        // gives "11", and without a match the list is empty.
        found: async page => (await page.evaluate(async () => (await fetch('/dev')).text())).match(/(?<=王秀兰：)\d+/g) ?? [],
      },
    },
    {
      title: '添加用药计划',
      at: 'pages/drug-remind/add',
      field: '用药剂量',
      about: { at: /添加药品|厂商/, one: /二甲双胍片/, other: /阿卡波糖片/, goes: true },
      makes: {
        rest: ['添加药品', /阿卡波糖片/, '添加家人', /王秀兰/],
        button: '完成',
        to: /addUserSelfDrugNotifySet/,
        found: async page => (await ask(page, queryUserDrugNotifySetList, { id: '' }))!.map(plan => plan.drugNotifySetDtlRespList?.[0].dosage),
      },
    },
    { title: '用药时间', at: 'pages/drug-remind/drugTime', field: '用药剂量' },
    { title: '用药频次', at: 'pages/drug-remind/drugFreq', field: '每周' },
    { title: '用药周期', at: 'pages/drug-remind/drugCycle', field: '无限期' },
    { title: '新增药品', at: 'pages/drug-remind/drug/index', by: ['添加'], field: '药品名称' },
    {
      title: '用药评价',
      at: 'pages/drug-remind/index',
      by: [/^二甲双胍片/, /^用药评价/, '添加'],
      field: '用药评价',
      makes: {
        rest: [/添加状态/, '无不适', '确定'],
        button: '完成',
        to: /editNotifyAppraise/,
        // Evaluations hang on a plan, so the plan's id is looked up by the name of the drug first.
        // The plan has to exist on the server, or reading its id throws.
        found: async page => {
          const plans = (await ask(page, queryUserDrugNotifySetList, { id: '' }))!
          const { id } = plans.find(({ drugName }) => drugName === '二甲双胍片')!
          return (await ask(page, queryNotifyAppraiseList, { id }))!.map(({ explain }) => explain)
        },
      },
    },
    {
      title: '申请咨询',
      at: 'pages/patientIM/IM/apply/index?doctorId=2001&doctorSrvId=svc-2001-2',
      field: '病情描述',
      about: { at: /就诊人/, one: /王秀兰.*手机号/, other: /王小明.*手机号/ },
      makes: {
        button: '提交',
        to: /addIhospSvcOrder/,
        // The description is taken from the detail of each order, which costs one more request per
        // order. They are sent together.
        found: async page => {
          const orders = (await ask(page, queryPatientIhospOrderList, { ...whole, buyerUserId: '1001' })).dataList!
          return Promise.all(orders.map(async ({ id }) => (await ask(page, getOrderInfo, { id })).orderSvcDetail?.patientSaid))
        },
      },
    },
    {
      title: '上传病历',
      at: 'pages/patientIM/file/add',
      field: '主诉',
      about: { at: /就诊人/, one: /王秀兰.*手机号/, other: /王小明.*手机号/ },
      makes: {
        rest: ['添加就诊人', /王小明/],
        button: '提交',
        to: /addOrEditUserPatientHr/,
        found: async page => (await ask(page, queryUserPatientHrList, { ...whole, id: 'up2' })).dataList!.map(({ patientSaid }) => patientSaid),
      },
    },
    {
      title: '加入愿望单',
      at: 'pages/online-medicine/demand/submit',
      field: '需求描述',
      makes: {
        rest: [/自提门店/, /滨江店/],
        button: '提交',
        to: /addRequire/,
        found: async page => (await ask(page, queryRequirements, { ...whole, id: '' })).dataList!.map(({ reqDesc }) => reqDesc),
      },
    },
    { title: '修改用药计划', at: 'pages/drug-remind/index', by: ['编辑阿司匹林肠溶片'], field: '用药剂量', shared: { button: '完成', besides: '周二' } },
    { title: '修改收货地址', at: 'pages/online-shop/address/index', by: [/^编辑建国路/], field: '姓名', shared: { button: '保存', besides: '手机号' } },
    { title: '修改就诊人', at: 'pages/patientIM/IM/patient/info?id=up2&type=editor', field: '姓名', shared: { button: '确认', besides: '手机号' } },
    { title: '编辑姓名', at: 'pages/online-shop/personalCenter/userInfo/index', by: ['姓名'], field: '请输入' },
    {
      title: '就诊人信息',
      at: 'pages/patientIM/IM/patient/info',
      field: '姓名',
      makes: {
        rest: [{ 身份证号: '320101197902260038', 手机号: '13900001002' }],
        button: '确认',
        to: /addOrEditUserPatient/,
        found: async page => (await ask(page, queryUserPatientInfoList, { ...whole, cloudUserId: '1001' })).dataList!.map(({ userName }) => userName),
      },
    },
    {
      title: '编辑收货地址',
      at: 'pages/online-shop/address/add',
      field: '详细地址',
      makes: {
        rest: [{ 姓名: '王秀兰', 手机号: '13800000001' }, /所在区域/, '确认'],
        button: '保存',
        to: /editMailAddress/,
        found: async page => (await ask(page, queryMailAddressList, { ...whole, cloudUserId: '1001' })).dataList!.map(({ addressDetail }) => addressDetail),
      },
    },
    { title: '愿望登记', at: 'pages/online-shop/patient/demand/photo', field: '需求描述', makes: { ...wishes, button: '发送给药师' } },
    { title: '没有找到的药品', at: 'pages/online-shop/patient/search/result?keyword=无此药', field: '需求描述', makes: { ...wishes, button: '提交' } },
    { title: '确认预约单', at: 'pages/patientIM/drugRemind/remindhistory?doctorId=2001', by: ['编辑'], field: '二甲双胍片数量' },
    { title: '请选择取消原因', at: 'pages/patientIM/drugRemind/index', by: ['取消'], field: '不想要了' },
    { title: '取消预约单', at: 'pages/patientIM/drugRemind/index', by: ['取消', '不想要了', '确定'], field: /取消预约单原因/, picks: ['已在别处购药'] },
    { title: '申请退款', at: 'pages/online-shop/patient/order/list?tabIndex=2', by: ['申请退款'], field: /退款原因/, picks: ['买错了'] },
    { title: '完善信息', at: 'pages/patientIM/drugRemind/patientInfo?id=da91', field: '手机号' },
    { title: '问诊开方', at: 'pages/online-shop/patient/order/medicalRecord?id=1', field: /身份证/, text: '320101197902260038' },
    {
      title: '选择就诊人',
      at: 'pages/patientIM/IM/patient/patient?id=52001&cloudUserId=2001',
      by: ['添加就诊人'],
      field: '姓名',
      makes: {
        rest: [{ 身份证号: '110101201503073016', 手机号: '13900001003' }],
        button: '立即登记',
        to: /addOrEditUserPatient/,
        found: async page => (await ask(page, queryUserPatientInfoList, { ...whole, cloudUserId: '1001' })).dataList!.map(({ userName }) => userName),
      },
    },
    { title: '为谁咨询', at: 'pages/patientIM/newDoctor/beforeDiagnosis?id=52001', by: ['立即问诊', '添加就诊人'], field: '姓名' },
    { title: '修改密码', at: 'pages/me/components/findPassword', field: '请输入11位手机号', isSecret: true },
    { title: '注销账号', at: 'pages/me/components/destroyConfirm', field: '验证码', isSecret: true },
    { title: '处方信息', at: 'pages/online-shop/patient/order/list?tabIndex=2', by: ['完善信息'], field: '诊断' },
    {
      title: '订单确认',
      at: 'pages/online-shop/patient/order/index?id=g16',
      field: '数量',
      makes: {
        button: '立即支付',
        pays: true,
        to: /reserve\/checkout/,
        // The field here is the quantity itself, so the thing is found by its number: 11 or 12
        // pieces. `made` turns the numbers into strings before it compares them.
        found: async page => (await ask(page, queryOrderListOfUser, { current: 1, size: 50, dealState: 'WAIT_PAY' })).records!.map(({ drugNum }) => drugNum),
      },
    },
    {
      title: '确认预约单的配送方式',
      at: 'pages/patientIM/drugRemind/remind?doctorId=2001',
      field: /^配送方式/,
      picks: ['到店取药', '确定'],
      makes: {
        rest: [/^配送方式/, '确定'],
        choices: { 建国路66号: [addressed, /建国路66号/], 人民路128号3幢502室: [addressed, /人民路128号/] },
        pays: true,
        button: '提交续方',
        to: /saveDiagDrugOrderByPatient/,
        // Nothing is typed in this form, so the address that the order goes to tells one order
        // from another. Its text has to be the same as the key under `choices`.
        found: async page => (await ask(page, queryDiagDrugOrderList, { ...whole, orderStatusStr: 'DIAG_DRUG_ORDER_SUBMIT' })).dataList!.map(({ addressDetail }) => addressDetail),
      },
    },
    { title: '填写预约单', at: 'pages/patientIM/drugRemind/index', by: ['用药建议', '预约药品'], field: /^配送方式/, picks: ['到店取药', '确定'] },
    { title: '预约信息确认', at: 'pages/online-shop/patient/demand/index?tabIndex=1', by: ['去支付'], field: addressed, picks: [/建国路66号/] },
  ],
  doctor: [
    {
      title: '消息群发',
      at: 'pages/doctorIM/message/send',
      field: '消息内容',
      makes: {
        rest: [/发送到/, /甲状腺门诊/, '完成'],
        button: '立即群发',
        sure: '发送',
        to: /addDoctorSendInfo/,
        found: async page => (await ask(page, queryDoctorSendList, whole)).dataList!.map(({ msgContent }) => msgContent),
      },
    },
    {
      title: '发动态',
      at: 'pages/doctorIM/trends/send',
      field: '动态内容',
      makes: {
        button: '发布',
        to: /addDoctorDynamic/,
        found: async page => (await ask(page, queryMyDynamicList, { ...whole, doctorIds: '2001' })).dataList!.map(({ dynamicContent }) => dynamicContent),
      },
    },
    {
      title: '创建群聊',
      at: 'chat/group',
      field: /^群聊名称/,
      makes: {
        rest: [/林晓雯/],
        button: /^创建群聊/,
        to: /createGroup/,
        found: async page => (await ask(page, getConversationList, {})).map(({ showName }) => showName),
      },
    },
    { title: '取消订单', at: consultations, by: ['取消接诊'], field: '其他原因' },
    { title: '开药', at: 'pages/doctorIM/drugRedmind/prescribeDrugs', field: '诊断', about: { at: /就诊人/, one: /^王秀兰/, other: /^刘芳/ } },
    { title: '用法用量', at: oftenUsed, by: [/^糖尿病/, '去开药', /用法用量/], field: '备注', steady: true },
    { title: '常用建议', at: 'pages/doctorIM/me/drugRemind_often/detail', field: '诊断' },
    {
      title: '添加常用建议',
      at: oftenUsed,
      by: ['添加'],
      field: '请输入',
      makes: {
        button: '确定',
        to: /NormalSvcDiagDrugName/,
        found: async page => (await ask(page, queryNormalSvcDiagDrugNameList, { doctorId: '2001' }))!.map(({ showName }) => showName),
      },
    },
    { title: '常用建议的用法用量', at: oftenUsed, by: [/^甲状腺/, /^诊断1/, /^用法用量/], field: '用量' },
    { title: '修改常用建议', at: oftenUsed, by: [/^甲状腺/, /^诊断1/], field: '诊断', shared: { button: '保存' } },
    { title: '修改病历', at: 'pages/doctorIM/me/patient/detail?id=1001', by: ['健康档案', '编辑'], field: '主诉', shared: { button: '提交' } },
    { title: '检查', at: consultations, by: [/^接诊中/, '继续服务', '检查'], field: '备注：', stays: true },
    { title: '检验', at: consultations, by: [/^接诊中/, '继续服务', '检验'], field: /开检验建议|血常规/, picks: ['血常规', /^完成/], stays: true },
    { title: '用药建议', at: consultations, by: [/^接诊中/, '继续服务', '用药建议'], field: '诊断', stays: true },
    { title: '写病历', at: consultations, by: [/^接诊中/, '继续服务', '病历'], field: '诊断：', stays: true, shared: { button: '完成' } },
    { title: '设置备注', at: 'pages/doctorIM/me/patient/detail?id=1001', by: ['设置备注'], field: '请输入备注', shared: { button: '确认' } },
    { title: '设置分组', at: 'pages/doctorIM/me/patient/detail?id=1001', by: [/^设置分组/], field: '甲状腺门诊' },
    {
      title: '添加名称',
      at: groups,
      by: ['添加分组'],
      field: '请输入分组名称',
      makes: {
        button: '确认',
        to: /saveDoctorPatientGrp/,
        found: async page => (await ask(page, queryDoctorUserGrpAndNumList, { doctorId: '2001' }))!.map(({ groupName }) => groupName),
      },
    },
    { title: '编辑分组名称', at: 'pages/doctorIM/me/patient/group/editGroup?id=grp-1', field: '请输入', shared: { button: '完成' } },
    { title: '选择患者', at: groups, by: [/^甲状腺门诊/, '添加患者'], field: /^阿强/ },
    {
      title: '添加备货通知',
      at: 'pages/stocking/add',
      field: '备注',
      about: { at: /添加患者|身份证号/, one: /蒋文斌/, other: /李建国/ },
      makes: {
        rest: [/添加患者/, /^蒋文斌/, { 送货地址: '中山东路77号', 诊断: '2型糖尿病' }, /添加药品/, '增加二甲双胍片数量', '完成'],
        button: '完成',
        to: /addPicking/,
        found: async page => (await ask(page, queryPickingListDoctorClient, { ...whole, keyword: '' })).dataList!.map(({ remarks }) => remarks),
      },
    },
    { title: '添加新患者', at: 'pages/stocking/patient/add', field: '姓名' },
    { title: '取消原因', at: stocking, by: [/^20/, '取消'], field: /取消原因/ },
    { title: '筛选', at: stocking, by: ['筛选'], field: '今天' },
  ],
  pharmacist: [
    {
      title: '代客下单',
      at: 'pages/online-shop/doctor/demand/submit',
      field: '备注',
      about: { at: /关联用户/, one: /王秀兰/, other: /阿强/, end: '确认' },
      makes: {
        rest: [/关联用户/, /阿强/, '确认', '添加', '二甲双胍片', '确认', { '售价(元)': '12.5', 取药人: '王秀兰' }, /销售门店/, /滨江店/, '门店自提', /自提门店/, /中山店/],
        button: '确认',
        to: /submit\/doctor/,
        // Only wishes that hold an order have remarks, and the others come out as undefined, which
        // matches no word looked for.
        found: async page =>
          (await ask(page, wishOrder, { ...whole, dealUserId: '2101', cloudUserId: '', keyword: '', dealStates: 'FINISH' })).dataList!.map(wish => orderOf(wish)?.remarks),
      },
    },
    { title: '响应情况', at: 'pages/online-shop/doctor/demand/index', by: ['查看详情', '去响应'], field: '暂时缺货' },
    { title: '患者详情', at: 'pages/doctorIM/me/patient/phDetail?id=1001', field: '设置备注', shared: { button: '完成' } },
  ],
  shop: [
    { title: '远程问诊-添加其他历史处方', at: 'pages/remotePresc/historyPresc/addOtherHistoryPresc?patientId=cp1', field: '就诊医院' },
    { title: '录入追溯码', at: 'pages/shop/order/detail?id=PS20261001', by: ['追溯码'], field: '第1个追溯码', stays: true },
    { title: '修改数量', at: delivery, by: ['修改'], field: '数量', text: '' },
    { title: '拒收信息', at: delivery, by: ['拒收'], field: '拒收原因' },
    { title: '确定签收?', at: delivery, by: ['签收'], field: /^医院/, picks: ['澄江市中医院', '确定'] },
    { title: '远程问诊-添加就诊人', at: 'pages/remotePresc/addPatient', field: '姓名' },
  ],
  seller: [{ title: '申请下载', at: 'pages/sales/apply', field: /销售产品/, picks: [/二甲双胍片/, '完成'] }],
}

/** Whatever has one of these roles and this name in the sheet or page that is seen. */
function named(page: Page, name: Name, ...roles: Parameters<Locator['getByRole']>[0][]) {
  // The last match in the document wins, so a sheet that stands behind the page in the markup is
  // searched instead of it, and of several sheets the latest one. Without this, a button of the
  // same name on the page below could be tapped.
  const place = page.locator('.custom-popup').or(seen(page)).last()
  // The roles are joined into one locator, so the first element that has any of them is waited
  // for. A row in the table needn't say whether its field is a text box, a switch or a button.
  const [first, ...others] = roles.map(role => place.getByRole(role, { name, exact: true }))
  return others.reduce((found, other) => found.or(other), first).first()
}
const tap = (page: Page, name: Name) => named(page, name, 'button', 'radio', 'checkbox', 'tab').click()
const fieldOf = (page: Page, { field }: Pick<Form, 'field'>) => named(page, field, 'textbox', 'spinbutton', 'radio', 'switch', 'checkbox', 'button')

/**
 * Strictly in order, as a step may open the page or sheet where the next one is found. A record
 * fills its text boxes by their labels, in the order they are written down.
 */
async function take(page: Page, steps: Step[] = []) {
  for (const step of steps) {
    if (typeof step === 'string' || step instanceof RegExp) await tap(page, step)
    else for (const [label, text] of Object.entries(step)) await named(page, label, 'textbox').fill(text)
  }
}
async function open(page: Page, { at, by }: Form) {
  await openPage(page, at)
  await take(page, by)
}
/** Taps everything around a field. What is tapped does nothing of its own here; sent would be the form. */
const tapAround = (field: Locator) =>
  field.evaluate(element => {
    // Listening on the window in the capture phase, this runs before the handlers further down and
    // keeps the click from them. The default action isn't prevented, so a button that would submit
    // the form still does, and the test then finds a thing that nobody sent.
    const stop = (event: Event) => event.stopImmediatePropagation()
    window.addEventListener('click', stop, true)
    // Clicks made by script are handled at once, so the listener can go right after the loop. The
    // field has to be inside a form.
    for (const thing of element.closest('form')!.querySelectorAll<HTMLElement>('button:not([hidden]), a, [role]')) thing.click()
    window.removeEventListener('click', stop, true)
  })
/** What stands in a field, or whether it is ticked. */
const read = (field: Locator) => field.evaluate((element: HTMLInputElement) => element.value || element.ariaChecked || element.ariaPressed || element.innerText)
/**
 * Typing replaces what is in the field, while a click switches or chooses. Writing twice to a
 * switch would therefore undo the first time.
 */
const write = async (field: Locator, text = '7') => ((await field.evaluate(element => element.matches('input, textarea'))) ? field.fill(text) : field.click())

// Accounts run at the same time, the tests within one of them in sequence. The tests take `expect`
// from their own context, so that an assertion belongs to the right one of those running.
describe.concurrent.each(Object.keys(forms) as (keyof typeof forms)[])('%s', who => {
  const of = (wanted: keyof Form) => forms[who]!.filter(form => form[wanted])
  /** The phones of before, but for those that a failed test has left in a mess. */
  const idle: Page[] = []
  // Gives each new phone its own name, such as patient1 and patient2. The test on shared records
  // needs two at once.
  let opened = 0
  let home = ''

  // Prefers a phone that was put down and is signed in already. A new one is signed in first, and
  // the page it lands on becomes the home of this account.
  async function takePhone() {
    const known = idle.pop()
    if (known) return known
    const page = await openPhone(`${who}${++opened}`)
    await signIn(page, accounts[who])
    home = new URL(page.url()).hash
    return page
  }
  // Changing only the hash moves the app without loading the document anew, so what it holds in
  // memory lives on. That is what makes coming back to a form different from a reload.
  async function goHome(page: Page) {
    await page.evaluate(tabs => void (location.hash = tabs), home)
    await backAt(page, 0)
  }
  // Stands at the end of each test. One that fails never gets here, so its phone isn't handed to
  // the next.
  async function putDown(...pages: Page[]) {
    for (const page of pages) await goHome(page)
    idle.push(...pages)
  }

  test.sequential.for(forms[who]!.filter(({ isSecret }) => !isSecret))('$title keeps what is written until its user gives it up', async (form, { expect }) => {
    const page = await takePhone()
    const field = fieldOf(page, form)
    const stands = (words: string | null) => expect.poll(() => read(field)).toBe(words)
    const isGone = () => field.waitFor({ state: 'detached' })
    await open(page, form)
    const before = await read(field)
    await write(field, form.text)
    await take(page, form.picks)
    // Makes sure that writing has changed something. Otherwise the checks below would pass without
    // a draft.
    await expect.poll(() => read(field)).not.toBe(before)
    const written = await read(field)
    const isSheet = await page.locator('.custom-popup').count()
    // A sheet is opened from a page that is still there, so the last step of `by` is enough. A
    // form with a page of its own is reached again from the home page.
    async function openAgain() {
      if (isSheet) return tap(page, form.by!.at(-1)!)
      await goHome(page)
      await open(page, form)
    }

    await page.reload()
    // A page comes back by itself after a reload, but a sheet is closed by it and has to be opened
    // again before its draft can be seen.
    if (isSheet) await openAgain()
    await stands(written)
    await page.goBack()
    // Forms that outlive their page close without a question and show the same words when opened
    // again. The others ask, and both answers are tried: going on keeps the words, giving up
    // brings back what stood there at first.
    if (form.stays) {
      await isGone()
      await openAgain()
      await stands(written)
    } else {
      await answer(page, '继续编辑')
      await stands(written)
      // A tap beside a sheet counts as a step back and brings up the question. A steady sheet has
      // to ignore it, so there, as with a page, the question comes from going back once more.
      if (isSheet) await page.locator('.custom-popup').click({ position: { x: 5, y: 5 } })
      if (form.steady) await stands(written)
      if (!isSheet || form.steady) await page.goBack()
      await answer(page, '放弃')
      await isGone()
      await openAgain()
      await stands(before)
    }
    // Nothing has been written since it was opened anew, so this step back must not ask. A dialog
    // here would keep the field in place and the wait would run out.
    await page.goBack()
    await isGone()
    await putDown(page)
  })

  // The number is typed twice: once to see that a reload forgets it, and once to see that leaving
  // doesn't ask. No dialog is answered, so one that appeared would hold up the last wait.
  test.sequential.for(of('isSecret'))('$title keeps nothing, and asks nothing', async (form, { expect }) => {
    const page = await takePhone()
    const field = fieldOf(page, form)
    await open(page, form)
    await field.fill('1380000')
    await page.reload()
    await expect.poll(() => read(field)).toBe('')
    await field.fill('1380000')
    await page.goBack()
    await field.waitFor({ state: 'detached' })
    await putDown(page)
  })

  test.sequential.for(of('about'))('$title begins anew for another, and keeps what was written of the former', async ({ about, ...form }, { expect }) => {
    const { at, one, other, end, goes } = about!
    const page = await takePhone()
    const field = fieldOf(page, form)
    // Choosing may lead to another page, so the field is awaited before and after. `at` has to
    // match both the empty chooser and the one that shows a choice, since it is used again with
    // each turn.
    async function turnTo(name: RegExp) {
      await field.waitFor()
      await take(page, [at, name, ...(end ? [end] : [])])
      await field.waitFor()
    }
    await open(page, form)
    await turnTo(one)
    await field.fill('7')
    await turnTo(other)
    // Drafts are kept for each subject: the 7 written for the first must not show for the second,
    // and has to be there on return, even after a reload in between.
    await expect.poll(() => read(field)).not.toBe('7')
    await page.reload()
    await turnTo(one)
    await expect.poll(() => read(field)).toBe('7')
    // What is known of one is no news about the other.
    expect(await page.getByText('已有更新的内容').count()).toBe(0)
    if (!goes) {
      // It outlives its page, too.
      await turnTo(other)
      await goHome(page)
      await open(page, form)
      await turnTo(one)
      await expect.poll(() => read(field)).toBe('7')
    }
    await page.goBack()
    await answer(page, '放弃')
    await putDown(page)
  })

  // Counts on through all tests of an account, so each form gets words of its own: the first typed
  // one 11 and 12, the next 13 and 14. With the same words twice, `made` would also find things of
  // an earlier form.
  let number = 10
  test.sequential.for(of('makes'))('$title makes one thing of a lost answer and a correction', async ({ makes, ...form }, { expect }) => {
    const { rest, choices, button, sure, pays, to, found } = makes!
    const page = await takePhone()
    const field = fieldOf(page, form)
    const [first, corrected] = choices ? Object.keys(choices) : [String(++number), String(++number)]
    const say = (words: string) => (choices ? take(page, choices[words]) : field.fill(words))
    // Leaves only the two words of this test, in the order of the server's list. An empty result
    // means that neither was made.
    const made = async () => (await found(page)).map(String).filter(words => [first, corrected].includes(words))
    async function send() {
      await tap(page, button)
      if (sure) await answer(page, sure)
    }
    // The wait for the response is set up before the form is sent, so a quick answer isn't missed.
    // A result code other than zero counts as refused. Where money is asked for, the payment is
    // cancelled, as its dialog would cover the form.
    async function isTaken() {
      const [answered] = await Promise.all([page.waitForResponse(to), send()])
      const isRefused = !!(await answered.json()).resultCode
      if (pays && !isRefused)
        await page
          .getByRole('dialog', { name: /微信支付/ })
          .getByRole('button', { name: '取消', exact: true })
          .click()
      return !isRefused
    }
    await open(page, form)
    await take(page, rest)
    await say(first)
    await tapAround(field)
    await loseAnswer(page, to)
    // Waits for the failure of this very request. The server has done its part by then, so one
    // thing with the first words exists although the app knows nothing of it.
    await Promise.all([page.waitForEvent('requestfailed', request => to.test(request.url())), send()])
    expect(await made()).toEqual([first])
    // A page is loaded anew, so its form has to remember across the reload that something may have
    // been sent. A sheet would be closed by it and simply stays open.
    if (!(await page.locator('.custom-popup').count())) await page.reload()
    await say(corrected)
    // Both ways are right. If the correction is accepted, it takes the place of the first: 11
    // becomes 12, and there is one thing. If it is refused, 11 stands until the user has read so
    // and taps again, and then there are 11 and 12. What must not happen is two things without a
    // word.
    if (await isTaken()) {
      expect(await made()).toEqual([corrected])
    } else {
      // The app says that the first one stands. Who taps once more wants another.
      await answer(page)
      expect(await made()).toEqual([first])
      expect(await isTaken()).toBe(true)
      expect((await made()).toSorted()).toEqual([first, corrected])
    }
    await putDown(page)
  })

  test.sequential.for(of('shared'))('$title meets what others have written, and never own words as theirs', async ({ shared, ...form }, { expect }) => {
    // Without another field, both phones write into the same one. With one, such as the phone
    // number beside the name, the test also shows that changes of others are taken over where the
    // user has written nothing.
    const { button, besides = form.field } = shared!
    const [page, other] = [await takePhone(), await takePhone()]
    const [field, theirs] = [fieldOf(page, form), fieldOf(other, { field: besides })]
    const isSaved = () => field.waitFor({ state: 'detached' })
    for (const phone of [page, other]) await open(phone, form)
    await write(field, '8 ')
    await write(theirs, '13800000009')
    // Read back from the screen because the field may not be a text box: 周二 is clicked, and what
    // counts is its state afterwards.
    const written = await read(theirs)
    await tap(other, button)
    await theirs.waitFor({ state: 'detached' })
    // The other phone has saved in the meantime, so this attempt must end in a notice and not
    // overwrite. The own 8 stays in the field, the other's change appears in its own, and the
    // second tap saves both.
    await tap(page, button)
    await page.getByRole('status').getByText('已有更新的内容').waitFor()
    await expect.poll(async () => (await read(field))?.trim()).toBe('8')
    if (besides !== form.field) await expect.poll(() => read(fieldOf(page, { field: besides }))).toBe(written)
    await tap(page, button)
    await isSaved()

    await goHome(page)
    await open(page, form)
    // What stands on the server now, and what the last step has to restore.
    const stood = await read(field)
    await write(field, '9 ')
    // These rows don't name their request, so any whose address ends in a word with save, edit,
    // modify or update in it loses its answer, modifyUserInfo for one.
    await loseAnswer(page, /(save|edit|modify|update)\w+$/i)
    await Promise.all([page.waitForEvent('requestfailed'), tap(page, button)])
    // Who takes it back hasn't left it alone.
    await write(field, stood ?? '')
    // The field again says what it said when the form was opened, but the server has stored the 9
    // whose answer was lost. A form that saw no change and sent nothing would leave the 9 there.
    await tap(page, button)
    await isSaved()
    // Opened afresh, so that the value comes from the server and not from what the form still
    // held.
    await goHome(page)
    await open(page, form)
    await expect.poll(() => read(field)).toBe(stood)
    await putDown(page, other)
  })
})
