/*
 * Maps the page paths of doctors, expert teams and a doctor's own account to their titles, screens
 * and entry conditions, and hands the table to `pages`. Each screen is a function around a dynamic
 * import, so its module loads when that function is called, not along with the table. Paths that
 * share a screen differ by the props given here.
 */
import { pages } from '@/platform/pages'

/**
 * Serves three paths; `which` picks the list, with the same words as the keys of `queryFlags`.
 */
const patientDoctors = () => import('./PatientDoctors.vue')
const expertTeam = () => import('./ExpertTeam.vue')
/**
 * One screen under three paths, told apart by `view`: chat, visits or services.
 */
const olderDoctor = () => import('./OlderDoctor.vue')

/**
 * The prefix of a path matters beyond this table: `followServed` puts no note about the served
 * doctor on paths under `pages/patientIM/`.
 */
export default pages({
  'pages/doctorIM/me/expertTeam': { title: '专家团队成员', signIn: true, screen: () => import('./Colleagues.vue') },
  'pages/doctorIM/me/funs': { title: '我的粉丝', signIn: true, screen: () => import('./Followers.vue') },
  'pages/doctorIM/me/inviteCode': { title: '我的二维码', buttons: [{ glyph: 'diandiandian', text: '保存或分享' }], signIn: true, screen: () => import('./DoctorCode.vue') },
  'pages/patientIM/IM/doctor/index': { title: '我的医生', signIn: true, screen: patientDoctors, props: { which: 'own' } },
  'pages/patientIM/IM/patient/patient': { title: '选择就诊人', ownHeader: true, signIn: true, screen: () => import('./PersonChoice.vue') },
  'pages/patientIM/doctor/chatDoctorDetail': { title: '专家详情', opener: 'chat', signIn: true, screen: olderDoctor, props: { view: 'chat' } },
  'pages/patientIM/doctor/detail': { title: '专家详情', signIn: true, screen: olderDoctor, props: { view: 'visits' } },
  'pages/patientIM/doctor/doctorDetail': { title: '专家详情', needs: ['doctor'], screen: () => import('./DoctorProfile.vue') },
  'pages/patientIM/doctor/expert': { title: '溪药专家号', screen: () => import('./Experts.vue') },
  'pages/patientIM/doctor/expertAll': { title: '全部专家号', signIn: true, screen: patientDoctors, props: { which: 'all' } },
  'pages/patientIM/doctor/expertTeam': { title: '溪药专家团队', signIn: true, screen: expertTeam, props: { ofExperts: true } },
  'pages/patientIM/doctor/myDoctor': { title: '我的关注', signIn: true, screen: patientDoctors, props: { which: 'followed' } },
  'pages/patientIM/newDoctor/doctor': { title: '专家', screen: () => import('./DoctorList.vue') },
  'pages/patientIM/newDoctor/doctorDetail': { title: '医生', transparent: true, signIn: true, screen: olderDoctor, props: { view: 'services' } },
  'pages/patientIM/newDoctor/expertTeam': { title: '团队详情', screen: expertTeam },
  'pages/patientIM/newDoctor/hospital': { title: '医院', screen: () => import('./HospitalSample.vue') },
  'pages/patientIM/newDoctor/index': { title: '找专家', screen: () => import('./FindDoctors.vue') },
})
