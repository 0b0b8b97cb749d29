import { defineStore } from 'pinia'
import { computed, reactive, ref } from 'vue'
import { cents, yuan } from '@/common/money'
import { putIntoBasket } from '@/features/prescription/basket'
import { toast } from '@/platform/notices'
import { onShow, usePage } from '@/platform/page'
import type { SentDrugLine } from './api'
import type { AdviceDrugLine, DoctorDrug } from './records'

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
    drugAmountSum: (cents(price) * drugNum) / 100 || undefined,
    dosage: numberOf(drug.dosage) || '',
    firstDoubleFlag: drug.firstDoubleFlag || '0',
  }
}

type Drug = Parameters<typeof basketLine>[0]
const put = (lines: AdviceDrugLine[], drug: Drug) => putIntoBasket(lines, basketLine(drug), ({ drugId }) => drugId)

/** The drugs of the advice that is being written, for the pages where drugs and usages are chosen. */
export const useDrugRemindDrug = defineStore('drugRemindDrug', {
  state: () => ({ value: [] as AdviceDrugLine[], /** An advice is being written. */ isOpen: false }),
  actions: {
    setDrugRemindDrugValue(drug: Drug) {
      put(this.value, drug)
    },
  },
})

/**
 * Gives an empty basket to a page that writes an advice. Whoever meanwhile writes another one above it has a basket of their
 * own, and the page finds its drugs again.
 */
export function useBasket() {
  const basket = useDrugRemindDrug()
  const lines = ref<AdviceDrugLine[]>([])
  Object.assign(basket, { value: lines.value, isOpen: true })
  onShow(() => void (basket.value = lines.value))

  return {
    lines,
    put: (drug: Drug) => put(lines.value, drug),
    /** Takes other drugs in the place of all that it holds. */
    fill(drugs: Drug[]) {
      lines.value.splice(0)
      drugs.forEach(drug => put(lines.value, drug))
    },
    /** What the drugs cost together, in yuan. */
    amount: computed(() => lines.value.reduce((sum, { price, drugNum }) => sum + cents(price) * drugNum, 0) / 100),
  }
}

/** The basket, for a page that fills it. After a reload the advice below begins anew, and there is nothing to fill yet. */
export function useOpenBasket() {
  const basket = useDrugRemindDrug()
  const page = usePage()
  if (!basket.isOpen) {
    toast('页面已刷新，请重新填写用药建议')
    void page.close()
  }
  return basket
}

/** What a page does that fills the basket from a list of drugs. Every count counts at once. */
export function usePicking() {
  const basket = useOpenBasket()
  /** More was chosen than the shop has; `known` once the user doesn't want to read it again. */
  const notice = reactive({ show: false, known: false })
  /** A drug as it stands in the basket, or as its leaflet has it. */
  const lineOf = (drug: DoctorDrug) => basket.value.find(({ drugId }) => drugId === drug.drugId) ?? basketLine(drug)
  return {
    basket,
    notice,
    lineOf,
    kinds: computed(() => basket.value.filter(({ drugNum }) => drugNum).length),
    count(drug: DoctorDrug, drugNum: number) {
      notice.show = !notice.known && !!drug.drugCnt && drugNum > drug.drugCnt
      basket.setDrugRemindDrugValue({ ...lineOf(drug), drugNum })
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
