import type { Ref } from 'vue'
import { rowsOf } from '@/common/records'
import { $simpleToast } from '@/common/ui'
import { MOST_DRUGS, type ShopDrug, type WantedDrugLine } from '@/features/prescription/records'
import { baseQueryDivuduDiagnoseList } from './api'
import type { ConsultPatient } from './records'

/** The drugs that the patient asks for. A count set anywhere is the count everywhere. */
export function useWantedDrugs(drugs: Ref<WantedDrugLine[]>) {
  const wanted = (id: string) => drugs.value.find(({ drugId }) => drugId === id)

  return {
    drugs,
    wanted,
    toggle(drug: WantedDrugLine) {
      if (wanted(drug.drugId)) drugs.value = drugs.value.filter(({ drugId }) => drugId !== drug.drugId)
      else if (drugs.value.length >= MOST_DRUGS) $simpleToast(`药品总数不能超过${MOST_DRUGS}个`)
      else drugs.value = [...drugs.value, drug]
    },
    setCount(id: string, count: number) {
      const drug = wanted(id)
      if (drug) drug.drugNum = count
    },
  }
}

export type WantedDrugs = ReturnType<typeof useWantedDrugs>

/** A drug of the shop's catalogue as a line of the request. */
export const wantedLine = ({ dimDrugId, drugName, spec, factoryName, packageUnit, approvalNumber, ybgjGoodsCode }: ShopDrug): WantedDrugLine => ({
  dimDrugId,
  drugId: dimDrugId,
  drugNum: 1,
  packageUnit,
  approvalNumber,
  commonName: drugName,
  drugName,
  spec,
  factoryName,
  ybgjGoodsCode,
})

/** What the patient may suffer from, judged by the drugs. */
export const diagnosesFor = async (drugs: WantedDrugLine[], liver: 0 | 1, { birthday, sex }: Partial<ConsultPatient> = {}) =>
  rowsOf(await baseQueryDivuduDiagnoseList({ birthday, sex, genericName: drugs.map(({ drugName }) => drugName).join('|'), liver }))
