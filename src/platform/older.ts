// What the oldest browsers that are meant (scripts/browsers.js) lack. It comes before all else; the linter reads here what may be used.

type Fits = (value: unknown, index: number, list: unknown[]) => unknown

const methods: Record<string, (this: unknown[], ...given: never[]) => unknown> = {
  findLastIndex(fits: Fits) {
    let index = this.length - 1
    while (index >= 0 && !fits(this[index], index, this)) index--
    return index
  },
  findLast(fits: Fits) {
    return this[this.findLastIndex(fits)]
  },
  toReversed() {
    return [...this].reverse()
  },
  toSorted(order?: (one: unknown, other: unknown) => number) {
    return [...this].sort(order)
  },
  toSpliced(...change: [start: number, count: number, ...added: unknown[]]) {
    const copy = [...this]
    copy.splice(...change)
    return copy
  },
  with(index: number, value: unknown) {
    const copy = [...this]
    copy[index < 0 ? index + copy.length : index] = value
    return copy
  },
}
for (const [name, value] of Object.entries(methods)) if (!(name in Array.prototype)) Object.defineProperty(Array.prototype, name, { value, configurable: true, writable: true })

Object.hasOwn ??= (record, name) => Object.prototype.hasOwnProperty.call(record, name)

/** For plain records, which is all that it is used for. */
globalThis.structuredClone ??= value => JSON.parse(JSON.stringify(value))

/** Newer browsers hide it, too, from a page that came over plain http. */
crypto.randomUUID ??= () => {
  const bytes = crypto.getRandomValues(new Uint8Array(16))
  bytes[6] = (bytes[6] & 0x0f) | 0x40
  bytes[8] = (bytes[8] & 0x3f) | 0x80
  const digits = [...bytes].map(byte => byte.toString(16).padStart(2, '0')).join('')
  return digits.replace(/(.{8})(.{4})(.{4})(.{4})(.{12})/, '$1-$2-$3-$4-$5') as ReturnType<typeof crypto.randomUUID>
}

AbortSignal.timeout ??= time => {
  const end = new AbortController()
  setTimeout(() => end.abort(), time)
  return end.signal
}

// What lies below takes no taps (phone.css). Without the property Vue would write the attribute for "no", too. A worker has no elements.
if (globalThis.HTMLElement && !('inert' in HTMLElement.prototype)) {
  Object.defineProperty(HTMLElement.prototype, 'inert', {
    configurable: true,
    get(this: HTMLElement) {
      return this.hasAttribute('inert')
    },
    set(this: HTMLElement, value: unknown) {
      this.toggleAttribute('inert', !!value)
    },
  })
}
