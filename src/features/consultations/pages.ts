import { pages } from '@/platform/pages'

const recordEditor = () => import('./RecordEditor.vue')
const servedDoctors = () => import('./ServedDoctors.vue')

export default pages({
  'pages/doctorIM/file/detail': { title: '健康档案', buttons: [{ text: '添加' }], returns: { to: 'chat' }, signIn: true, screen: () => import('./HealthRecords.vue') },
  'pages/doctorIM/file/doctor-list': { title: '医生工作室', signIn: true, screen: servedDoctors, props: { opens: 'records' } },
  'pages/doctorIM/file/editor': { title: '上传病历', returns: { to: 'chat' }, signIn: true, screen: recordEditor },
  'pages/doctorIM/file/selectDcotor': { title: '选择医生', signIn: true, screen: servedDoctors, props: { opens: 'chat' } },
  'pages/doctorIM/file/list': { title: '病历管理', buttons: [{ text: '添加' }], signIn: true, screen: () => import('./RecordManagement.vue') },
  'pages/doctorIM/file/patient': { title: '选择就诊人', signIn: true, screen: () => import('./PersonPick.vue') },
  'pages/doctorIM/main/index': { title: '咨询订单', signIn: true, screen: () => import('./OrderList.vue'), props: { side: 'doctor' } },
  'pages/doctorIM/main/detail': { title: '订单详情', signIn: true, screen: () => import('./OrderDetail.vue'), props: { side: 'doctor' } },
  'pages/doctorIM/me/patient/presc': { title: '问诊记录', signIn: true, screen: () => import('./PatientOrders.vue') },
  'pages/doctorIM/me/serviceType': { title: '我的服务', signIn: true, screen: () => import('./OwnServices.vue') },
  'pages/patientIM/IM/apply/index': { title: '申请咨询', signIn: true, screen: () => import('./Application.vue') },
  'pages/patientIM/IM/apply/list': { title: '申请咨询', returns: { to: 'board', always: true }, screen: () => import('./ServiceList.vue') },
  'pages/patientIM/IM/apply/detail': { title: '服务详情', screen: () => import('./ServiceDetail.vue') },
  'pages/patientIM/file/add': { title: '上传病历', returns: { to: 'chat' }, signIn: true, screen: recordEditor },
  'pages/patientIM/file/detail': { title: '病历详情', returns: { to: 'chat' }, signIn: true, screen: () => import('./RecordDetail.vue') },
  'pages/patientIM/newDoctor/beforeDiagnosis': { title: '诊前咨询', ownHeader: true, screen: () => import('./PreDiagnosis.vue') },
  'pages/patientIM/newDoctor/service': { title: '专家服务', buttons: [{ glyph: 'fenxiang', text: '分享' }], transparent: true, screen: () => import('./DoctorServices.vue') },
  'pages/patientIM/presc/index': { title: '咨询订单', signIn: true, screen: () => import('./OrderList.vue') },
  'pages/patientIM/presc/detail': { title: '订单详情', signIn: true, screen: () => import('./OrderDetail.vue') },
})
