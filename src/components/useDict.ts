import { computed } from 'vue'
import { $getDictByValue, useDicts, type DictName } from '@/store/dict'

/** A dictionary by its field in the store, or by the type of one that only some pages need. */
export function useDict(name: DictName | (string & {})) {
  const dicts = useDicts()
  const known = name in dicts.$state
  if (known) void dicts.need(name as DictName)
  else if (!dicts.onDemand[name]) void dicts.initDict(name)
  const list = computed(() => (known ? dicts[name as DictName] : dicts.onDemand[name]) ?? [])
  /** Nothing until the list is there: a bare code tells nobody anything. */
  const label = (value?: string | null) => (value && (!known || list.value.length) ? $getDictByValue(value, list.value).label : '')
  /** The list for a choice. When it isn't there yet it is asked for again, and may be empty without a network. */
  async function choices() {
    if (!list.value.length) await (known ? dicts.load(name as DictName) : dicts.initDict(name))
    return list.value
  }
  return { list, label, choices }
}
