import { onErrorCaptured } from 'vue'

/** Vue's words for it, and its numbers in the built app. */
const isDrawing = (info: string) => /^(setup function|render function|component update)$|#runtime-(0|1|15)$/.test(info)

/** Hears when something of this component's content can't be drawn: its place stays empty then. What fails at a tap goes on to others. */
export const onDrawingFailed = (hook: (error: unknown) => unknown) =>
  onErrorCaptured((error, _, info) => {
    if (!isDrawing(info)) return
    console.error(error)
    hook(error)
    return false
  })
