import { expect, test } from 'vitest'
import { createSSRApp } from 'vue'
import { renderToString } from 'vue/server-renderer'
import { loading, $simpleToast } from './notices'
import Notices from './Notices.vue'

test('while something is sent, nothing below can be tapped, also under a toast', async () => {
  const done = loading('请稍候')
  $simpleToast('处方已同步')
  const shown = await renderToString(createSSRApp(Notices))
  expect(shown).toContain('处方已同步')
  expect(shown).not.toContain('请稍候')
  expect(shown).toMatch(/class="mask loading"/)
  done()
})
