/*
 * Holds the range of goods as hand-written rows and derives from it what the rest of the server
 * reads. At load, each row of shelf gets an id, a picture path and a bar code from its place in
 * the list, which gives drugs; drugsById then indexes those same objects. Since the place decides
 * all three, new rows belong at the end: one put in the middle would renumber everything after it,
 * and specialKinds, which is keyed by id, would point at other drugs. priceOf is the way to a
 * price that takes account of restocking.
 */
import { RESTOCKING, type SaleRule } from '@/features/shop/records'

// What the chain's pharmacies sell. The pictures are drawn from this table.

export interface ShelfDrug {
  /**
   * The letter g and the place in shelf, counted from 1: the first row is g01 and the 48th is g48.
   */
  id: string
  /**
   * The short name for display. It can differ from commonName, as 氨氯地平片 does from 苯磺酸氨氯地平片, so the
   * two can't stand in for each other.
   */
  drugName: string
  /**
   * The full generic name, with the salt or the exact form where there is one; where there is
   * nothing to add, it repeats drugName.
   */
  commonName: string
  /**
   * Free text for people. Its form changes from strength and count ('0.5g*48片') to volume
   * ('150ml') or a mere description ('上臂式 大屏'), so it can't be relied on for reckoning.
   */
  spec: string
  factoryName: string
  /**
   * What one piece of an order is: the price is for one of these, not for a single tablet or
   * sachet.
   */
  packageUnit: '盒' | '瓶' | '支' | '台'
  /**
   * A decimal string with two places, such as '32.80', so that the closing zero survives; it has
   * to be converted before any sum. For a drug that is being restocked, priceOf gives something
   * else in its place.
   */
  price: string
  /**
   * The class of sale: Rx needs a prescription, OTC_A and OTC_B don't, and OTHER is for what isn't
   * a medicine, such as devices and masks. A saleRule on the row departs from what is usual for
   * the class.
   */
  otcType: 'Rx' | 'OTC_A' | 'OTC_B' | 'OTHER'
  /**
   * The group by use, in plain words. It is independent of otcType: 感冒发热 holds medicines as well
   * as a cooling patch of class OTHER.
   */
  kind: string
  indication: string
  /**
   * Follows from the place in shelf, as the id does: g07 has drug-07.png. Rows marked noPicture
   * get no path, so whoever shows a drug must cope without one.
   */
  drugImgUrl: string
  /**
   * Thirteen digits as a string, reckoned by barCode from the place in shelf and not written in
   * the rows.
   */
  barCode: string
  /**
   * The brand name, which few rows have; the others are known by drugName and commonName alone.
   */
  tradeName?: string
  /** How the online shop sells it, where that isn't usual for its class. */
  saleRule?: SaleRule
  /** Why it can't be bought just now. */
  missing?: 'RESTOCKING' | 'OUT_OF_STOCK'
  /** How many an order may hold. */
  limit?: [least: number, most: number]
}

/**
 * What is written by hand for each drug. The three derived fields are left out, so a row that sets
 * one of them doesn't compile, and noPicture is a note for the mapping below that never reaches a
 * ShelfDrug.
 */
type Row = Omit<ShelfDrug, 'id' | 'drugImgUrl' | 'barCode'> & { noPicture?: true }

/**
 * The order is part of the data. Ids, pictures and bar codes come from it, and other tables pick
 * drugs by id or by index. To take a drug off sale without moving its neighbours, mark it with
 * missing instead of deleting its row.
 */
