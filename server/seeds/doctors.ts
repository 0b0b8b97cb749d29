/*
 * Adds to the doctors' accounts what patients see: title, skills and counts, expert teams,
 * colleagues and visiting hours. Each table is keyed by the user ids that './people' gives out,
 * and that import runs first. The visiting days are worked out once at load, relative to the
 * current day.
 */
import { addDays, formatDate, weekdayOf } from '@/common/dates'
import type { ConsultDoctor, DoctorWorkPlan } from '@/features/doctors/records'
import { colleaguesOf, doctorProfiles, expertTeams, workPlans } from '../tables/doctors'
import './people'

// What patients read about the doctors.

const profiles: Record<string, Partial<ConsultDoctor>> = {
  2001: {
    professionalTitle: 'CHIEF_PHYSICIAN',
    advantage: '糖尿病及其并发症、甲状腺疾病、肥胖症的综合治疗；胰岛素方案调整、妊娠期血糖管理、糖尿病足的早期预防',
    fansCnt: 3260,
    svcUsedNum: 1280,
    quickPreDiagnosisDoctorId: '52001',
  },
  2002: { professionalTitle: 'DEPUTY_CHIEF_PHYSICIAN', advantage: '高血压、冠心病、心律失常的规范化治疗与长期随访', fansCnt: 2145, svcUsedNum: 964 },
  2005: { professionalTitle: 'CHIEF_PHYSICIAN', advantage: '脑卒中预防、头痛头晕、失眠及焦虑状态', fansCnt: 1830, svcUsedNum: 702 },
  2006: { professionalTitle: 'ATTENDING_PHYSICIAN', advantage: '月经不调、妇科炎症、更年期健康管理', fansCnt: 1562, svcUsedNum: 655 },
  2007: { professionalTitle: 'DEPUTY_CHIEF_PHYSICIAN', advantage: '慢性咳嗽、哮喘、慢阻肺的诊治', fansCnt: 1321, svcUsedNum: 541 },
  2008: { professionalTitle: 'ATTENDING_PHYSICIAN', advantage: '儿童发热、腹泻、生长发育评估与喂养指导', fansCnt: 2876, svcUsedNum: 1103 },
  2009: { professionalTitle: 'CHIEF_PHYSICIAN', advantage: '颈肩腰腿痛、骨质疏松、运动损伤', fansCnt: 986, svcUsedNum: 377 },
  2010: { professionalTitle: 'ATTENDING_PHYSICIAN', advantage: '湿疹、痤疮、荨麻疹及皮肤过敏', fansCnt: 1744, svcUsedNum: 812 },
  2011: { professionalTitle: 'ATTENDING_PHYSICIAN', advantage: '胸闷胸痛、高血脂、冠脉支架术后管理', fansCnt: 640, svcUsedNum: 214 },
  2012: { professionalTitle: 'DEPUTY_CHIEF_PHYSICIAN', advantage: '甲状腺结节、多囊卵巢综合征、肥胖的中西医结合治疗', fansCnt: 873, svcUsedNum: 305, hospitalOutShowFlag: '0' },
  2013: { professionalTitle: 'CHIEF_PHYSICIAN', advantage: '骨折康复、膝关节炎、腰椎间盘突出的保守治疗', fansCnt: 1204, svcUsedNum: 466 },
  2014: { professionalTitle: 'RESIDENT_PHYSICIAN', advantage: '新生儿护理、疫苗接种咨询、小儿咳嗽', fansCnt: 412, svcUsedNum: 158 },
  2015: { professionalTitle: 'CHIEF_PHYSICIAN', advantage: '胃炎、胃食管反流、幽门螺杆菌、肠道功能紊乱', fansCnt: 1987, svcUsedNum: 734 },
  2016: { professionalTitle: 'ATTENDING_PHYSICIAN', advantage: '体质调理、失眠、颈肩劳损', fansCnt: 1518, svcUsedNum: 590 },
  2017: { professionalTitle: 'DEPUTY_CHIEF_PHYSICIAN', advantage: '近视防控、干眼症、白内障', fansCnt: 765, svcUsedNum: 281 },
  2018: { professionalTitle: 'ATTENDING_PHYSICIAN', advantage: '牙周炎、种植牙、儿童正畸', fansCnt: 538, svcUsedNum: 190 },
  2019: { professionalTitle: 'RESIDENT_PHYSICIAN' },
}

// The keys 2011 to 2019 belong to doctors whose ids './people' derives from their position in a
// list. Inserting a colleague in the middle there would hand these profiles to the wrong persons.
for (const [userId, profile] of Object.entries(profiles)) doctorProfiles.set(userId, profile)

// Members are user ids. The first team has the same three doctors as the team service svc-2001-7
// in the consultations seed, so change both together.
expertTeams.push(
  {
    id: 'et1',
    teamLogoUrl: '/static/seed/team-01.png',
    teamDesc:
      '<p>糖尿病、高血压和脑血管病常常结伴而来。</p><p>团队由内分泌、心血管和神经内科的专家组成，一次看清相互影响的几种病，给出一份用药不打架的方案，并在之后的三个月里一起随访。</p>',
    members: ['2001', '2002', '2005'],
  },
  { id: 'et2', teamLogoUrl: '/static/seed/team-02.png', teamDesc: '<p>从备孕到孩子上学，妇科和儿科医生一路相伴。</p>', members: ['2006', '2008', '2014'] },
)

// Colleagues are filed under the first letter of their surname in pinyin: 2001 is a 陈 and stands
// under C, 2007 a 郭 under G. The map's key is the doctor whose list it is, and that doctor appears
// in it too.
colleaguesOf.set('2001', { teamName: '代谢病专家团队', members: { C: ['2001'], G: ['2007'], L: ['2002'], M: ['2005'] } })
colleaguesOf.set('2002', { teamName: '心脑血管专家团队', members: { C: ['2001'], H: ['2009'], L: ['2002'] } })

/**
 * The weekday number serves as an index into the string of day names. The space in front fills
 * index 0, so that 1 gives 周一 and 7 gives 周日; without it each name would be off by one.
 */
const visit = (inDays: number, workTime: string, workHospitalDeptName: string) => {
  const day = addDays(new Date(), inDays)
  return { workDate: formatDate(day, 'yyyy-MM-dd'), week: `周${' 一二三四五六日'[weekdayOf(day)]}`, workTime, workHospitalDeptName }
}
/**
 * One entry per hospital, so a doctor who works in two has two plans. Doctors without an entry
 * here get no plan from this seed.
 */
const places: Record<string, DoctorWorkPlan[]> = {
  2001: [
    { hospitalName: '澄江市人民医院', hospitalAddress: '澄江市健康路1号', planList: [visit(1, 'MORNING', '内分泌科'), visit(3, 'AFTERNOON', '糖尿病专病门诊')] },
    { hospitalName: '澄江大学附属医院', hospitalAddress: '澄江市学府路66号', planList: [visit(5, 'MORNING', '内分泌科')] },
  ],
  2002: [{ hospitalName: '澄江市人民医院', hospitalAddress: '澄江市健康路1号', planList: [visit(2, 'MORNING', '心血管内科')] }],
}
for (const [userId, plans] of Object.entries(places)) workPlans.set(userId, plans)
