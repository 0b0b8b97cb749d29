import { computed, watch } from 'vue'
import { useLoad } from '@/components/useLoad'
import type { Diagnose } from './api'
import type { Description } from './intake'

/** What the patient suffers from: chosen among the diagnoses that fit the drugs, or in words where none are known. Only what the shop sees counts. */
export function useDiagnosis(form: { words: Description }, suggest: () => Promise<Diagnose[]>) {
  const suggestions = useLoad(suggest)
  const hasSuggestions = computed(() => !!suggestions.data?.length)
  /** Whether any fit isn't known, which is another thing than none. */
  const isLost = computed(() => !suggestions.data && !suggestions.busy && !!suggestions.error)

  // Other drugs may suggest other diagnoses than those that were chosen.
  watch(
    () => suggestions.data,
    (suggested = []) => (form.words.diagnoses = form.words.diagnoses.filter(name => suggested.some(({ diseaseName }) => diseaseName === name))),
  )

  return { suggestions, hasSuggestions, isLost, diagnosis: computed(() => (hasSuggestions.value ? form.words.diagnoses.join() : form.words.diagnosisName.trim())) }
}
