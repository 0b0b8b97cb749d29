import type { ConsultDoctor } from '@/features/doctors/records'
import { everybody, type Person } from '../wiring/people'

// What patients read about the doctors; the persons themselves stand in people.ts.

const profiles: Record<string, Partial<ConsultDoctor>> = {
  2001: { professionalTitle: 'CHIEF_PHYSICIAN', advantage: '糖尿病及其并发症、甲状腺疾病、肥胖症的综合治疗', fansCnt: 3260, svcUsedNum: 1280 },
  2002: { professionalTitle: 'DEPUTY_CHIEF_PHYSICIAN', advantage: '高血压、冠心病、心律失常的规范化治疗与长期随访', fansCnt: 2145, svcUsedNum: 964 },
  2005: { professionalTitle: 'CHIEF_PHYSICIAN', advantage: '脑卒中预防、头痛头晕、失眠及焦虑状态', fansCnt: 1830, svcUsedNum: 702 },
  2006: { professionalTitle: 'ATTENDING_PHYSICIAN', advantage: '月经不调、妇科炎症、更年期健康管理', fansCnt: 1562, svcUsedNum: 655 },
  2007: { professionalTitle: 'DEPUTY_CHIEF_PHYSICIAN', advantage: '慢性咳嗽、哮喘、慢阻肺的诊治', fansCnt: 1321, svcUsedNum: 541 },
  2008: { professionalTitle: 'ATTENDING_PHYSICIAN', advantage: '儿童发热、腹泻、生长发育评估与喂养指导', fansCnt: 2876, svcUsedNum: 1103 },
  2009: { professionalTitle: 'CHIEF_PHYSICIAN', advantage: '颈肩腰腿痛、骨质疏松、运动损伤', fansCnt: 986, svcUsedNum: 377 },
  2010: { professionalTitle: 'ATTENDING_PHYSICIAN', advantage: '湿疹、痤疮、荨麻疹及皮肤过敏', fansCnt: 1744, svcUsedNum: 812 },
}

/** The record of any doctor account; patients find only those with a profile. */
export const recordOf = (person: Person): ConsultDoctor => ({
  id: person.ihospDoctorId!,
  cloudUserId: person.id,
  doctorId: person.id,
  doctorName: person.userName,
  headImgUrl: person.headImgUrl,
  hospitalName: person.hospitalName,
  hospitalDeptName: person.hospitalDeptName,
  deptName: person.hospitalDeptName,
  hospitalGrade: '3A',
  hospitalOutShowFlag: 1,
  description: `<p>${person.userName}，${person.hospitalName}${person.hospitalDeptName}医生，从事临床工作多年，注重与患者的沟通和长期随访。</p>`,
  education: '医学博士',
  ...profiles[person.id],
})

export const consultDoctors = everybody().filter(({ id }) => id in profiles).map(recordOf)
export const consultDoctorOf = (userId: string) => consultDoctors.find(({ cloudUserId }) => cloudUserId === userId)
