import type { PageOptions } from '@/platform/pages'
import { features } from '.'

const prefixLength = (path: string, entry: string) => (path === entry || path.startsWith(`${entry}/`) ? entry.length : 0)

/** Finds a page's entry in the table of the feature that holds it. */
export async function findPage(path: string): Promise<PageOptions | undefined> {
  const nearness = features.map(feature => Math.max(...feature.paths.map(entry => prefixLength(path, entry))))
  const nearest = Math.max(...nearness)
  if (!nearest) return undefined
  const { default: table } = await features[nearness.indexOf(nearest)].pages()
  const page = table[path]
  // A page that is still to come has nothing that its header or its buttons could do: its title and the way back are enough.
  return page && !page.screen ? { title: page.title, signIn: page.signIn } : page
}
