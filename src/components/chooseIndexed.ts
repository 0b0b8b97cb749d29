import { showAbove } from '@/platform/above'
import IndexedChoice from './IndexedChoice.vue'

/** Offers a long list; answers the index of the choice, or nothing when the user closed it. */
export const chooseIndexed = (items: string[], title = '请选择', chosen?: string) =>
  new Promise<number | undefined>(resolve => {
    const close = showAbove(IndexedChoice, {
      items,
      title,
      chosen,
      onAnswer(index?: number) {
        close()
        resolve(index)
      },
    })
  })
