import type { PageOptions, PageTable } from '@/platform/pages'
import home from './home/pages'
import signin from './signin/pages'

/** What a start shows first is at hand; the table of all pages comes with the first other page. */
const first: PageTable = { ...home, ...signin }

/** A page's entry; nothing for a path that no table holds. */
export const findPage = async (path: string): Promise<PageOptions | undefined> =>
  Object.hasOwn(first, path) ? first[path] : import('./table').then(({ default: table }) => (Object.hasOwn(table, path) ? table[path] : undefined))
