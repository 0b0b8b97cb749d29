import { readFileSync } from 'node:fs'

/** The oldest browsers that the app is meant for; index.html tells older ones so. */
export const oldest = ['chrome92', 'safari15.4']

/** What they lack. The type checker knows nothing of what is still newer in the language itself. */
const lacking = [
  'findLast',
  'findLastIndex',
  'toReversed',
  'toSorted',
  'toSpliced',
  'with',
  'Object.hasOwn',
  'structuredClone',
  'AbortSignal.timeout',
  'AbortSignal.any',
  'throwIfAborted',
  'URL.canParse',
  'URL.parse',
  'requestIdleCallback',
  'checkVisibility',
  'getHTML',
  'setHTMLUnsafe',
  'showPicker',
  'showPopover',
  'startViewTransition',
  'OffscreenCanvas',
  'CompressionStream',
  'Intl.Segmenter',
]

const brought = readFileSync(new URL('../src/platform/older.ts', import.meta.url), 'utf8')
const isBrought = name => new RegExp(`\\b${name.split('.').at(-1)}(\\(| \\?\\?=)`).test(brought)

/** What the app's scripts may not call: nothing brings it along. */
export const missing = lacking.filter(name => !isBrought(name))
