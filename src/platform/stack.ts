import { markRaw, reactive, shallowReactive, type Component } from 'vue'
import { parseAddress, type Query } from './address'
import { followHistory } from './history'
import { load, loadPatiently } from './load'
import { $simpleToast } from './notices'
import { askedBy } from './opener'
import type { PageOptions, TitleButton } from './pages'
import { leaveWords, SHAPES } from './storage'

type Hook<A extends unknown[] = [], R = void> = (...args: A) => R

/** What a page's components listen to; see page.ts for the composables that fill these. */
export interface PageHooks {
  show: Set<Hook>
  hide: Set<Hook>
  pullDown: Set<Hook<[], unknown>>
  scroll: Set<Hook<[top: number]>>
  button: Set<Hook<[index: number]>>
  /** Asked before anything of `back` happens. */
  leave: Set<Hook<[], unknown>>
  back: Set<Hook<[], unknown>>
}

export interface Page {
  readonly id: number
  readonly path: string
  readonly query: Query
  readonly options: PageOptions
  readonly hooks: PageHooks
  /** Absent until the page is shown: after a reload the covered pages wait for their turn. */
  screen?: Component
  title: string
  /** Below the title. */
  note?: string
  buttons: TitleButton[]
  visible: boolean
  closed: boolean
  /** Ends with the page. */
  readonly life: AbortController
  result?: unknown
  settle?: (result: unknown) => void
}

export interface TabItem {
  pagePath: string
  text: string
  icon: string
  selectedIcon: string
  badge?: string
}

export interface PageSource {
  /** The options of a page, or nothing for a path that no table holds. */
  find: (path: string) => Promise<PageOptions | undefined>
  /** May lead an opening elsewhere, for example to the login page. */
  redirect?: (path: string, query: Query, options: PageOptions) => { address: string; query?: Query } | undefined
  /** Who is signed in, in which role; empty for a stranger. */
  owner: () => string
}

export const tabs = reactive<{
  items: TabItem[]
  current: number
  /** The tab that was tapped, while its page is still on the way. */
  next?: number
}>({ items: [], current: 0 })
/** The tab pages that have been shown, by path. */
const roots = shallowReactive(new Map<string, Page>())
/** The pages above the tab bar, the newest last. */
const stack = shallowReactive<Page[]>([])
/** Panels and dialogs that the user's back step closes before it leaves their page. Those of no page lie above all. */
const layers: { dismiss: () => void; page?: Page }[] = []
export const opening = reactive({ busy: false })

let source: PageSource
/** Whose the open pages are. */
let owner = ''
let nextId = 1

const rootPath = () => tabs.items[tabs.current]?.pagePath ?? ''
export const currentPage = (): Page | undefined => stack.at(-1) ?? roots.get(rootPath())
export const openPages = () => [...roots.values(), ...stack]
/** What lies below a page, the nearest first. */
export function pagesBelow(page: Page) {
  const at = stack.indexOf(page)
  const root = roots.get(rootPath())
  return at < 0 ? [] : [...stack.slice(0, at).reverse(), ...(root ? [root] : [])]
}
/** No page lies above the tab bar and its marks. */
export const areTabsSeen = () => !stack.length
export const isRoot = (page: Page) => roots.get(page.path) === page

// --- one step at a time -----------------------------------------------------------------------------

let last: Promise<unknown> = Promise.resolve()
const waiting = new Map<string, Promise<unknown>>()

/** Runs the steps in the order in which they were asked for. A step asked for twice while it waits runs once. */
function inTurn<T>(key: string, step: () => Promise<T> | T): Promise<T> {
  const running = waiting.get(key)
  if (running) return running as Promise<T>
  const result = last.then(step).finally(() => waiting.delete(key))
  waiting.set(key, result)
  last = result.catch(() => {})
  return result
}

/** Ends an opening that still loads, since the user went back meanwhile. */
let cancelled = 0

// --- pages ------------------------------------------------------------------------------------------

function createPage(path: string, query: Query, options: PageOptions): Page {
  return shallowReactive({
    id: nextId++,
    path,
    query,
    options,
    hooks: { show: new Set(), hide: new Set(), pullDown: new Set(), scroll: new Set(), button: new Set(), leave: new Set(), back: new Set() },
    title: options.title ?? '',
    buttons: options.buttons ?? [],
    visible: false,
    closed: false,
    life: new AbortController(),
  } as Page)
}

type Loading = typeof load | typeof loadPatiently

/** Answers whether the page has its screen now. */
async function loadScreen(page: Page, loading: Loading = load) {
  const loaded = page.screen ? undefined : await loading(page.options.screen)
  if (loaded) page.screen = markRaw(loaded.default)
  return !!page.screen
}

