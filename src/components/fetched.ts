import { defineAsyncComponent, h, type Component } from 'vue'
import { loadPatiently } from '@/platform/load'
import SkeletonBlock from './SkeletonBlock.vue'

/** A component that is fetched when it is first shown. Until then its grey shape holds the place, if it has one. */
export function fetched<C extends Component>(part: () => Promise<C | { default: C }>, shape?: InstanceType<typeof SkeletonBlock>['$props']) {
  const loadingComponent = shape && Object.assign(() => h(SkeletonBlock, shape), { inheritAttrs: false })
  return defineAsyncComponent<C>({ loader: () => loadPatiently(part), loadingComponent, delay: 0 })
}
