import { Field } from 'vant'
import { getCurrentInstance, onMounted } from 'vue'

// The control would keep to its limit in silence, and in the middle of a word. Without knowing of it, it leaves the attribute on its
// frame, where fields.ts finds it.
const { maxlength: _, ...props } = Field.props
type Given = Parameters<NonNullable<typeof Field.setup>>[0]
type Context = Parameters<NonNullable<typeof Field.setup>>[1]

/** A name that isn't shown would stay on the frame as well, where nobody reads it out. */
function nameField({ attrs }: Context) {
  const instance = getCurrentInstance()!
  onMounted(() => {
    const frame = instance.vnode.el as HTMLElement
    if (!attrs['aria-label']) return
    frame.removeAttribute('aria-label')
    frame.querySelector('input, textarea')?.setAttribute('aria-label', String(attrs['aria-label']))
  })
}

export default {
  ...Field,
  props,
  setup(given: Given, context: Context) {
    nameField(context)
    return Field.setup!(given, context)
  },
}
