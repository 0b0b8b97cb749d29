import type { PrescDrugLine, WantedDrugLine } from './records'

/** The rule of every drug basket: the same drug takes its old line's place and leaves with a count of 0. A new line stays even without a count. */
export function putIntoBasket<T extends { drugNum: number }>(lines: T[], line: T, keyOf: (line: T) => string) {
  const at = lines.findIndex(other => keyOf(other) === keyOf(line))
  if (at < 0) lines.push(line)
  else if (line.drugNum) lines[at] = line
  else lines.splice(at, 1)
}

/** A drug as other records tell of it: what they lack stays out, numbers may be texts. */
export type DrugRecord = Partial<Omit<PrescDrugLine, 'dosage' | 'drugNum' | 'price'>> & {
  drugId?: string
  dosage?: string | number
  drugNum?: string | number
  price?: string | number
}

const textOf = (value?: string | number) => (value === undefined || value === null ? '' : String(value))

export const prescDrugLine = (drug: DrugRecord): PrescDrugLine => ({
  dimDrugId: drug.dimDrugId ?? drug.drugId ?? '',
  dosage: textOf(drug.dosage),
  dosageUnit: drug.dosageUnit,
  drugFactory: drug.drugFactory,
  drugMethod: drug.drugMethod,
  drugName: drug.drugName,
  drugNum: Number(drug.drugNum ?? 0),
  drugSpec: drug.drugSpec,
  firstDoubleFlag: drug.firstDoubleFlag || '0',
  frequency: drug.frequency,
  packageUnits: drug.packageUnits,
  price: textOf(drug.price),
  hisDrugCode: drug.hisDrugCode,
  ybgjGoodsCode: drug.ybgjGoodsCode,
})

/** A drug of a shop's list, or one that a shop wants for its patient. */
export const lineOfShopDrug = ({ spec, factoryName, packageUnit, ...drug }: DrugRecord & Pick<WantedDrugLine, 'spec' | 'factoryName' | 'packageUnit'>) =>
  prescDrugLine({ ...drug, drugSpec: spec, drugFactory: factoryName, packageUnits: packageUnit })

export const putPrescDrug = (lines: PrescDrugLine[], drug: DrugRecord) => putIntoBasket(lines, prescDrugLine(drug), ({ dimDrugId }) => dimDrugId)
