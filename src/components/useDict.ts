import { computed, hasInjectionContext, inject } from 'vue'
import { isBareCode, type DictItem } from '@/common/records'
import { actionSheet } from '@/platform/notices'
import { pageKey } from '@/platform/page'
import { NO_ANSWER, UserError } from '@/platform/userError'
import { $getDictByValue, useDicts, type DictName, type Group } from '@/store/dict'

type Chooser = (items: DictItem[], title: string, options: { textOf: (item: DictItem) => string }) => Promise<DictItem | undefined>

/** A dictionary by its field in the store, or by the type of one that only some pages need, and the platform that keeps it. */
export function useDict(name: DictName | (string & {}), group?: Group) {
  const dicts = useDicts()
  const page = hasInjectionContext() ? inject(pageKey, undefined) : undefined
  dicts.need(name, group)
  const list = computed(() => dicts.listOf(name) ?? [])
  /** Nothing until the list is there, nor for a code that it lacks: that tells nobody anything, and "1" with the unit "3" reads as 13. */
  const label = (value?: string | null) => {
    const text = value && dicts.listOf(name) ? $getDictByValue(String(value), list.value).label : ''
    return text === String(value) && isBareCode(text) ? '' : text
  }
  /** The list. When it isn't there yet it is asked for again, and may be empty without a network. */
  async function choices() {
    if (!list.value.length) await dicts.load(name, group).catch(() => {})
    return list.value
  }
  /** Lets the user choose an entry; nothing when the user closes the sheet, or has left the page before there is one. */
  async function pick(title: string, ask: Chooser = actionSheet) {
    const items = await choices()
    if (!items.length) throw new UserError(NO_ANSWER)
    if (page && !page.visible) return undefined
    return ask(items, title, { textOf: ({ label }) => label })
  }
  return { list, /** The list is there, perhaps without entries. */ known: computed(() => !!dicts.listOf(name)), label, choices, pick }
}
