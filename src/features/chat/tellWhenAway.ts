import { watch, type Ref } from 'vue'
import { localNotice } from '@/platform/device'
import type { ShownMessage } from './messages'

/** Who has a consultation open while the app lies in the background finds among the phone's notices that the other side has written. */
export const tellWhenAway = (messages: Ref<ShownMessage[]>) =>
  watch(
    () => messages.value.at(-1),
    (newest, former) => document.hidden && former && newest && !newest.own && newest.key !== former.key && void localNotice('您有一条新消息'),
  )
