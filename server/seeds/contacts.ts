/*
 * Creates 500 patient accounts, binds each to doctor 2001 and some to 2002 too, then sorts part of
 * them into named groups. A patient's place in the sequence decides name, sex, birthday, contact
 * date and groups, so a restart gives the same people, with dates counted back from now. Importing
 * the password from './people' also creates the doctors' accounts first.
 */
import { bindContact, groups } from '../tables/contacts'
import { addPerson, hashPassword } from '../tables/people'
import { SEED_PASSWORD } from './people'

// A doctor's many patients, under all letters, and the groups into which the doctor has sorted some.

const surnames = [
  ...'安艾敖白包毕边卞蔡曹陈程崔常戴邓丁董杜段鄂范方冯傅樊高郭葛顾龚关何胡黄韩侯贺洪江姜贾蒋金纪康孔柯李刘林梁罗吕陆马孟毛莫梅倪聂牛宁欧潘彭庞裴钱秦邱齐任阮饶',
  ...'孙宋沈苏石邵唐田谭陶汤王吴魏汪万武徐许谢萧薛夏杨叶余袁姚于张赵周郑朱钟邹',
]
const givenNames: Record<'1' | '2', string[]> = {
  1: ['建军', '志强', '国庆', '伟', '海波', '文斌', '永福', '子轩', '明', '振华', '晓东'],
  2: ['丽华', '桂英', '秀珍', '海燕', '玉兰', '芳', '雨欣', '淑芬', '婷婷', '静', '美玲', '晓梅', '春花'],
}
/** Some call themselves as they like. */
const ownNames = ['Kevin', '0571老陈', '139用户', '阿强', 'Anna', '7号楼阿姨']
const faces = { 1: ['02', '06'], 2: ['01', '03', '05'] }

const PATIENTS = 500
const DAY = 86_400_000
const passwordHash = hashPassword(SEED_PASSWORD)

/**
 * The ids come out in order of place, on which the group filters below rely. Stepping by 11
 * through the 112 surnames meets each of them before one repeats. Place 6 has 6 % 9 = 6, hence sex
 * '2', surname 66 and given name 6: 彭雨欣.
 */
const members = Array.from({ length: PATIENTS }, (_, place) => {
  const sex = place % 9 < 4 ? '1' : '2'
  const names = givenNames[sex]
  const userName = ownNames[place] ?? surnames[(place * 11) % surnames.length] + names[place % names.length]
  const { id } = addPerson({
    id: String(70_001 + place),
    userName,
    mobilePhone: String(13_700_010_000 + place * 97),
    sex,
    birthday: `${1940 + ((place * 13) % 65)}-0${1 + (place % 9)}-1${place % 10}`,
    as: ['NORMAL'],
    passwordHash,
    headImgUrl: place % 6 ? undefined : `/static/seed/person-${faces[sex][place % faces[sex].length]}.png`,
    // The first of them buy from a pharmacist too.
    pharmacistId: place < 40 ? '2101' : undefined,
  })
  // The first three came 0.2, 1.2 and 2.2 days ago, the others from 14.5 days (place 3) back to
  // 758.5 days (place 499).
  const since = new Date(Date.now() - (place < 3 ? place + 0.2 : 10 + place * 1.5) * DAY)
  bindContact('2001', id, place % 3 ? 'SCAN' : 'INVITE', since)
  if (place % 12 === 0) bindContact('2002', id, 'SCAN', since)
  return id
})

/**
 * Owners group only their own people: the multiples of 24 are among the multiples of 12 bound to
 * 2002, and the first 12 are among the 40 who have pharmacist 2101. Groups may overlap; place 0 is
 * in both 糖尿病随访 and 甲状腺门诊.
 */
const sorted: [ownerId: string, groupName: string, isIn: (place: number) => boolean][] = [
  ['2001', '糖尿病随访', place => place % 7 === 0],
  ['2001', '甲状腺门诊', place => place % 11 === 0],
  ['2001', '妊娠期血糖', place => place % 25 === 1],
  ['2002', '术后复查', place => place % 24 === 0],
  ['2101', '慢病用药', place => place < 12],
]
sorted.forEach(([ownerId, groupName, isIn], index) => {
  const id = `grp-${index + 1}`
  groups.set(id, { id, ownerId, groupName, members: new Set(members.filter((_, place) => isIn(place))) })
})
