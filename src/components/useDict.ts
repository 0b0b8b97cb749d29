import { computed } from 'vue'
import { $getDictByValue, useDicts, type DictName } from '@/store/dict'

/** A dictionary by its field in the store, or by the type of one that only some pages need. */
export function useDict(name: DictName | (string & {})) {
  const dicts = useDicts()
  const known = name in dicts.$state
  if (!known && !dicts.onDemand[name]) void dicts.initDict(name)
  const list = computed(() => (known ? dicts[name as DictName] : dicts.onDemand[name]) ?? [])
  return { list, label: (value?: string | null) => (value ? $getDictByValue(value, list.value).label : '') }
}