/** Loads a page without showing it. Without a screen to show the user hears of it and nothing changes. */
async function prepare(address: string, given: object = {}, loading: Loading = load): Promise<Page | undefined> {
  let query: Query = { ...given }
  const started = cancelled
  const slow = setTimeout(() => (opening.busy = true), 200)
  try {
    let target = parseAddress(address, currentPage()?.path)
    const find = (path: string) => loading(() => source.find(path))
    let options = await find(target.path)
    if (!options) return undefined
    const elsewhere = source.redirect?.(target.path, { ...askedBy(target, options), ...query }, options)
    if (elsewhere) {
      target = parseAddress(elsewhere.address)
      query = elsewhere.query ?? {}
      options = await find(target.path)
      if (!options) return undefined
    }
    if (options.needs?.some(name => !query[name])) {
      $simpleToast('此页面不能直接打开，请从上一步进入')
      return undefined
    }
    const page = createPage(target.path, { ...askedBy(target, options), ...query }, options)
    return (await loadScreen(page, loading)) && started === cancelled ? page : undefined
  } finally {
    clearTimeout(slow)
    opening.busy = false
  }
}

function close(page: Page) {
  page.visible = false
  page.closed = true
  page.life.abort()
  page.settle?.(page.result)
}

/** Tells the pages which of them is seen now, and lets the browser's history follow. */
function settle() {
  const top = currentPage()
  for (const page of openPages()) {
    if (page === top || !page.visible) continue
    page.visible = false
    page.hooks.hide.forEach(hook => hook())
  }
  if (top && !top.visible) {
    top.visible = true
    if (top.screen) top.hooks.show.forEach(hook => hook())
    else void loadScreen(top, loadPatiently)
  }
  if (!top && tabs.items.length) void inTurn(`tab ${tabs.current}`, async () => (await loadTab(tabs.current, {}, loadPatiently)) && settle())
  history.follow()
  remember()
}

// --- moving -----------------------------------------------------------------------------------------

const isTab = (address: string) => {
  const { path } = parseAddress(address, currentPage()?.path)
  return tabs.items.some(({ pagePath }) => pagePath === path)
}

const keyOf = (kind: string, address: string) => `${kind} ${address} ${stack.length}`

/** Opens a page above the others; a page of the tab bar is shown in its place there. Two taps on one page open what was tapped first. */
export async function open(address: string, query?: object): Promise<Page | undefined> {
  if (isTab(address)) {
    await switchTab(address)
    return currentPage()
  }
  const from = currentPage()
  const depth = stack.length
  return inTurn(keyOf('open', address), async () => {
    const isCovered = stack.length > depth && from === (stack[depth - 1] ?? roots.get(rootPath()))
    const page = isCovered ? undefined : await prepare(address, query)
    if (!page) return undefined
    stack.push(page)
    settle()
    return page
  })
}

/** Opens a page in the place of this one, wherever it stands. A closed page has no place any more; a tab's keeps its own, below the new page. */
export const replace = (page: Page, address: string, query?: object): Promise<Page | undefined> =>
  inTurn(`replace ${page.id}`, async () => {
    const isGone = () => page.closed || (isRoot(page) && !page.visible)
    const next = isGone() ? undefined : await prepare(address, query)
    if (!next || isGone()) return undefined
    const at = stack.indexOf(page)
    stack.splice(at < 0 ? stack.length : at, at < 0 ? 0 : 1, next)
    if (at >= 0) close(page)
    settle()
    return next
  })

/** Opens a page and waits for what it hands back. */
export async function openAndWait(address: string, query?: object): Promise<unknown> {
  const page = await open(address, query)
  return page && new Promise(resolve => (page.settle = resolve))
}

/** Closes a page that hands something back. After a reload nobody waits for it: whoever asked is built anew below, and finds it there. */
export function finishPage(page: Page, result: unknown) {
  page.result = result
  const [opener] = pagesBelow(page)
  if (opener && !opener.screen) opener.query.answers = { ...(opener.query.answers as object), [`/${page.path}`]: result }
  return closePage(page)
}

/** Closes this page and so many below it; what was opened above it stays. */
export const closePage = (page: Page, below = 0) =>
  inTurn(`close ${page.id}`, () => {
    const at = stack.indexOf(page)
    if (at >= 0) leave(Math.max(0, at - below), at)
  })

