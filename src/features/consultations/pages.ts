import { pages } from '@/platform/pages'

export default pages({
  'pages/doctorIM/file/detail': { title: '健康档案', buttons: [{ text: '添加' }] },
  'pages/doctorIM/file/doctor-list': { title: '医生工作室' },
  'pages/doctorIM/file/editor': { title: '上传病历' },
  'pages/doctorIM/file/selectDcotor': { title: '选择医生' },
  'pages/doctorIM/file/list': { title: '病历管理', buttons: [{ text: '添加' }] },
  'pages/doctorIM/file/patient': { title: '选择就诊人' },
  'pages/doctorIM/main/index': { title: '咨询订单', signIn: true, screen: () => import('./OrderList.vue'), props: { side: 'doctor' } },
  'pages/doctorIM/main/detail': { title: '订单详情', signIn: true, screen: () => import('./OrderDetail.vue'), props: { side: 'doctor' } },
  'pages/doctorIM/me/patient/presc': { title: '问诊记录', signIn: true, screen: () => import('./PatientOrders.vue') },
  'pages/patientIM/IM/apply/index': { title: '申请咨询' },
  'pages/patientIM/IM/apply/list': { title: '申请咨询' },
  'pages/patientIM/IM/apply/detail': { title: '服务详情' },
  'pages/patientIM/file/add': { title: '上传病历' },
  'pages/patientIM/file/detail': { title: '病历详情' },
  'pages/patientIM/newDoctor/beforeDiagnosis': { title: '诊前咨询', ownHeader: true, transparent: true },
  'pages/patientIM/pay/index': { title: '提交订单' },
  'pages/patientIM/pay/result': { title: '提交订单' },
  'pages/patientIM/presc/index': { title: '咨询订单', signIn: true, screen: () => import('./OrderList.vue') },
  'pages/patientIM/presc/detail': { title: '订单详情', signIn: true, screen: () => import('./OrderDetail.vue') },
})
