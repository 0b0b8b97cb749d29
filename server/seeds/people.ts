/*
 * Creates the accounts that the other seeds refer to by fixed id: patients, doctors, pharmacists,
 * shop staff and a seller. Some are written out in full, further doctors are generated from short
 * rows, and one loop at the end stores them all with the same password hash. Other seeds import
 * this module just for that effect; a module runs once however many import it, so no account is
 * added twice.
 */
import { addPerson, hashPassword } from '../tables/people'

// The accounts that everybody can try.

export const SEED_PASSWORD = '123456'
/**
 * Hashed once here and shared, so that the work isn't repeated for each account.
 */
const passwordHash = hashPassword(SEED_PASSWORD)

/**
 * The type is taken from addPerson without the hash, which the final loop supplies. Accounts point
 * to one another by id: pharmacistId names a pharmacist, assistantOf lists doctors. A card number
 * has consequences elsewhere, as only accounts with one become patients of the shop counter. That
 * of 1001 is repeated in the patients seed and must stay equal.
 */
const people: Omit<Parameters<typeof addPerson>[0], 'passwordHash'>[] = [
  { id: '1001', userName: '王秀兰', mobilePhone: '13800000001', headImgUrl: '/static/seed/person-01.png', as: ['NORMAL'], sex: '2', birthday: '1968-04-12', idCard: '11010119680412002X', pharmacistId: '2101' },
  { id: '1002', userName: '李建国', mobilePhone: '13800000002', headImgUrl: '/static/seed/person-02.png', as: ['NORMAL'], sex: '1', birthday: '1985-09-30' },
  {
    id: '2001', userName: '陈志远', mobilePhone: '13800000011', headImgUrl: '/static/seed/doctor-01.png', as: ['DOCTOR'], sex: '1', idCard: '320101197209150316', ihospDoctorId: '52001', doctorServiceType: 'DOCTOR',
    hospitalId: 'h1', hospitalName: '澄江市人民医院', hospitalDeptId: 'd1', hospitalDeptName: '内分泌科', sealImgUrl: '/static/seed/seal-2001.png',
  },
  {
    id: '2002', userName: '林晓雯', mobilePhone: '13800000012', headImgUrl: '/static/seed/doctor-02.png', as: ['DOCTOR'], sex: '2', ihospDoctorId: '52002', doctorServiceType: 'DOCTOR',
    hospitalId: 'h1', hospitalName: '澄江市人民医院', hospitalDeptId: 'd2', hospitalDeptName: '心血管内科',
  },
  {
    id: '2003', userName: '周敏', mobilePhone: '13800000013', headImgUrl: '/static/seed/doctor-03.png', as: ['DOCTOR'], sex: '2', ihospDoctorId: '52003', doctorServiceType: 'ASSISTANT',
    hospitalId: 'h1', hospitalName: '澄江市人民医院', hospitalDeptId: 'd1', hospitalDeptName: '内分泌科', assistantOf: ['2001', '2002'],
  },
  {
    id: '2004', userName: '吴倩', mobilePhone: '13800000014', headImgUrl: '/static/seed/doctor-04.png', as: ['DOCTOR'], sex: '2', ihospDoctorId: '52004', doctorServiceType: 'REG_CLERK',
    hospitalId: 'h1', hospitalName: '澄江市人民医院', hospitalDeptId: 'd3', hospitalDeptName: '远程门诊', registersPatients: true, sealImgUrl: '/static/seed/seal-2004.png',
  },
  {
    id: '2101', userName: '赵明华', mobilePhone: '13800000021', headImgUrl: '/static/seed/doctor-05.png', as: ['PHARMACIST'], sex: '1', idCard: '320101198406030051', ihospDoctorId: '52101', doctorServiceType: 'PHARMACIST',
    hospitalId: 'h1', hospitalName: '澄禾大药房', hospitalDeptId: 'd9', hospitalDeptName: '药事部', sealImgUrl: '/static/seed/seal-2101.png',
  },
  {
    id: '2102', userName: '钱雅文', mobilePhone: '13800000022', headImgUrl: '/static/seed/doctor-21.png', as: ['PHARMACIST'], sex: '2', idCard: '320101198907120020', ihospDoctorId: '52102', doctorServiceType: 'PHARMACIST',
    hospitalId: 'h1', hospitalName: '澄禾大药房', hospitalDeptId: 'd9', hospitalDeptName: '药事部', sealImgUrl: '/static/seed/seal-2102.png',
  },
  { id: '3001', userName: '刘芳', mobilePhone: '13800000031', headImgUrl: '/static/seed/person-03.png', as: ['SENDER', 'NORMAL'], sex: '2', birthday: '1992-02-18', shopId: 's1', shopName: '澄禾大药房（人民路店）', pharmacistId: '2102', isShopManager: '0' },
  { id: '3003', userName: '冯丽', mobilePhone: '13800000033', headImgUrl: '/static/seed/person-05.png', as: ['SENDER'], sex: '2', shopId: 's1', shopName: '澄禾大药房（人民路店）', isShopManager: '1' },
  { id: '3002', userName: '孙伟', mobilePhone: '13800000032', headImgUrl: '/static/seed/person-02.png', as: ['SENDER'], sex: '1', shopId: 's2', shopName: '澄禾大药房（滨江店）', isShopManager: '1' },
  {
    id: '2005', userName: '马建平', mobilePhone: '13800000051', headImgUrl: '/static/seed/doctor-09.png', as: ['DOCTOR'], sex: '1', idCard: '320101196808190219', ihospDoctorId: '52005', doctorServiceType: 'DOCTOR',
    hospitalId: 'h2', hospitalName: '澄江大学附属医院', hospitalDeptId: 'd4', hospitalDeptName: '神经内科', sealImgUrl: '/static/seed/seal-2005.png',
  },
  {
    id: '2006', userName: '许雅琴', mobilePhone: '13800000052', headImgUrl: '/static/seed/doctor-07.png', as: ['DOCTOR'], sex: '2', ihospDoctorId: '52006', doctorServiceType: 'DOCTOR',
    hospitalId: 'h1', hospitalName: '澄江市人民医院', hospitalDeptId: 'd5', hospitalDeptName: '妇科',
  },
  {
    id: '2007', userName: '郭振宇', mobilePhone: '13800000053', headImgUrl: '/static/seed/doctor-06.png', as: ['DOCTOR'], sex: '1', ihospDoctorId: '52007', doctorServiceType: 'DOCTOR',
    hospitalId: 'h2', hospitalName: '澄江大学附属医院', hospitalDeptId: 'd6', hospitalDeptName: '呼吸内科',
  },
  {
    id: '2008', userName: '沈佳怡', mobilePhone: '13800000054', headImgUrl: '/static/seed/doctor-08.png', as: ['DOCTOR'], sex: '2', ihospDoctorId: '52008', doctorServiceType: 'DOCTOR',
    hospitalId: 'h1', hospitalName: '澄江市人民医院', hospitalDeptId: 'd7', hospitalDeptName: '儿科',
  },
  {
    id: '2009', userName: '韩国栋', mobilePhone: '13800000055', headImgUrl: '/static/seed/doctor-10.png', as: ['DOCTOR'], sex: '1', ihospDoctorId: '52009', doctorServiceType: 'DOCTOR',
    hospitalId: 'h2', hospitalName: '澄江大学附属医院', hospitalDeptId: 'd8', hospitalDeptName: '骨科',
  },
  {
    id: '2010', userName: '唐雨桐', mobilePhone: '13800000056', headImgUrl: '/static/seed/doctor-11.png', as: ['DOCTOR', 'NORMAL'], sex: '2', ihospDoctorId: '52010', doctorServiceType: 'DOCTOR',
    hospitalId: 'h1', hospitalName: '澄江市人民医院', hospitalDeptId: 'd10', hospitalDeptName: '皮肤科', sealImgUrl: '/static/seed/seal-2010.png',
  },
  { id: '4001', userName: '何磊', mobilePhone: '13800000041', headImgUrl: '/static/seed/person-06.png', as: ['SELLER'], sex: '1', factoryId: 'f1', factoryName: '恒安制药' },
]

