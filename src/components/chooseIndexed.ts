import { showAbove } from '@/platform/above'
import IndexedChoice from './IndexedChoice.vue'

/** Offers a long list; answers the chosen record, or nothing when the user closed it. `chosen` is what was chosen before. */
export const chooseIndexed = <Item>(items: readonly Item[], title = '请选择', { textOf, chosen }: { textOf: (item: Item) => string; chosen?: string }) =>
  new Promise<Item | undefined>(resolve => {
    const answer = (text?: string) => resolve(items.find(item => textOf(item) === text))
    const close = showAbove(
      IndexedChoice,
      {
        items: items.map(textOf),
        title,
        chosen,
        onAnswer(text?: string) {
          answer(text)
          close()
        },
      },
      answer,
    )
  })
