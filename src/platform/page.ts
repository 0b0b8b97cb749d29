import { inject, onMounted, onUnmounted, watch, type InjectionKey, type WatchSource } from 'vue'
import type { TitleButton } from './pages'
import { addLayer, closePage, type Page, type PageHooks } from './stack'

export const pageKey: InjectionKey<Page> = Symbol('page')

const thisPage = () => {
  const page = inject(pageKey)
  if (!page) throw new Error('Only a component of a page can listen to the page')
  return page
}

/** The page that holds this component. */
export function usePage() {
  const page = thisPage()
  return {
    path: page.path,
    query: page.query,
    get visible() {
      return page.visible
    },
    get closed() {
      return page.closed
    },
    setTitle: (title: string) => void (page.title = title),
    setButtons: (buttons: TitleButton[]) => void (page.buttons = buttons),
    /** Closes this page, wherever it stands in the stack. */
    close: () => closePage(page),
    /** Hands a value to the page that opened this one as a picker, and closes it. */
    finish(value: unknown) {
      page.result = value
      return closePage(page)
    },
  }
}

function listen<K extends keyof PageHooks>(kind: K, hook: Parameters<PageHooks[K]['add']>[0]) {
  const page = thisPage()
  const hooks = page.hooks[kind] as Set<unknown>
  hooks.add(hook)
  onUnmounted(() => hooks.delete(hook))
  return page
}

/** Runs when the page is first seen and each time the user comes back to it. */
export function onShow(hook: () => void) {
  const page = listen('show', hook)
  onMounted(() => page.visible && hook())
}

export const onHide = (hook: () => void) => void listen('hide', hook)
export const onClose = (hook: () => void) => void listen('close', hook)

/** Runs when the page's end comes nearer than `distance` px. */
export const onPageEnd = (hook: () => void, distance = 50) => void (listen('end', hook).endDistance = distance)

/** Lets the user pull the page down; the mark stays until the promise settles. */
export const onPullDown = (hook: () => unknown) => void listen('pullDown', hook)
export const onPageScroll = (hook: (top: number) => void) => void listen('scroll', hook)
export const onTitleButton = (hook: (index: number) => void) => void listen('button', hook)
export const onTitleSearch = (hook: (text: string, confirmed: boolean) => void) => void listen('search', hook)

/**
 * The user's own back step (key, gesture, arrow), never one that the app makes. Answer `false`, now or later, to stay.
 */
export const onUserBack = (hook: () => unknown) => void listen('back', hook)

/** While `open` is true the user's back step calls `close` instead of leaving the page. */
export function useLayer(open: WatchSource<boolean>, close: () => void) {
  const page = inject(pageKey, undefined)
  let remove: (() => void) | undefined
  const stop = () => {
    remove?.()
    remove = undefined
  }
  watch(
    open,
    shown => {
      stop()
      if (shown) remove = addLayer(close, page)
    },
    { immediate: true },
  )
  onUnmounted(stop)
}