/**
 * Colleagues name their hospital by key, and the type of the rows admits only these keys. The
 * accounts above spell out the names of h1 and h2 themselves, so a renamed hospital must be
 * changed there too.
 */
const hospitals = { h1: '澄江市人民医院', h2: '澄江大学附属医院', h3: '澄江市中医院' }
/** Further doctors whom patients find. */
const colleagues: [userName: string, sex: '1' | '2', hospitalId: keyof typeof hospitals, hospitalDeptId?: string, hospitalDeptName?: string][] = [
  ['方明远', '1', 'h2', 'd2', '心血管内科'],
  ['顾婉清', '2', 'h3', 'd1', '内分泌科'],
  ['罗正刚', '1', 'h3', 'd8', '骨科'],
  ['江心怡', '2', 'h2', 'd7', '儿科'],
  ['宋立群', '1', 'h1', 'd11', '消化内科'],
  ['白晓楠', '2', 'h3', 'd12', '中医科'],
  ['丁一凡', '1', 'h1', 'd13', '眼科'],
  ['陆思源', '1', 'h2', 'd14', '口腔科'],
  ['叶知秋', '2', 'h3'],
]
// Position decides identity: index 0 becomes user 2011 with telephone 13800000057, picture
// doctor-12 and 52011 as ihospDoctorId; index 8 becomes 2019 with 13800000065, doctor-20 and
// 52019. Add new rows at the end, because profiles in the doctors seed and the newcomer in the
// consultations seed are tied to these ids. A ninth further row would reach the telephone numbers
// no other account here uses, but a picture file must exist for it.
colleagues.forEach(([userName, sex, hospitalId, hospitalDeptId, hospitalDeptName], index) => {
  const hospitalName = hospitals[hospitalId]
  // The last colleague has no department, so both department fields are undefined there.
  const place = { hospitalId, hospitalName, hospitalDeptId, hospitalDeptName }
  people.push({
    id: String(2011 + index), userName, mobilePhone: String(13800000057 + index), headImgUrl: `/static/seed/doctor-${12 + index}.png`, as: ['DOCTOR'], sex, ihospDoctorId: String(52011 + index), doctorServiceType: 'DOCTOR', ...place,
  })
})

// Must stay after the colleagues have been pushed, or they would get no account.
for (const person of people) addPerson({ ...person, passwordHash })
