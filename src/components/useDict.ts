import { computed, hasInjectionContext, inject } from 'vue'
import type { DictItem } from '@/common/records'
import { actionSheet } from '@/platform/notices'
import { pageKey } from '@/platform/page'
import { UserError } from '@/platform/userError'
import { $getDictByValue, useDicts, type DictName, type Group } from '@/store/dict'

/** A dictionary by its field in the store, or by the type of one that only some pages need, and the platform that keeps it. */
export function useDict(name: DictName | (string & {}), group?: Group) {
  const dicts = useDicts()
  const page = hasInjectionContext() ? inject(pageKey, undefined) : undefined
  const known = name in dicts.$state
  if (known) void dicts.need(name as DictName)
  else if (!dicts.onDemand[name]) void dicts.initDict(name, group)
  const list = computed(() => (known ? dicts[name as DictName] : dicts.onDemand[name]) ?? [])
  /** Nothing until the list is there: a bare code tells nobody anything. Some servers write codes as numbers. */
  const label = (value?: string | null) => (value && (!known || list.value.length) ? $getDictByValue(String(value), list.value).label : '')
  /** The list. When it isn't there yet it is asked for again, and may be empty without a network. */
  async function choices() {
    if (!list.value.length) await (known ? dicts.load(name as DictName) : dicts.initDict(name, group))
    return list.value
  }
  /** Lets the user choose an entry; nothing when the user closes the sheet, or has left the page before there is one. */
  async function pick(title: string, ask: typeof actionSheet = actionSheet) {
    const items = await choices()
    if (!items.length) throw new UserError('加载失败，请重试')
    if (page && !page.visible) return undefined
    return items[(await ask(items.map(item => item.label), title)) ?? -1] as DictItem | undefined
  }
  return { list, label, choices, pick }
}
