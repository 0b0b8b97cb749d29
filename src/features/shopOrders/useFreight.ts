import { computed, watch } from 'vue'
import { useLoad } from '@/components/useLoad'
import { onShow } from '@/platform/page'
import { getFreight, type FreightQuery } from './api'

/** What it costs to send drugs somewhere. That of another place or another sum doesn't count: until its own is there, nothing is known. */
export function useFreight(parcel: () => FreightQuery | undefined) {
  const wanted = computed(() => {
    const { province, payable } = parcel() ?? {}
    return province && `${province} ${payable}`
  })
  const freight = useLoad(async () => {
    const of = wanted.value
    const { freight, finalFreight, derate } = await getFreight(parcel()!)
    return { of, freight, finalFreight, derate }
  })
  const ask = () => void (wanted.value && freight.reload())
  onShow(ask)
  watch(wanted, ask)
  return { freight, known: computed(() => (wanted.value && freight.data?.of === wanted.value ? freight.data : undefined)) }
}
