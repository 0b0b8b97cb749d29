import { isDosed } from '@/common/usage'
import { prescDrugLine } from '@/features/prescription/basket'
import type { PrescDrugLine } from '@/features/prescription/records'
import type { ListedDrug } from './records'

/** A drug as the order that is being written has it. */
export const lineOf = ({ firstFlag, spec, factoryName, id, ...drug }: ListedDrug): PrescDrugLine => ({
  ...prescDrugLine({ drugSpec: spec, drugFactory: factoryName, ...drug, dimDrugId: drug.dimDrugId || drug.drugId || id, firstDoubleFlag: firstFlag }),
  price: Number(drug.price) ? String(drug.price) : '',
})

/** Whether a line says how many and how the patient takes them. Half a tablet is a dose, too. */
export const isComplete = (drug: PrescDrugLine) => drug.drugNum > 0 && isDosed(drug)
