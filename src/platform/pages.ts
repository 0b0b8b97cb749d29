import type { Component } from 'vue'

/** A button of the title bar: a text, or a glyph of the icon table. */
export interface TitleButton {
  text?: string
  glyph?: string
  color?: string
}

export interface PageOptions {
  title?: string
  /** The screen, loaded when the page is first opened. A page without one shows its title and the empty picture. */
  screen?: () => Promise<{ default: Component }>
  /** What this path adds to the screen's props, whatever the page's query says. */
  props?: Record<string, unknown>
  /** The page draws its own header. */
  ownHeader?: boolean
  /** The title bar lies over the page and stays transparent until the page is scrolled. */
  transparent?: boolean
  buttons?: TitleButton[]
  /** A search field in the title bar. */
  search?: { placeholder: string }
  /** The query's fields that only another page can hand over, such as a record. Opened by its address alone, the page leads back with a word. */
  needs?: string[]
  /** Opened only for a signed-in user; anybody else is led to the login page and back. */
  signIn?: boolean
}

export type PageTable = Record<string, PageOptions>

/** Declares a feature's pages, by path. */
export const pages = <T extends PageTable>(table: T): PageTable => table