const shelf: Row[] = [
  { drugName: '二甲双胍片', commonName: '盐酸二甲双胍片', spec: '0.5g*48片', factoryName: '恒安制药', packageUnit: '盒', price: '32.80',
    otcType: 'Rx', kind: '内分泌', indication: '用于单纯饮食控制不满意的2型糖尿病患者。' },
  { drugName: '阿卡波糖片', commonName: '阿卡波糖片', spec: '50mg*30片', factoryName: '青禾药业', packageUnit: '盒', price: '28.50',
    otcType: 'Rx', kind: '内分泌', indication: '配合饮食控制，用于降低餐后血糖。' },
  { drugName: '格列美脲片', commonName: '格列美脲片', spec: '2mg*15片', factoryName: '云岭制药', packageUnit: '盒', price: '36.00',
    otcType: 'Rx', kind: '内分泌', indication: '用于饮食、运动控制不佳的2型糖尿病。' },
  { drugName: '达格列净片', commonName: '达格列净片', spec: '10mg*14片', factoryName: '恒安制药', packageUnit: '盒', price: '61.20',
    otcType: 'Rx', kind: '内分泌', indication: '用于2型糖尿病成人患者的血糖控制。' },
  { drugName: '甘精胰岛素注射液', commonName: '甘精胰岛素注射液', spec: '3ml:300单位', factoryName: '松溪生物', packageUnit: '支', price: '77.90',
    otcType: 'Rx', kind: '内分泌', indication: '用于需要胰岛素治疗的糖尿病。' },
  { drugName: '左甲状腺素钠片', commonName: '左甲状腺素钠片', spec: '50μg*100片', factoryName: '瑞泽药业', packageUnit: '盒', price: '31.60',
    otcType: 'Rx', kind: '内分泌', indication: '用于甲状腺功能减退的替代治疗。' },
  { drugName: '氨氯地平片', commonName: '苯磺酸氨氯地平片', spec: '5mg*28片', factoryName: '恒安制药', packageUnit: '盒', price: '26.80',
    otcType: 'Rx', kind: '心血管', indication: '用于高血压和慢性稳定性心绞痛。' },
  { drugName: '缬沙坦胶囊', commonName: '缬沙坦胶囊', spec: '80mg*28粒', factoryName: '青禾药业', packageUnit: '盒', price: '39.50',
    otcType: 'Rx', kind: '心血管', indication: '用于轻、中度原发性高血压。' },
  { drugName: '美托洛尔缓释片', commonName: '琥珀酸美托洛尔缓释片', spec: '47.5mg*28片', factoryName: '云岭制药', packageUnit: '盒', price: '45.30',
    otcType: 'Rx', kind: '心血管', indication: '用于高血压、心绞痛和稳定的慢性心力衰竭。' },
  { drugName: '阿托伐他汀钙片', commonName: '阿托伐他汀钙片', spec: '20mg*28片', factoryName: '恒安制药', packageUnit: '盒', price: '42.00',
    otcType: 'Rx', kind: '心血管', indication: '用于高胆固醇血症和冠心病。' },
  { drugName: '瑞舒伐他汀钙片', commonName: '瑞舒伐他汀钙片', spec: '10mg*28片', factoryName: '瑞泽药业', packageUnit: '盒', price: '38.60',
    otcType: 'Rx', kind: '心血管', indication: '用于饮食控制不佳的高胆固醇血症。' },
  { drugName: '阿司匹林肠溶片', commonName: '阿司匹林肠溶片', spec: '100mg*30片', factoryName: '青禾药业', packageUnit: '盒', price: '15.90',
    otcType: 'Rx', kind: '心血管', indication: '用于降低心肌梗死和脑卒中的风险。' },
  { drugName: '氯吡格雷片', commonName: '硫酸氢氯吡格雷片', spec: '75mg*7片', factoryName: '松溪生物', packageUnit: '盒', price: '23.40',
    otcType: 'Rx', kind: '心血管', indication: '用于预防动脉粥样硬化血栓形成。' },
  { drugName: '银杏叶片', commonName: '银杏叶片', spec: '19.2mg*96片', factoryName: '和润中药', packageUnit: '盒', price: '48.00',
    otcType: 'Rx', kind: '心血管', indication: '活血化瘀通络，用于瘀血阻络引起的胸痹、中风。' },
  { drugName: '感冒灵颗粒', commonName: '感冒灵颗粒', spec: '10g*9袋', factoryName: '和润中药', packageUnit: '盒', price: '16.80',
    otcType: 'OTC_A', kind: '感冒发热', indication: '解热镇痛，用于感冒引起的头痛、发热、鼻塞、流涕、咽痛。', tradeName: '和润', limit: [1, 5] },
  { drugName: '布洛芬缓释胶囊', commonName: '布洛芬缓释胶囊', spec: '0.3g*24粒', factoryName: '瑞泽药业', packageUnit: '盒', price: '19.90',
    otcType: 'OTC_A', kind: '感冒发热', indication: '用于缓解轻至中度疼痛，也用于感冒引起的发热。' },
  { drugName: '对乙酰氨基酚片', commonName: '对乙酰氨基酚片', spec: '0.5g*12片', factoryName: '恒安制药', packageUnit: '盒', price: '8.60',
    otcType: 'OTC_B', kind: '感冒发热', indication: '用于普通感冒引起的发热和轻至中度疼痛。' },
  { drugName: '板蓝根颗粒', commonName: '板蓝根颗粒', spec: '10g*20袋', factoryName: '和润中药', packageUnit: '盒', price: '14.50',
    otcType: 'OTC_B', kind: '感冒发热', indication: '清热解毒，凉血利咽，用于咽喉肿痛、口咽干燥。' },
  { drugName: '小柴胡颗粒', commonName: '小柴胡颗粒', spec: '10g*10袋', factoryName: '和润中药', packageUnit: '盒', price: '17.20',
    otcType: 'OTC_A', kind: '感冒发热', indication: '解表散热，疏肝和胃，用于寒热往来、食欲不振。' },
  { drugName: '川贝枇杷糖浆', commonName: '川贝枇杷糖浆', spec: '150ml', factoryName: '和润中药', packageUnit: '瓶', price: '22.80',
    otcType: 'OTC_A', kind: '呼吸', indication: '清热宣肺，化痰止咳，用于风热犯肺引起的咳嗽。' },
  { drugName: '氨溴索口服溶液', commonName: '盐酸氨溴索口服溶液', spec: '100ml:0.6g', factoryName: '青禾药业', packageUnit: '瓶', price: '21.50',
    otcType: 'OTC_A', kind: '呼吸', indication: '用于痰液粘稠不易咳出者。' },
  { drugName: '布地奈德鼻喷雾剂', commonName: '布地奈德鼻喷雾剂', spec: '64μg*120喷', factoryName: '松溪生物', packageUnit: '盒', price: '58.80',
    otcType: 'Rx', kind: '呼吸', indication: '用于季节性和常年性过敏性鼻炎。' },
  { drugName: '孟鲁司特钠咀嚼片', commonName: '孟鲁司特钠咀嚼片', spec: '4mg*10片', factoryName: '云岭制药', packageUnit: '盒', price: '33.70',
    otcType: 'Rx', kind: '呼吸', indication: '用于2至5岁儿童哮喘的预防和长期治疗。' },
  { drugName: '氯雷他定片', commonName: '氯雷他定片', spec: '10mg*12片', factoryName: '瑞泽药业', packageUnit: '盒', price: '18.90',
    otcType: 'OTC_A', kind: '抗过敏', indication: '用于缓解过敏性鼻炎和慢性荨麻疹的症状。' },
  { drugName: '阿莫西林胶囊', commonName: '阿莫西林胶囊', spec: '0.5g*24粒', factoryName: '恒安制药', packageUnit: '盒', price: '13.80',
    otcType: 'Rx', kind: '抗感染', indication: '用于敏感菌引起的呼吸道、尿路等感染。' },
  { drugName: '奥美拉唑肠溶胶囊', commonName: '奥美拉唑肠溶胶囊', spec: '20mg*14粒', factoryName: '青禾药业', packageUnit: '盒', price: '24.60',
    otcType: 'OTC_A', kind: '消化', indication: '用于胃酸过多引起的烧心和反酸的短期缓解。' },
  { drugName: '蒙脱石散', commonName: '蒙脱石散', spec: '3g*10袋', factoryName: '云岭制药', packageUnit: '盒', price: '16.30',
    otcType: 'OTC_A', kind: '消化', indication: '用于成人及儿童急、慢性腹泻。' },
  { drugName: '健胃消食片', commonName: '健胃消食片', spec: '0.8g*32片', factoryName: '和润中药', packageUnit: '盒', price: '11.90',
    otcType: 'OTC_B', kind: '消化', indication: '健胃消食，用于脾胃虚弱所致的食积、不思饮食。' },
  { drugName: '乳果糖口服溶液', commonName: '乳果糖口服溶液', spec: '100ml:66.7g', factoryName: '松溪生物', packageUnit: '瓶', price: '35.00',
    otcType: 'OTC_A', kind: '消化', indication: '用于慢性或习惯性便秘。' },
  { drugName: '维生素C片', commonName: '维生素C片', spec: '100mg*100片', factoryName: '青禾药业', packageUnit: '瓶', price: '9.80',
    otcType: 'OTC_B', kind: '维生素与矿物质', indication: '用于预防坏血病，也用于传染病的辅助治疗。' },
  { drugName: '维生素D滴剂', commonName: '维生素D滴剂（胶囊型）', spec: '400单位*30粒', factoryName: '瑞泽药业', packageUnit: '盒', price: '42.50',
    otcType: 'OTC_A', kind: '维生素与矿物质', indication: '用于预防维生素D缺乏和骨质疏松。' },
  { drugName: '碳酸钙D3片', commonName: '碳酸钙D3片', spec: '600mg*60片', factoryName: '云岭制药', packageUnit: '瓶', price: '49.90',
    otcType: 'OTC_A', kind: '维生素与矿物质', indication: '用于妊娠和哺乳期妇女、更年期妇女和老年人补充钙质。' },
  { drugName: '叶酸片', commonName: '叶酸片', spec: '0.4mg*31片', factoryName: '恒安制药', packageUnit: '盒', price: '12.60',
    otcType: 'OTC_A', kind: '维生素与矿物质', indication: '用于预防胎儿先天性神经管畸形。' },
  { drugName: '红霉素眼膏', commonName: '红霉素眼膏', spec: '0.5%*2.5g', factoryName: '瑞泽药业', packageUnit: '支', price: '4.50',
    otcType: 'OTC_A', kind: '外用', indication: '用于沙眼、结膜炎、睑缘炎及眼外部感染。' },
  { drugName: '双氯芬酸乳胶剂', commonName: '双氯芬酸二乙胺乳胶剂', spec: '1%*20g', factoryName: '青禾药业', packageUnit: '支', price: '27.40',
    otcType: 'OTC_A', kind: '外用', indication: '用于缓解肌肉、软组织和关节的轻至中度疼痛。' },
  { drugName: '莫米松乳膏', commonName: '糠酸莫米松乳膏', spec: '0.1%*10g', factoryName: '松溪生物', packageUnit: '支', price: '19.60',
    otcType: 'OTC_A', kind: '外用', indication: '用于湿疹、神经性皮炎、异位性皮炎及皮肤瘙痒症。' },
  { drugName: '电子血压计', commonName: '上臂式电子血压计', spec: '上臂式 大屏', factoryName: '安澜医疗', packageUnit: '台', price: '199.00',
    otcType: 'OTHER', kind: '医疗器械', indication: '用于家庭测量血压和脉搏。' },
  { drugName: '血糖仪', commonName: '便携式血糖仪', spec: '含50片试纸', factoryName: '安澜医疗', packageUnit: '台', price: '129.00',
    otcType: 'OTHER', kind: '医疗器械', indication: '用于家庭监测血糖。' },
  { drugName: '电子体温计', commonName: '医用电子体温计', spec: '软头 防水', factoryName: '安澜医疗', packageUnit: '支', price: '25.00',
    otcType: 'OTHER', kind: '医疗器械', indication: '用于测量口腔或腋下体温。' },
  { drugName: '医用外科口罩', commonName: '一次性使用医用外科口罩', spec: '50只', factoryName: '安澜医疗', packageUnit: '盒', price: '19.80',
    otcType: 'OTHER', kind: '医疗器械', indication: '用于日常防护，阻隔飞沫。', limit: [2, 10] },
  { drugName: '司美格鲁肽注射液', commonName: '司美格鲁肽注射液', spec: '1.34mg/ml 1.5ml', factoryName: '松溪生物', packageUnit: '支', price: '478.00',
    otcType: 'Rx', kind: '内分泌', indication: '配合饮食控制和运动，用于2型糖尿病成人患者的血糖控制。', saleRule: '2' },
  { drugName: '重组人干扰素α2b阴道泡腾胶囊', commonName: '重组人干扰素α2b阴道泡腾胶囊', spec: '80万IU/粒*9粒 附给药器', factoryName: '松溪生物', packageUnit: '盒', price: '268.00',
    otcType: 'Rx', kind: '抗感染', indication: '用于病毒感染引起的（或同时存在的）宫颈糜烂。', saleRule: '3', tradeName: '松溪安' },
  { drugName: '奥司他韦胶囊', commonName: '磷酸奥司他韦胶囊', spec: '75mg*10粒', factoryName: '瑞泽药业', packageUnit: '盒', price: '96.00',
    otcType: 'Rx', kind: '抗感染', indication: '用于甲型和乙型流行性感冒的治疗和预防。', missing: 'RESTOCKING' },
  { drugName: '复方甘草片', commonName: '复方甘草片', spec: '100片', factoryName: '和润中药', packageUnit: '瓶', price: '12.80',
    otcType: 'Rx', kind: '呼吸', indication: '用于镇咳祛痰。', missing: 'OUT_OF_STOCK' },
  { drugName: '益生菌冻干粉', commonName: '益生菌冻干粉', spec: '2g*20条', factoryName: '云岭制药', packageUnit: '盒', price: '',
    otcType: 'OTHER', kind: '消化', indication: '有助于调节肠道菌群。' },
  { drugName: '血糖试纸', commonName: '血糖测试试纸', spec: '50片', factoryName: '安澜医疗', packageUnit: '盒', price: '88.00',
    otcType: 'OTHER', kind: '医疗器械', indication: '配合血糖仪使用，用于监测血糖。', saleRule: '3' },
  { drugName: '医用退热贴', commonName: '医用退热贴', spec: '4片', factoryName: '安澜医疗', packageUnit: '盒', price: '16.50',
    otcType: 'OTHER', kind: '感冒发热', indication: '用于发热时的局部物理降温。', noPicture: true },
  { drugName: '仑伐替尼胶囊（慈善援助）', commonName: '甲磺酸仑伐替尼胶囊', spec: '4mg*30粒', factoryName: '瑞泽药业', packageUnit: '盒', price: '',
    otcType: 'Rx', kind: '肿瘤', indication: '用于不可切除的肝细胞癌患者。', saleRule: '3', noPicture: true },
]

