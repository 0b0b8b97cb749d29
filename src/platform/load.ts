import { confirm, $simpleToast } from './notices'
import { networkOr } from './patience'
import { isHalfWritten, isReplaced, startAnew } from './version'

// Code is loaded when it is needed. A phone may have no network just then, or the server a newer version.

/** After how many ms a part that couldn't be had is asked for again. */
const PAUSES = [300, 900, 1800]
const LONGEST_PAUSE = 5000

export const NOT_OPENED = '打开失败，请检查网络后重试'

/** A part that the user waits for. Nothing when it couldn't be had; the user has been told. */
export async function load<T>(part: () => Promise<T>): Promise<T | undefined> {
  for (const wait of [...PAUSES, 0]) {
    try {
      return await part()
    } catch (error) {
      console.warn(error)
      if (await isReplaced()) return void ((await mayStartAnew()) && (await startAnew()))
      if (wait) await networkOr(wait)
    }
  }
  $simpleToast(NOT_OPENED)
  return undefined
}

const mayStartAnew = async () =>
  !isHalfWritten() || (await confirm('应用有新版本，重新打开后才能继续。尚未提交的内容可能丢失。', { confirmText: '重新打开', cancelText: '先不打开' }))

/** A part that the app needs by itself: it is asked for until it is there. */
export async function loadPatiently<T>(part: () => Promise<T>): Promise<T> {
  for (let attempt = 0; ; attempt++) {
    try {
      return await part()
    } catch (error) {
      console.warn(error)
      if (!isHalfWritten() && (await isReplaced())) await startAnew()
      await networkOr(PAUSES[attempt] ?? LONGEST_PAUSE)
    }
  }
}
