import { hasInjectionContext, inject, onMounted, onUnmounted, ref, watch, type InjectionKey, type Ref, type WatchSource } from 'vue'
import type { Query } from './address'
import { onWake } from './network'
import type { Address, Asked, ResultOf, TitleButton } from './pages'
import { addLayer, backTo, closePage, currentPage, open, openAndWait, pagesBelow, replace, uncover, type Page, type PageHooks } from './stack'

export const pageKey: InjectionKey<Page> = Symbol('page')

const thisPage = () => {
  const page = inject(pageKey)
  if (!page) throw new Error('Only a component of a page can listen to the page')
  return page
}

/**
 * What a page does, to itself alone: when the user has gone on by the time an answer comes, nothing of the user's closes or
 * gives way.
 */
const handleOf = (page: Page) => ({
  path: page.path,
  query: page.query,
  get visible() {
    return page.visible
  },
  get closed() {
    return page.closed
  },
  /** The pages below, the nearest first. */
  get below() {
    return pagesBelow(page)
  },
  setTitle: (title: string) => void (page.title = title),
  /** Stands below the title. */
  setNote: (note: string) => void (page.note = note),
  setButtons: (buttons: TitleButton[]) => void (page.buttons = buttons),
  /** Opens a page above this one, unless the user has gone on. */
  open: <To extends Address>(to: To, ...[query]: Asked<To>) => handled(page.visible ? open(to, query) : undefined),
  /** Opens a page in the place of this one. */
  replace: <To extends Address>(to: To, ...[query]: Asked<To>) => handled(replace(page, to, query)),
  /** Closes this page, and so many below it. */
  close: (below?: number) => closePage(page, below),
  /** Goes back to the nearest page of that path that fits; false when none lies below. */
  backTo: (to: Address, fits: (query: Query) => boolean = () => true) => backTo(page, ({ path, query }) => `/${path}` === to && fits(query)),
  /** Leads the user back to this page from whatever was opened above it. */
  uncover: () => uncover(page),
})
export type OwnPage = ReturnType<typeof handleOf>

async function handled(opened: Promise<Page | undefined> | undefined): Promise<OwnPage | undefined> {
  const page = await opened
  return page && handleOf(page)
}

/** The page that holds this component. */
export const usePage = () => handleOf(thisPage())

/** For what a tap begins outside of a page's component: answers whether the user is still where the tap was. */
export function whileHere() {
  const page = currentPage()
  return () => currentPage() === page
}

/** Opens a page that hands something back; nothing when the user leaves it without a choice. */
export const openForResult = <To extends Address>(to: To, ...[query]: Asked<To>) => openAndWait(to, query) as Promise<ResultOf<To> | undefined>

/**
 * Something that the user chooses for this page on another: answers how to ask for it. `take` gets the choice, also when the app
 * was started anew meanwhile.
 */
export function useChoice<To extends Address>(to: To, take: (chosen: ResultOf<To>) => unknown) {
  const { answers = {} } = thisPage().query as { answers?: Record<string, unknown> }
  if (Object.hasOwn(answers, to)) {
    const chosen = answers[to] as ResultOf<To>
    delete answers[to]
    onMounted(() => take(chosen))
  }
  return async (...query: Asked<To>) => {
    const chosen = await openForResult(to, ...query)
    if (chosen !== undefined) await take(chosen)
  }
}

const draftsOf = ({ query }: Page) => ((query as { drafts?: Record<string, unknown> }).drafts ??= {})

/** Answers how to forget a draft, such as that of a sheet which the user has closed. */
export function useForgetting(name: string) {
  const drafts = draftsOf(thisPage())
  return () => void delete drafts[name]
}

/**
 * What the user writes on this page. It travels with the page's query: a reload, a new version or a log-in in between loses
 * nothing of it.
 */
export function useDraft<T>(name: string, initial: T) {
  const drafts = draftsOf(thisPage())
  const draft = ref(drafts[name] ?? initial) as Ref<T>
  watch(draft, written => void (drafts[name] = written), { deep: true })
  return draft
}

function listen<K extends keyof PageHooks>(kind: K, hook: Parameters<PageHooks[K]['add']>[0]) {
  const page = thisPage()
  const hooks = page.hooks[kind] as Set<unknown>
  hooks.add(hook)
  onUnmounted(() => hooks.delete(hook))
  return page
}

/** Whether the user has this component's page before them; never once it has gone. */
export function useSeen() {
  const page = hasInjectionContext() ? inject(pageKey, undefined) : undefined
  let isGone = false
  if (page) onUnmounted(() => (isGone = true))
  return () => !!page?.visible && !isGone
}

/** Runs when the page is first seen and each time the user comes back to it. */
export function onShow(hook: () => void) {
  const page = listen('show', hook)
  onMounted(() => page.visible && hook())
}

/** Runs when the user comes back to the app and sees this page, perhaps on another day. */
export function onReturn(hook: () => unknown) {
  const page = thisPage()
  onUnmounted(onWake(() => page.visible && hook()))
}

export const onHide = (hook: () => void) => void listen('hide', hook)

/** Lets the user pull the page down; the mark stays until the promise settles. */
export const onPullDown = (hook: () => unknown) => void listen('pullDown', hook)
export const onPageScroll = (hook: (top: number) => void) => void listen('scroll', hook)
export const onTitleButton = (hook: (index: number) => void) => void listen('button', hook)

/**
 * The user's own back step (key, gesture, arrow), never one that the app makes. Answer `false`, now or later, to stay.
 */
export const onUserBack = (hook: () => unknown) => void listen('back', hook)
/** The same for a question, which comes before whatever else the step does. */
export const beforeUserBack = (hook: () => unknown) => void listen('leave', hook)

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
