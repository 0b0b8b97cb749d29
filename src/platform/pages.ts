import type { AllowedComponentProps, Component, VNodeProps } from 'vue'
import type { Query } from './address'
import type { Opener } from './opener'

/** A button of the title bar: a text, or a glyph of the icon table. */
export interface TitleButton {
  /** What it is called; shown unless it has a glyph. */
  text: string
  glyph?: string
  color?: string
  /** It sends what is written; see taps.ts. */
  isFinal?: boolean
}

export interface PageOptions {
  title?: string
  /** Loaded when the page is first opened. */
  screen: () => Promise<{ default: Component }>
  /** What this path adds to the screen's props, whatever the page's query says. */
  props?: Record<string, unknown>
  /** The page draws its own header. */
  ownHeader?: boolean
  /** The title bar lies over the page and stays transparent until the page is scrolled. */
  transparent?: boolean | 'over dark'
  buttons?: TitleButton[]
  /** The query's fields that only another page can hand over, such as a record. Opened by its address alone, the page leads back with a word. */
  needs?: string[]
  /** Who opens the page where nobody says so: it serves a chat or a board alone. */
  opener?: Opener
  /** Opened only for a signed-in user; anybody else is led to the login page and back. */
  signIn?: boolean
}

export type PageTable = Record<string, PageOptions>

/** Declares a feature's pages, by path. */
export const pages = <const T extends PageTable>(table: T) => table

// What a page is asked with and what it hands back are what its screen declares: its props, and the event "finish".

type PropsOf<Screen> = Screen extends new (...given: never[]) => { $props: infer Props } ? Props : Screen extends (props: infer Props, ...rest: never[]) => unknown ? Props : never
/** Without those props that the page's path gives it. */
type Own<Props, Given> = Omit<Props, keyof VNodeProps | keyof AllowedComponentProps | keyof Given | `on${Capitalize<string>}`>
type Finish<Props> = Props extends { onFinish?: (value: infer Result) => unknown } ? Result : never

interface Use<Query = object, Result = never> {
  query: Query
  result: Result
}

export type UsesOf<Table> = {
  [Path in keyof Table]: Table[Path] extends { screen: () => Promise<{ default: infer Screen }> }
    ? Use<Own<PropsOf<Screen>, Table[Path] extends { props: infer Given } ? Given : object>, Finish<PropsOf<Screen>>>
    : Use<Query>
}

/** How each page is used, by path. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type -- the features' tables fill it
export interface Uses {}

/** A page as others name it. */
export type Address = `/${keyof Uses}`
type UseOf<To extends Address> = To extends `/${infer Path extends keyof Uses}` ? Uses[Path] : never

/** What any page may be told. */
export interface Opened {
  openedBy?: Opener
}
type QueryOf<To extends Address> = UseOf<To> extends { query: infer Asked } ? Asked & Opened : never
/** An optional query is one that nothing answers to. */
type Nothing = Record<never, never>
export type Asked<To extends Address> = Nothing extends QueryOf<To> ? [query?: QueryOf<To>] : [query: QueryOf<To>]
export type ResultOf<To extends Address> = UseOf<To> extends { result: infer Result } ? Result : never

/** The pages that need to be told nothing. */
export type PlainAddress = { [To in Address]: Nothing extends QueryOf<To> ? To : never }[Address]

/** A page with what it is asked, on its way to whoever opens it. */
export type PageLink = { [To in Address]: [to: To, ...query: Asked<To>] }[Address]
