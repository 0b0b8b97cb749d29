import { defineAsyncComponent, h, type Component } from 'vue'
import SkeletonBlock from './SkeletonBlock.vue'

/** After how many ms a component that couldn't be had is asked for again. */
const AGAIN = 3000

/** A component that is fetched when it is first shown. Until then its grey shape holds the place, also on a dead network. */
export function fetched(loader: () => Promise<Component>, shape: InstanceType<typeof SkeletonBlock>['$props'] = {}) {
  const loadingComponent = Object.assign(() => h(SkeletonBlock, shape), { inheritAttrs: false })
  return defineAsyncComponent({ loader, loadingComponent, delay: 0, onError: (_, retry) => void setTimeout(retry, AGAIN) })
}
