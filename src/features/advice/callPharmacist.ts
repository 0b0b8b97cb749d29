import { useDict } from '@/components/useDict'
import { dial } from '@/platform/device'
import { actionSheet } from '@/platform/ownQuestions'

/** Dials the pharmacists who look after advised drugs; of several numbers the user chooses one. */
export async function callPharmacist() {
  const numbers = (await useDict('DIAG_DRUG_ORDER_PHONE').choices()).map(({ label }) => label)
  const chosen = numbers.length > 1 ? await actionSheet(numbers, '联系药师') : numbers[0]
  if (chosen) await dial(chosen)
}
