import { createApp, h, type Component } from 'vue'
import { currentPage } from './stack'

/** Shows a component above all pages, as long as the page that is seen now is there; answers how to take it away before. `onGone` hears of either. */
export function showAbove(component: Component, props: Record<string, unknown>, onGone = () => {}) {
  const life = currentPage()?.life.signal
  const host = document.body.appendChild(document.createElement('div'))
  const app = createApp({ render: () => h(component, props) })
  app.mount(host)
  function take() {
    if (!host.isConnected) return
    app.unmount()
    host.remove()
    onGone()
  }
  life?.addEventListener('abort', take)
  return take
}
