import { onMounted, watchEffect, type ComponentPublicInstance, type Ref } from 'vue'
import { $simpleToast } from '@/platform/notices'

/** While a field objects to what is written in it, no form goes out; see `passes`. */
export function useObjection(field: Ref<ComponentPublicInstance | HTMLInputElement | null>, objection: () => string) {
  onMounted(() => {
    const input: HTMLInputElement = field.value instanceof HTMLInputElement ? field.value : field.value!.$el.querySelector('input')
    watchEffect(() => input.setCustomValidity(objection()))
    input.addEventListener('invalid', event => {
      event.preventDefault()
      $simpleToast(objection())
      input.focus()
    })
  })
}