/**
 * Fills up to two digits but never cuts: 7 becomes '07', and 100 would stay '100'. Ids and picture
 * names both go through it, which keeps them in step.
 */
const two = (n: number) => String(n).padStart(2, '0')

/** Twelve digits and the one that proves them. */
function barCode(place: number) {
  // A fixed start of eight digits and four that differ by place: place 1 gives '0037'. Multiplying
  // by 37 spreads the numbers and keeps them distinct. Four digits suffice up to place 270, which
  // gives 9990; from 271 on the code would be too long.
  const digits = `69712345${String(place * 37).padStart(4, '0')}`
  // The weights alternate 1, 3, 1, 3 from the left, as EAN-13 has them; at counts from 0, so odd
  // indexes weigh 3. For 697123450037 that is 22 + 3 * 25 = 97.
  const sum = [...digits].reduce((total, digit, at) => total + Number(digit) * (at % 2 ? 3 : 1), 0)
  // The last digit brings the sum to a multiple of ten: 97 needs 3, so place 1 has 6971234500373.
  // The outer remainder is for sums that are one already: place 3 has 80, and 10 - 0 would add two
  // digits where 0 is due.
  return `${digits}${(10 - (sum % 10)) % 10}`
}

/**
 * The index starts at 0 and the numbering at 1, hence i + 1 in all three places; they must change
 * together, or a drug would show its neighbour's picture. Taking noPicture out of the row first
 * keeps it from being copied along with the rest.
 */
export const drugs: ShelfDrug[] = shelf.map(({ noPicture, ...drug }, i) => ({
  id: `g${two(i + 1)}`, ...drug, drugImgUrl: noPicture ? '' : `/static/seed/drug-${two(i + 1)}.png`, barCode: barCode(i + 1),
}))

/**
 * The values are the very objects of drugs, not copies, so a change made through one is seen
 * through the other. An unknown id gives undefined.
 */
export const drugsById = new Map(drugs.map(drug => [drug.id, drug]))

/** What the shops charge for it now. */
export const priceOf = ({ missing, price }: ShelfDrug) => (missing === 'RESTOCKING' ? RESTOCKING : price)

/** Values of the dictionary of special kinds, by the drug's id. */
export const specialKinds: Record<string, string> = { g01: 'YB', g04: 'YB,TB', g05: 'LC', g07: 'YB', g41: 'TB,LC' }
