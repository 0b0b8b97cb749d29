import { defineStore } from 'pinia'
import { computed, watch } from 'vue'
import { now } from '@/common/clock'
import { textsIn } from '@/common/textsIn'
import { useDraft } from '@/platform/page'

/** How long nobody may look at something unsent, in ms, before it is forgotten. */
const KEPT_FOR = 7 * 24 * 60 * 60_000

interface Draft {
  writtenAt: number
  parts: Record<string, unknown>
}

const useDrafts = defineStore('drafts', {
  of: 'person',
  kept: true,
  state: () => ({ records: {} as Record<string, Draft> }),
  actions: {
    write(record: string, part: string, text: unknown) {
      const time = now().getTime()
      for (const [key, { writtenAt }] of Object.entries(this.records)) if (time - writtenAt > KEPT_FOR) delete this.records[key]
      const { parts } = this.records[record] ?? {}
      this.records[record] = { writtenAt: time, parts: { ...parts, [part]: text } }
    },
  },
})

/** What is written about one person while another is chosen in its place: it waits for them, also after that page has gone. */
export function useAside<T>(place: string) {
  const drafts = useDrafts()
  const recordOf = (who: string) => `${place} ${who}`
  return {
    put: (who: string, sheet: T) => drafts.write(recordOf(who), 'sheet', sheet),
    take(who: string) {
      const waiting = drafts.records[recordOf(who)]?.parts.sheet as T | undefined
      delete drafts.records[recordOf(who)]
      return waiting
    },
  }
}

/**
 * What the user writes about a record, such as the prescription of a consultation. It stays when its page is left, until it is
 * sent, and goes with the account. `draft` is used like a page's own, see useDraft; `end` forgets all of it.
 */
export function useRecordDraft(record: string) {
  const drafts = useDrafts()
  let ended = false
  const keep = (name: string, written: unknown) => ended || drafts.write(record, name, written)

  return {
    /** For what comes in after the page may have gone, which keeps nothing by itself any more. */
    keep,
    draft<T>(name: string, initial: T) {
      // A page may show several records, one after the other.
      const draft = useDraft(`${record} ${name}`, (drafts.records[record]?.parts[name] ?? initial) as T)
      watch(draft, written => keep(name, written), { deep: true })
      return draft
    },
    end() {
      ended = true
      delete drafts.records[record]
    },
  }
}

/** Records are named by what is drafted and whom or what it is about, with spaces between. */
const isAbout = (record: string, subject: string) => record.split(' ').includes(subject)

/** What is drafted, by how the names of its records begin. */
const names = {
  填写病历: '病历',
  开具用药建议: '用药建议',
  开具检查: '检查单',
  开具检验: '检验单',
  presc: '处方',
  'stocking order': '备货单',
  delivery: '配送单',
  'trace codes': '追溯码',
  问诊: '问诊申请',
  message: '消息',
}

const nameOf = (record: string) => Object.entries(names).find(([begin]) => record.startsWith(begin))?.[1] ?? '其他内容'

/** What the user has written and not sent, by its name: all of it, or what is about one record. */
export function unsentNames(about?: string) {
  const written = Object.entries(useDrafts().records).filter(([record, { parts }]) => (!about || isAbout(record, about)) && textsIn(parts).length)
  return [...new Set(written.map(([record]) => nameOf(record)))]
}

const messageTo = (receiver: string, subject = '') => `message ${receiver} ${subject}`.trim()
/**
 * What the user is typing to somebody, about one subject at a time: for another it waits. What was typed before there was any goes
 * along to the first.
 */
export function useTyped(receiver: string, subject: () => string | undefined) {
  const drafts = useDrafts()
  const recordOf = (about?: string) => messageTo(receiver, about)
  const typedOn = (about?: string) => (drafts.records[recordOf(about)]?.parts.text ?? '') as string
  const text = computed({
    get: () => typedOn(subject()),
    set: typed => drafts.write(recordOf(subject()), 'text', typed),
  })
  watch(
    subject,
    (now, former) => {
      if (former || !now || !typedOn()) return
      text.value ||= typedOn()
      delete drafts.records[recordOf()]
    },
    { immediate: true },
  )
  return text
}

/** Nobody can send it any more. */
export const dropTyped = (receiver: string, subject: string) => void delete useDrafts().records[messageTo(receiver, subject)]

/** Something is over, wherever it ended, and so is all that was being written about it, or what of it can't go out any more. */
export function dropDrafts(subject: string, isLost: (name: string) => boolean = () => true) {
  const { records } = useDrafts()
  for (const record of Object.keys(records)) if (isAbout(record, subject) && isLost(nameOf(record))) delete records[record]
}
