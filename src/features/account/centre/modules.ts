import { h, type Component } from 'vue'
import Banner from '@/features/home/modules/Banner.vue'
import RecommendedPictures from './RecommendedPictures.vue'
import ReminderCards from './ReminderCards.vue'
import ServiceEntries from './ServiceEntries.vue'

/** A module's component with something more to go by. */
const withProps =
  (component: Component, more: object): Component =>
  props =>
    h(component, { ...props, ...more })

/** Which component shows a module of the member centre, by its viewKey. */
export const centreModules: Record<string, Component> = {
  NORMAL_CENTER_HEAD: ServiceEntries,
  NORMAL_CENTER_BANNER: withProps(Banner, { autoplay: 0 }),
  NORMAL_CENTER_TOOLS: withProps(ServiceEntries, { title: '工具与服务' }),
  NORMAL_CENTER_CARDS: ReminderCards,
  NORMAL_CENTER_RECMEND: RecommendedPictures,
}