/** Goes from this page back to the nearest one below it that fits; false when there is none. */
export const backTo = (page: Page, fits: (below: Page) => boolean) =>
  inTurn(`back from ${page.id}`, () => {
    const at = stack.indexOf(page)
    const target = stack.findLastIndex((below, index) => index < at && fits(below))
    const root = roots.get(rootPath())
    if (at < 0 || (target < 0 && !(root && fits(root)))) return false
    leave(target + 1, at)
    return true
  })

/** Leads the user back to a page that others cover, unless somebody is writing there and stays. */
export async function uncover(page: Page) {
  if (!(await mayLeave(stack.slice(stack.indexOf(page) + 1)))) return
  const top = currentPage()
  if (top && top !== page) await backTo(top, below => below === page)
}

/** Closes the pages from one to another. */
function leave(first: number, last: number) {
  const left = stack.splice(first, last - first + 1)
  left.reverse().forEach(close)
  settle()
}

/** Makes a tab's page ready, below whatever lies above the tab bar; answers whether it could be loaded. */
async function loadTab(index: number, query?: Query, loading?: Loading) {
  const { pagePath } = tabs.items[index]
  const root = roots.get(pagePath) ?? (await prepare(`/${pagePath}`, query, loading))
  if (root) roots.set(pagePath, root)
  return !!root
}

/** Fetches what the tabs' pages are made of, so that each opens at its first tap. */
export async function fetchTabs() {
  for (const { pagePath } of tabs.items) {
    const options = await loadPatiently(() => source.find(pagePath))
    if (options) await loadPatiently(options.screen)
  }
}

/** Shows a tab page and closes all pages above the tab bar, unless somebody is writing there and stays. */
export async function switchTab(address: string) {
  if (await mayLeave(stack)) await showTab(address)
}

/** A page that is no tab opens above the first tab. */
function showTab(address: string): Promise<void> {
  return inTurn(`tab ${address}`, async () => {
    const { path, query } = parseAddress(address, currentPage()?.path)
    const tab = tabs.items.findIndex(item => item.pagePath === path)
    const above = tab < 0 ? await prepare(address) : undefined
    const index = (tabs.next = Math.max(0, tab))
    const loaded = await loadTab(index, tab < 0 ? {} : query)
    tabs.next = undefined
    if (!loaded) return
    tabs.current = index
    const left = stack.splice(0)
    if (above) stack.push(above)
    left.reverse().forEach(close)
    settle()
  })
}

/** Closes the tab pages, also below others. Each is built anew when it is next seen. */
export const closeTabs = () =>
  inTurn('close tabs', () => {
    const left = [...roots.values()]
    roots.clear()
    left.forEach(close)
  })

/** Starts over with these tabs: every open page is closed, so nothing of the former user stays on the screen. */
export function setTabs(items: TabItem[]): Promise<void> {
  inTurn('tabs', () => {
    const left = [...stack.splice(0).reverse(), ...roots.values()]
    roots.clear()
    Object.assign(tabs, { items, current: 0 })
    owner = source.owner()
    left.forEach(close)
  })
  return showTab(`/${items[0].pagePath}`)
}

/** Rewrites a tab item; its old page is closed when the item leads elsewhere now. */
function setTabItem(index: number, change: Partial<TabItem>) {
  const item = tabs.items[index]
  if (!item) return
  const former = item.pagePath
  Object.assign(item, change)
  if (former === item.pagePath) return
  const page = roots.get(former)
  roots.delete(former)
  if (page) close(page)
  if (index === tabs.current) void inTurn(`tab ${index}`, async () => (await loadTab(index)) && settle())
}

export const setTabBadge = (index: number, badge?: string) => setTabItem(index, { badge })

// --- the user's own back step -----------------------------------------------------------------------

/** Keeps a panel or dialog on the way of the user's back step; answers how to take it off again. */
export function addLayer(dismiss: () => void, page?: Page) {
  const layer = { dismiss, page }
  layers.push(layer)
  history.follow()
  return () => {
    const at = layers.indexOf(layer)
    if (at >= 0) layers.splice(at, 1)
    history.follow()
  }
}

let asking = false

/** The back key, gesture or arrow. The page may answer `false` to stay, also after a while. */
export async function userBack() {
  const page = currentPage()
  const layer = layers.findLast(({ page: owner }) => !owner || owner === page)
  if (opening.busy && page) {
    cancelled++
  } else if (layer) {
    layer.dismiss()
  } else if (!asking) {
    asking = true
    try {
      if (page && (await agree([...page.hooks.leave, ...[...page.hooks.back].reverse()])) && page === currentPage()) await closePage(page)
    } finally {
      asking = false
    }
  }
  history.follow()
}

