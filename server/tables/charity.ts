import type { CharityMedicine, CharityOrg } from '@/features/articles/records'
import { drugs } from './drugs'

// The drugs that foundations give to patients, and these foundations.

/** With the pictures that stand for them. */
const organisations = { 澄心慈善基金会: '05', 江川抗癌互助基金会: '20', 仁和罕见病关爱中心: '03', 晨曦儿童健康基金会: '11' }
export const charityOrgs = Object.entries(organisations).map(([name, picture], place): CharityOrg => ({
  name,
  picPath: `/static/seed/service-${picture}.png`,
  phone: `0510-8100000${place + 1}`,
}))

/** The places of the drugs in the catalogue. */
const given = [1, 4, 5, 8, 10, 11, 13, 22, 23, 26, 41, 6]
export const charityMedicines = given.map((place, index): CharityMedicine => {
  const { drugName, drugImgUrl, indication } = drugs[place - 1]
  const { name: charityOrgName, phone: telphone } = charityOrgs[index % charityOrgs.length]
  return {
    id: `aid${index + 1}`,
    name: `${drugName}患者援助项目`,
    imgPath: drugImgUrl,
    charityOrgName,
    illFun: indication,
    description: `<h3>申请条件</h3><p>1. 经指定医院确诊，且符合药品适应症；</p><p>2. 低保家庭或因病致贫的患者。</p><h3>申请材料</h3><p>身份证、诊断证明、处方和家庭收入证明。</p><p>材料由${charityOrgName}审核，通常需要十个工作日。</p>`,
    telphone,
  }
})
