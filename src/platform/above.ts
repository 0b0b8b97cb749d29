import { createApp, h, type Component } from 'vue'

/** Shows a component above all pages; answers how to take it away. */
export function showAbove(component: Component, props: Record<string, unknown>) {
  const host = document.body.appendChild(document.createElement('div'))
  const app = createApp({ render: () => h(component, props) })
  app.mount(host)
  return () => {
    app.unmount()
    host.remove()
  }
}
