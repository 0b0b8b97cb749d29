import { defineStore } from 'pinia'
import type { PatientInfo } from '@/features/persons/records'
import type { PrescDrugLine } from '@/features/prescription/records'
import type { SellerShop } from '@/features/sales/records'
import type { StockingDoctor } from './records'

/** A stocking order that is being written. */
export interface StockingDraft {
  patient?: PatientInfo
  doctor?: StockingDoctor
  patientAddress: string
  remarks: string
  diagnosisName: string
  history: string
  allergy: string
  lines: PrescDrugLine[]
}

const MOST_SEARCHES = 10

/** What the phone keeps of a user's stocking orders, also when the app was closed halfway. */
export const useStocking = defineStore('stocking', {
  of: 'person',
  kept: true,
  state: () => ({
    draft: undefined as StockingDraft | undefined,
    /** What was looked for, the latest first. */
    searches: [] as string[],
    /** The shop among whose doctors a representative chooses. */
    shop: undefined as SellerShop | undefined,
  }),
  actions: {
    remember(text: string) {
      if (text.trim()) this.searches = [text, ...this.searches.filter(other => other !== text)].slice(0, MOST_SEARCHES)
    },
  },
})
