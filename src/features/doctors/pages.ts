import { pages } from '@/platform/pages'

export default pages({
  'pages/doctorIM/me/expertTeam': { title: '专家团队成员', signIn: true, screen: () => import('./Colleagues.vue') },
  'pages/doctorIM/ass/myDoctor': { title: '我的医生' },
  'pages/patientIM/IM/doctor/index': { title: '我的医生' },
  'pages/patientIM/doctor/myDoctor': { title: '我的关注' },
  'pages/patientIM/doctor/doctorDetail': { title: '专家详情' },
  'pages/patientIM/doctor/doctorTeam': { title: '服务团队成员' },
  'pages/patientIM/doctor/expert': { title: '溪药专家号' },
  'pages/patientIM/doctor/expertAll': { title: '全部专家号' },
  'pages/patientIM/doctor/expertTeam': { title: '溪药专家团队' },
  'pages/patientIM/doctor/detail': { title: '专家详情' },
  'pages/patientIM/doctor/chatDoctorDetail': { title: '专家详情' },
  'pages/patientIM/newDoctor/index': { title: '找专家' },
  'pages/patientIM/newDoctor/detail': { title: '专家详情', buttons: [{ glyph: 'fenxiang' }] },
  'pages/patientIM/newDoctor/expertTeam': { title: '团队详情' },
  'pages/patientIM/newDoctor/hospital': { title: '医院' },
  'pages/patientIM/newDoctor/doctor': { title: '专家' },
  'pages/patientIM/newDoctor/doctorDetail': { title: '医生', transparent: true },
})
