/*
 * Checks what loading masks, toasts, questions and sheets do when something else happens
 * meanwhile. Questions are opened first and awaited only after they were taken away or answered,
 * so that the tests see what their callers get. All tests share one `notices`, and the last reads
 * `sheets[0]`, so no earlier sheet may stay open.
 */
import { expect, test } from 'vitest'
import { createSSRApp, ref } from 'vue'
import { renderToString } from 'vue/server-renderer'
import { actionSheet, alert, dropQuestions, loading, notices, questionsOf, $simpleToast } from './notices'
import Notices from './Notices.vue'

test('while something is sent, nothing below can be tapped, also under a toast', async () => {
  const done = loading('请稍候')
  $simpleToast('处方已同步')
  const shown = await renderToString(createSSRApp(Notices))
  expect(shown).toContain('处方已同步')
  // The toast's text takes the place of the loading text, but the mask stays.
  expect(shown).not.toContain('请稍候')
  expect(shown).toMatch(/class="mask loading"/)
  done()
})

test('questions go with the page that asks them, and it asks nothing once it has gone', async () => {
  const life = new AbortController()
  const { confirm, actionSheet } = questionsOf(() => life.signal)
  const open = [confirm('确认结束问诊吗'), actionSheet(['返回工作台'])]
  life.abort()
  // The last `confirm` is asked after the abort and must still be answered, with false.
  expect(await Promise.all([...open, confirm('网络连接错误')])).toEqual([false, undefined, false])
  expect([...notices.modals, ...notices.sheets]).toEqual([])
})

test('a question goes with what it is about, and all go with their user', async () => {
  const state = ref('处方还在审核中')
  const isOver = () => state.value !== '处方还在审核中'
  const open = actionSheet(['取消问诊，处方作废'], state.value, { isOver })
  state.value = '药师审核未通过'
  // The first sheet closes when the state changes, the second is over before it opens.
  expect([await open, await actionSheet(['取消问诊，处方作废'], '', { isOver })]).toEqual([undefined, undefined])
  const told = alert('王秀兰的处方已通过审核')
  dropQuestions()
  expect(await told).toBe('closed')
})

test('a sheet answers what it showed, also when its list has changed meanwhile', async () => {
  const orders = [{ name: '王小明' }, { name: '王秀兰' }]
  const choice = actionSheet(orders, '切换咨询', { textOf: ({ name }) => name })
  orders.unshift({ name: '刘德海' })
  notices.sheets[0].answer(0)
  expect(await choice).toEqual({ name: '王小明' })
})
