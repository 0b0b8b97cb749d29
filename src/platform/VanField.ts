import { Field } from 'vant'

// The control would keep to its limit in silence, and in the middle of a word. Without knowing of it, it leaves the attribute on its
// frame, where fields.ts finds it.
const { maxlength: _, ...props } = Field.props

export default { ...Field, props }
