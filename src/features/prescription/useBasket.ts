import { useDraft } from '@/platform/page'
import { putIntoBasket } from './basket'

/** The drugs that a page chooses for another, beginning with those that are chosen already. */
export function useBasket<Line extends { drugNum: number }>(chosen: Line[], keyOf: (line: Line) => string) {
  const lines = useDraft('drugs', [...chosen])
  /** Each drug as it was written last: one that is taken out and put back keeps its corrected dose. */
  const latest = useDraft<Record<string, Line>>('latest', {})
  const chosenLike = (line: Line) => lines.value.find(other => keyOf(other) === keyOf(line))
  return {
    lines,
    isChosen: (line: Line) => !!chosenLike(line),
    /** A drug of a list as it stands in the basket, or stood there last. */
    inBasket: (line: Line): Line => chosenLike(line) ?? { ...(latest.value[keyOf(line)] ?? line), drugNum: 0 },
    put(line: Line) {
      latest.value[keyOf(line)] = line
      putIntoBasket(lines.value, line, keyOf)
    },
  }
}
