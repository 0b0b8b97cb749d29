/*
 * Turns catalogue drugs into the shapes that prescribing needs: a line for shops, a leaflet, and
 * the checked list of drugs that a shop asks for. A request passes wantedDrugs first, which limits
 * its length, and then wantedLines, which finds each medicine or stops the whole request.
 */
import type { DrugLeaflet, ShopDrug, WantedDrugLine } from '@/features/prescription/records'
import { MOST_DRUGS, TOO_MANY_DRUGS } from '@/features/prescription/records'
import { drugsById, type ShelfDrug } from '../tables/drugs'
import { listOf, quantity, record, suited, text } from '../wiring/fields'
import { gone } from '../wiring/refusal'

// The medicines as shops ask for them, and doctors prescribe them there.

const approvalNumber = ({ id, factoryName }: ShelfDrug) => `国药准字${factoryName.includes('中药') ? 'Z' : 'H'}20${id.slice(1)}3${id.slice(1)}6`

/**
 * The goods code exists for Rx drugs only: the id g02 loses its letter and is padded to six
 * digits, giving YB000002.
 */
export const shopDrug = (drug: ShelfDrug): ShopDrug => ({
  dimDrugId: drug.id,
  drugName: drug.drugName,
  spec: drug.spec,
  factoryName: drug.factoryName,
  packageUnit: drug.packageUnit,
  price: drug.price,
  approvalNumber: approvalNumber(drug),
  ybgjGoodsCode: drug.otcType === 'Rx' ? `YB${drug.id.slice(1).padStart(6, '0')}` : undefined,
})

/**
 * Gives undefined both for an unknown id and for goods of type OTHER, so callers need to handle
 * just one case.
 */
export function medicineOf(id: string) {
  const drug = drugsById.get(id)
  return drug?.otcType === 'OTHER' ? undefined : drug
}

export const leafletOf = (drug: ShelfDrug): DrugLeaflet => ({
  ibVersion: '2024年修订版',
  spec: drug.spec,
  genericName: drug.commonName,
  factoryName: drug.factoryName,
  approvalNumber: approvalNumber(drug),
  extValues: [
    { name: drug.factoryName.includes('中药') ? '功能主治' : '适应症', value: drug.indication },
    { name: '用法用量', value: drug.otcType === 'Rx' ? '请遵医嘱使用，不得自行增减剂量。' : '请按包装所示剂量使用；症状未缓解时请咨询医师或药师。' },
    { name: '禁忌', value: '对本品任何成份过敏者禁用。' },
    { name: '注意事项', value: '孕妇及哺乳期妇女、儿童、肝肾功能不全者应在医师指导下使用。正在使用其他药品时，请先咨询医师或药师。' },
    { name: '贮藏', value: '密封，置阴凉干燥处，放在儿童不能接触的地方。' },
  ],
})

export const wantedDrugs = suited(listOf(record({ drugId: text, drugNum: quantity, hisDrugCode: text })), drugs => drugs.length <= MOST_DRUGS, TOO_MANY_DRUGS)

/** The shop names a drug, how many, and the hospital's code; what else is known of it stands in the catalogue. */
export const wantedLines = (drugs: ReturnType<typeof wantedDrugs>) =>
  drugs.map((drug): WantedDrugLine => {
    const medicine = medicineOf(drug.drugId) ?? gone('药品不存在')
    // The shop's fields are spread last, so they win over the catalogue's wherever both have the
    // same name.
    return { ...shopDrug(medicine), ...drug }
  })