/** Asks whoever is writing on one of these pages, the newest first. */
async function mayLeave(pages: Page[]) {
  for (const page of pages.toReversed()) if (!(await agree(page.hooks.leave))) return false
  return true
}

/** The same for all that are open. */
export const mayLeaveAll = () => mayLeave(stack)

async function agree(hooks: Iterable<Hook<[], unknown>>) {
  for (const hook of hooks) if ((await hook()) === false) return false
  return true
}

const history = followHistory({
  depth: () => stack.length + layers.length,
  address: () => `#/${currentPage()?.path ?? ''}`,
  userBack,
  typed: openTyped,
})

/** An address typed by hand, or followed from outside. That of the page that is seen changes nothing. */
async function openTyped(address: string) {
  await last
  const { path, query } = parseAddress(address)
  if (path !== currentPage()?.path || Object.keys(query).length) await open(address)
}

// --- start and reload -------------------------------------------------------------------------------

const MEMORY = 'openPages'
/** Those of somebody whose sign-in has ended. */
const LEFT = 'leftPages'

interface Memory {
  shapes: number
  owner: string
  tab: number
  pages: { path: string; query: Query }[]
}

/** The open pages survive a reload of the browser's tab, in its own memory and never in the address. */
function remember(name = MEMORY) {
  try {
    const memory: Memory = { shapes: SHAPES.pages, owner, tab: tabs.current, pages: stack.map(({ path, query }) => ({ path, query })) }
    sessionStorage.setItem(name, JSON.stringify(memory))
  } catch {
    sessionStorage.removeItem(name)
  }
}

/** Puts the open pages aside until their owner has signed in again. */
export const leavePages = () => remember(LEFT)

/** Leads whoever has signed in again back to the pages that they left; answers whether there are any. Nobody else finds them. */
export async function returnToPages() {
  const left = readMemory(LEFT)
  sessionStorage.removeItem(LEFT)
  if (left?.owner !== source.owner()) return false
  await inTurn('return', async () => {
    await restore(left)
    settle()
  })
  return true
}

/**
 * Shows the first page: those of before a reload, else the launch page and above it the page that the address names, or
 * `welcome` when it names none. Whoever finds the pages of somebody else gets neither them nor what their address names.
 */
export async function startPages(pageSource: PageSource, items: TabItem[], welcome?: string) {
  source = pageSource
  tabs.items = items
  owner = source.owner()
  const [left, found] = [readMemory(LEFT), readMemory()]
  // Whose sign-in had run out may have signed in again in another tab.
  const memory = [left, found].find(kept => kept?.owner === owner)
  // Nobody else finds what stands in them.
  if (owner) sessionStorage.removeItem(LEFT)
  const known = history.listen()
  const address = known && found && !memory ? '' : location.hash.replace(/^#/, '')
  const { path, query } = parseAddress(address)
  const topPath = memory?.pages.at(-1)?.path ?? items[memory?.tab ?? 0].pagePath
  // A reload may come before the browser's address has followed the last step.
  const reloaded = !!memory && (known || topPath === path) && !Object.keys(query).length
  const tab = items.findIndex(({ pagePath }) => pagePath === path)
  const first = path && tab < 0 ? address : tab < 1 ? welcome : undefined
  await inTurn('start', async () => {
    if (reloaded) await restore(memory)
    else tabs.current = Math.max(0, tab)
    const above = !reloaded && first ? await prepare(first, {}, loadPatiently) : undefined
    if (above) stack.push(above)
    // Below another page the tab's waits until it is seen.
    if (!stack.length) await loadTab(tabs.current, tab < 0 ? {} : query, loadPatiently)
    settle()
  })
  // What a page was opened with may have changed since, such as the consultation that a chat is about. A phone that needs room ends
  // a page that is hidden without another word.
  addEventListener('pagehide', () => remember())
  document.addEventListener('visibilitychange', () => document.visibilityState === 'hidden' && remember())
}

const leaveDrafts = ({ query }: Memory['pages'][number]) => query.drafts && leaveWords(query.drafts)

async function restore({ shapes, tab, pages }: Memory) {
  tabs.current = tab
  for (const page of pages) {
    const { path, query } = page
    const options = shapes === SHAPES.pages && (await loadPatiently(() => source.find(path)))
    if (options) stack.push(createPage(path, query, options))
    else leaveDrafts(page)
  }
  const top = stack.at(-1)
  if (top) await loadScreen(top, loadPatiently)
}

function readMemory(name = MEMORY): Memory | undefined {
  try {
    return JSON.parse(sessionStorage.getItem(name) ?? 'null') ?? undefined
  } catch {
    return undefined
  }
}
