import { defineAsyncComponent, h, type Component } from 'vue'
import { loadPatiently } from '@/platform/load'
import { nextPiece } from '@/platform/pieces'
import SkeletonBlock from './SkeletonBlock.vue'

/** A component that is fetched when it is first shown. Until then its grey shape holds the place, if it has one. */
export function fetched<C extends Component>(part: () => Promise<C | { default: C }>, shape?: InstanceType<typeof SkeletonBlock>['$props']) {
  const loadingComponent = shape && Object.assign(() => h(SkeletonBlock, shape), { inheritAttrs: false })
  async function loader() {
    const loaded = await loadPatiently(part)
    // Several often lie in one file, and arrive together.
    await nextPiece()
    return loaded
  }
  return defineAsyncComponent<C>({ loader, loadingComponent, delay: 0 })
}
