import { computed, reactive } from 'vue'
import { costOf, sumOf, yuan } from '@/common/money'
import { handBackOnBack } from '@/components/useSubmit'
import { putIntoBasket } from '@/features/prescription/basket'
import { useBasket } from '@/features/prescription/useBasket'
import type { SentDrugLine } from './api'
import { hasStopped, type AdviceDrugLine, type DoctorDrug } from './records'

const numberOf = (value?: number | string) => Number(value) || 0

/** A drug of a list, of an advice or of an order, as the basket keeps it. */
export function basketLine(drug: AdviceDrugLine | (DoctorDrug & Pick<Partial<AdviceDrugLine>, 'drugNum' | 'freqDetail'>)): AdviceDrugLine {
  const { drugId, drugName, spec = '', factoryName = '', brand = '', drugImgUrl = '', drugMethod = '', dosageUnit = '', frequency = '', freqDetail = '', status = '' } = drug
  const [price, drugNum] = [numberOf(drug.price), numberOf(drug.drugNum)]
  return {
    ...{ drugId, drugName, spec, factoryName, brand, drugImgUrl, drugMethod, dosageUnit, frequency, freqDetail, status },
    packageUnits: ('packageUnit' in drug ? drug.packageUnit : drug.packageUnits) ?? '',
    price: price || '',
    drugNum,
    drugAmountSum: costOf(price, drugNum) || undefined,
    dosage: numberOf(drug.dosage) || '',
    firstDoubleFlag: drug.firstDoubleFlag || '0',
  }
}

type Drug = Parameters<typeof basketLine>[0]
export const putDrug = (lines: AdviceDrugLine[], drug: Drug) => putIntoBasket(lines, basketLine(drug), ({ drugId }) => drugId)

export function basketOf(drugs: Drug[] = []) {
  const lines: AdviceDrugLine[] = []
  drugs.forEach(drug => putDrug(lines, drug))
  return lines
}

/** What the drugs that can be had cost together, in yuan. */
export const amountOf = (lines: AdviceDrugLine[]) => sumOf(...lines.map(line => (hasStopped(line) ? 0 : costOf(line.price, line.drugNum))))

/**
 * What a page does that chooses drugs for another, beginning with those that are chosen already. Every count counts at once:
 * `finish` hands them back, also when the user just goes back.
 */
export function usePicking(drugs: AdviceDrugLine[], finish: (drugs: AdviceDrugLine[]) => void) {
  const { lines, inBasket, put: putLine } = useBasket(drugs, ({ drugId }) => drugId)
  /** More was chosen than the shop has; `known` once the user doesn't want to read it again. */
  const notice = reactive({ show: false, known: false })
  /** A drug as it stands in the basket, or stood there last, or as its leaflet has it. */
  const lineOf = (drug: DoctorDrug) => inBasket(basketLine(drug))
  const put = (drug: Drug) => putLine(basketLine(drug))

  handBackOnBack(() => finish(lines.value))

  return {
    lines,
    notice,
    lineOf,
    put,
    kinds: computed(() => lines.value.filter(({ drugNum }) => drugNum).length),
    count(drug: DoctorDrug, drugNum: number) {
      notice.show = !notice.known && !!drug.drugCnt && drugNum > drug.drugCnt
      put({ ...lineOf(drug), drugNum })
    },
  }
}

/** The lines as a request has them, without what the server knows of a drug. */
export const sentLines = (lines: AdviceDrugLine[], ...known: Exclude<keyof AdviceDrugLine, 'drugId' | 'drugNum'>[]) =>
  lines.map(line => {
    const sent: SentDrugLine = { ...line }
    for (const field of known) delete sent[field]
    return sent
  })

/** An amount with two decimals; nothing where there is none. */
export const sentAmount = (amount: number) => (amount ? yuan(amount) : undefined)
