import type { AppBanner, ConsultDoctor, DoctorTag, DoctorWorkPlan, ExpertTeam } from '@/features/doctors/records'
import { everybody, isPharmacist, personOf, type Person } from './people'

/** What patients read about the doctors, by user id. They find no others. */
export const doctorProfiles = new Map<string, Partial<ConsultDoctor>>()

const grades: Record<string, string> = { h1: '3A', h2: '3A', h3: '2A' }

/** The record of any doctor account, with a profile or without. */
export const recordOf = (person: Person): ConsultDoctor => ({
  id: person.ihospDoctorId!,
  cloudUserId: person.id,
  doctorId: person.id,
  doctorName: person.userName,
  headImgUrl: person.headImgUrl,
  hospitalName: person.hospitalName,
  hospitalDeptName: person.hospitalDeptName,
  deptName: person.hospitalDeptName,
  // Pharmacies have none.
  hospitalGrade: isPharmacist(person) ? undefined : grades[person.hospitalId ?? ''],
  hospitalOutShowFlag: '1',
  description: `<p>${person.userName}，${person.hospitalName}${person.hospitalDeptName ?? ''}医生，从事临床工作多年，注重与患者的沟通和长期随访。</p>`,
  education: '医学博士',
  ...doctorProfiles.get(person.id),
})

export const consultDoctors = () =>
  everybody()
    .filter(({ id }) => doctorProfiles.has(id))
    .map(recordOf)
export const consultDoctorOf = (userId: string) => (doctorProfiles.has(userId) ? recordOf(personOf(userId)!) : undefined)

/** The expert team of a doctor, by user id: its members stand under the first letter of their names. */
export const colleaguesOf = new Map<string, { teamName: string; members: Record<string, string[]> }>()
export const expertTeams: (ExpertTeam & { members: string[] })[] = []
/** Where the doctors see patients, by user id. */
export const workPlans = new Map<string, DoctorWorkPlan[]>()

/** Doctors of the partner platform; their pages are there. */
export const partnerDoctors: ConsultDoctor[] = [
  {
    id: '59001',
    cloudUserId: 'yst1',
    doctorId: 'yst1',
    doctorName: '魏长青',
    headImgUrl: '/static/seed/doctor-06.png',
    professionalTitle: 'CHIEF_PHYSICIAN',
    hospitalName: '省立医院',
    hospitalDeptName: '心血管内科',
    hospitalGrade: '3A',
    hospitalOutShowFlag: '1',
    advantage: '心脏瓣膜病、心力衰竭',
    dataFrom: 'YST',
  },
]

const departmentNames = {
  d1: '内分泌科',
  d2: '心血管内科',
  d4: '神经内科',
  d5: '妇科',
  d6: '呼吸内科',
  d7: '儿科',
  d8: '骨科',
  d10: '皮肤科',
  d11: '消化内科',
  d12: '中医科',
  d13: '眼科',
  d14: '口腔科',
  d15: '肿瘤科',
}
/** What patients look for. The last one has no doctor yet. */
export const departments = Object.entries(departmentNames).map(([id, tagName], index): DoctorTag => ({
  id,
  tagName,
  tagShowPicUrl: `/static/seed/department-${String(index + 1).padStart(2, '0')}.png`,
}))

export const doctorBanners: AppBanner[] = [
  { bannerImgUrl: '/static/seed/search-01.png', bannerName: '糖尿病专病门诊', deptId: 'd1' },
  { bannerImgUrl: '/static/seed/search-02.png', bannerName: '宝宝生病别慌张', keyword: '儿科' },
]
