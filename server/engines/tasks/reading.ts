import type { Task } from './steps'

type Talk = Pick<Task, 'id' | 'requestCloudUserId' | 'doctorId'>

/**
 * What the two sides of a written consultation have yet to read of each other. `linesOf` gives the newest line first; `writerOf` names
 * nobody for a line that only tells how the consultation stands.
 */
export function readingOf<Line extends { id: string }>(linesOf: (taskId: string) => Line[], writerOf: (line: Line) => string | undefined) {
  const seen = new Map<string, number>()
  const nameOf = ({ id }: Talk, userId: string) => `${id} ${userId}`

  const countFor = (userId: string, talk: Talk) => {
    if (![talk.requestCloudUserId, talk.doctorId].includes(userId)) return 0
    const last = seen.get(nameOf(talk, userId)) ?? 0
    return linesOf(talk.id).filter(line => Number(line.id) > last && ![undefined, userId].includes(writerOf(line))).length
  }
  return {
    countFor,
    /** Answers whether there was anything new for the reader. */
    see(userId: string, talk: Talk) {
      const isNew = !!countFor(userId, talk)
      seen.set(nameOf(talk, userId), Number(linesOf(talk.id)[0]?.id ?? 0))
      return isNew
    },
  }
}
