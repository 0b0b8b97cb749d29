/*
 * Ties the path of each consultation page to a title, page settings, a component and sometimes
 * fixed props, and hands the table to `pages()`. Every screen is a function around `import()`, so
 * this table names the components without loading them: a module is fetched when its function is
 * called. Several paths share one component, and fixed props then tell it which variant to show.
 * Loaders that serve several paths are mostly constants above the table.
 */
import { pages } from '@/platform/pages'

/**
 * Serves both `doctorIM/file/editor` and `patientIM/file/add`, with the same title and no props,
 * so nothing in this table tells the editor which path opened it.
 */
const recordEditor = () => import('./RecordEditor.vue')
/**
 * Three paths share this list of doctors. `opens` is 'records' for `doctor-list` and 'chat' for
 * the other two, and `myDoctor` alone adds `manages`.
 */
const servedDoctors = () => import('./ServedDoctors.vue')
/**
 * One component for both detail pages: `kind` is 检查 for the check and 检验 for the test.
 */
const sheet = () => import('./CheckAdvice.vue')
/**
 * Three steps of choosing share this: `type` is 'method' or 'part', and `selectObject` passes
 * none, so the component has to take a missing `type` as the choice of items.
 */
const choice = () => import('./CheckChoice.vue')

/**
 * The keys are the paths that callers open, there with a leading slash: `lateWorks` opens
 * `/pages/doctorIM/jiezhen/drugRedmind`, so a key can't be respelled here alone. `OrderList` and
 * `OrderDetail` stand under two paths each: those in `doctorIM/main` pass `side: 'doctor'`, those
 * in `patientIM/presc` pass nothing and rely on the component's own default.
 */
export default pages({
  'pages/doctorIM/ass/myDoctor': { title: '我的医生', signIn: true, screen: servedDoctors, props: { opens: 'chat', manages: true } },
  'pages/doctorIM/file/detail': { title: '健康档案', buttons: [{ text: '添加' }], signIn: true, screen: () => import('./HealthRecords.vue') },
  'pages/doctorIM/file/doctor-list': { title: '医生工作室', signIn: true, screen: servedDoctors, props: { opens: 'records' } },
  'pages/doctorIM/file/editor': { title: '上传病历', signIn: true, screen: recordEditor },
  'pages/doctorIM/file/list': { title: '病历管理', buttons: [{ text: '添加' }], signIn: true, screen: () => import('./RecordManagement.vue') },
  'pages/doctorIM/file/patient': { title: '选择就诊人', signIn: true, screen: () => import('./PersonPick.vue') },
  'pages/doctorIM/file/selectDcotor': { title: '选择医生', signIn: true, screen: servedDoctors, props: { opens: 'chat' } },
  'pages/doctorIM/jiezhen/check': { title: '开检查', buttons: [{ text: '订单详情' }], opener: 'chat', signIn: true, screen: () => import('./CheckOrder.vue') },
  'pages/doctorIM/jiezhen/drugRedmind': { title: '用药建议', opener: 'chat', signIn: true, screen: () => import('./ConsultationAdvice.vue') },
  'pages/doctorIM/jiezhen/selectFun': { title: '选择方法', buttons: [{ text: '完成' }], signIn: true, screen: choice, props: { type: 'method' } },
  'pages/doctorIM/jiezhen/selectObject': { title: '选择项目', buttons: [{ text: '完成' }], signIn: true, screen: choice },
  'pages/doctorIM/jiezhen/selectPart': { title: '选择部位', buttons: [{ text: '完成' }], signIn: true, screen: choice, props: { type: 'part' } },
  'pages/doctorIM/jiezhen/test': { title: '开检验', buttons: [{ text: '订单详情' }], opener: 'chat', signIn: true, screen: () => import('./TestOrder.vue') },
  'pages/doctorIM/jiezhen/writingRecords': { title: '写病历', ownHeader: true, opener: 'chat', signIn: true, screen: () => import('./CaseRecord.vue') },
  'pages/doctorIM/main/detail': { title: '订单详情', signIn: true, screen: () => import('./OrderDetail.vue'), props: { side: 'doctor' } },
  'pages/doctorIM/main/index': { title: '咨询订单', signIn: true, screen: () => import('./OrderList.vue'), props: { side: 'doctor' } },
  'pages/doctorIM/me/patient/presc': { title: '问诊记录', signIn: true, screen: () => import('./PatientOrders.vue') },
  'pages/doctorIM/me/serviceType': { title: '我的服务', signIn: true, screen: () => import('./OwnServices.vue') },
  'pages/doctorImPublic/jiezhen/check': { title: '检查详情', opener: 'chat', signIn: true, screen: sheet, props: { kind: '检查' } },
  'pages/doctorImPublic/jiezhen/test': { title: '检验详情', opener: 'chat', signIn: true, screen: sheet, props: { kind: '检验' } },
  'pages/doctorImPublic/jiezhen/writingRecords': {
    title: '病例详情',
    ownHeader: true,
    opener: 'chat',
    signIn: true,
    // The same component as under `doctorIM/jiezhen/writingRecords`, set apart only by `plain`; a
    // change to it shows on both pages.
    screen: () => import('./CaseRecord.vue'),
    props: { plain: true },
  },
  'pages/patientIM/IM/apply/detail': { title: '服务详情', screen: () => import('./ServiceDetail.vue') },
  'pages/patientIM/IM/apply/index': { title: '申请咨询', signIn: true, screen: () => import('./Application.vue') },
  'pages/patientIM/IM/apply/list': { title: '申请咨询', opener: 'board', screen: () => import('./ServiceList.vue') },
  'pages/patientIM/IM/patient/list': { title: '就诊人管理', signIn: true, screen: () => import('./PersonList.vue') },
  'pages/patientIM/doctor/doctorTeam': { title: '服务团队成员', signIn: true, screen: () => import('./ServiceTeam.vue') },
  'pages/patientIM/file/add': { title: '上传病历', signIn: true, screen: recordEditor },
  'pages/patientIM/file/detail': { title: '病历详情', signIn: true, screen: () => import('./RecordDetail.vue') },
  'pages/patientIM/newDoctor/beforeDiagnosis': { title: '诊前咨询', ownHeader: true, screen: () => import('./PreDiagnosis.vue') },
  'pages/patientIM/newDoctor/detail': { title: '专家详情', buttons: [{ glyph: 'fenxiang', text: '分享' }], signIn: true, screen: () => import('./DoctorPage.vue') },
  'pages/patientIM/newDoctor/service': {
    title: '专家服务',
    buttons: [{ glyph: 'fenxiang', text: '分享' }],
    transparent: 'over dark',
    // 再次购买 on an order leads here with `id` and `cloudUserId`. The entry has no `signIn`, whereas
    // the payment page does.
    screen: () => import('./DoctorServices.vue'),
  },
  'pages/patientIM/pay/index': { title: '提交订单', signIn: true, screen: () => import('./ConsultationPay.vue') },
  'pages/patientIM/pay/result': { title: '提交订单', signIn: true, screen: () => import('./PayResult.vue') },
  'pages/patientIM/presc/detail': { title: '订单详情', signIn: true, screen: () => import('./OrderDetail.vue') },
  'pages/patientIM/presc/index': { title: '咨询订单', signIn: true, screen: () => import('./OrderList.vue') },
})
