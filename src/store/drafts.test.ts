/*
 * Each opening gets a new app and page object but the same pinia, so a text written on one page
 * has to reach the next through the drafts store.
 */
import { expect, test } from 'vitest'
import { createApp, nextTick } from 'vue'
import { pageKey } from '@/platform/page'
import type { Page } from '@/platform/stack'
import { emptyRole, forgetPerson, pinia } from '.'
import { useRecordDraft } from './drafts'

/** Opens a page that writes about a record. */
const open = (record: string) =>
  createApp({})
    .use(pinia)
    .provide(pageKey, { query: {} } as Page)
    .runWithContext(() => {
      const { draft, end } = useRecordDraft(record)
      return { texts: draft('texts', { diagnosisName: '' }), end }
    })

test('what is written about a record is there again on its next page, until it is sent or somebody else takes the phone', async () => {
  open('t1').texts.value.diagnosisName = '感冒'
  // Replaces the whole value, where t1 changed a single field: the deep watch has to catch both,
  // and it writes to the store only once the tick has passed.
  open('t2').texts.value = { diagnosisName: '糖尿病' }
  await nextTick()
  expect([open('t1'), open('t2'), open('t3')].map(({ texts }) => texts.value.diagnosisName)).toEqual(['感冒', '糖尿病', ''])
  // `end` deletes by record name, so a page that wrote nothing itself can clear t1 and leave t2
  // alone.
  open('t1').end()
  expect(open('t1').texts.value.diagnosisName).toBe('')
  // Who only has to sign in again writes on.
  emptyRole()
  expect(open('t2').texts.value.diagnosisName).toBe('糖尿病')
  forgetPerson()
  expect(open('t2').texts.value.diagnosisName).toBe('')
})
