export type Query = Record<string, unknown>

export interface Target {
  path: string
  query: Query
}

const decode = (text: string) => {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** Reads a page address: "/pages/user/login?returnUrl=%2Fpages%2Fvip%2Findex", or one relative to the page `from`. */
export function parseAddress(address: string, from = ''): Target {
  const [path, text = ''] = splitOnce(address, '?')
  const query: Query = {}
  for (const pair of text.split('&').filter(Boolean)) {
    const [name, value = ''] = splitOnce(pair, '=')
    query[decode(name)] = decode(value)
  }
  return { path: resolve(path, from), query }
}

function resolve(path: string, from: string) {
  if (/^\/|^(pages|phone|chat)\//.test(path)) return path.replace(/^\/+/, '')
  const folders = from.split('/').slice(0, -1)
  for (const part of path.split('/')) {
    if (part === '..') folders.pop()
    else if (part !== '.') folders.push(part)
  }
  return folders.join('/')
}

function splitOnce(text: string, separator: string): [string, string?] {
  const at = text.indexOf(separator)
  return at < 0 ? [text] : [text.slice(0, at), text.slice(at + separator.length)]
}

/** A page address with its query, each value encoded once. */
export function formatAddress(path: string, query: object = {}) {
  const pairs = Object.entries(query)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`)
  const text = pairs.join('&')
  return text ? `${path}${path.includes('?') ? '&' : '?'}${text}` : path
}

/** The complete address of a web page, on this server or elsewhere; empty for whatever else a text may hold. */
export function webAddress(text = '') {
  if (!/^(https?:\/)?\//i.test(text)) return ''
  try {
    return new URL(text, location.origin).href
  } catch {
    return ''
  }
}
