import type { FavoriteType } from '@/features/links/records'

/** What can be marked: a drug, a shop, an article, a doctor's post. */
interface Marked {
  favoriteType: FavoriteType
  favObjectId: string
}
type Mark = Marked & { userId: string }

/** Marks of one kind, the newest first. Each user has one on an object at most. */
function marks() {
  const list: Mark[] = []
  const isOn =
    ({ favoriteType, favObjectId }: Marked) =>
    (mark: Mark) =>
      mark.favoriteType === favoriteType && mark.favObjectId === favObjectId
  const find = (userId: string, object: Marked) => list.filter(isOn(object)).find(mark => mark.userId === userId)

  return {
    of: (userId: string) => list.filter(mark => mark.userId === userId),
    has: (userId: string, object: Marked) => !!find(userId, object),
    count: (object: Marked) => list.filter(isOn(object)).length,
    /** Answers that it was done, since the app takes an empty answer for a refusal. */
    set(userId: string, object: Marked, wanted: boolean) {
      const mark = find(userId, object)
      if (wanted && !mark) list.unshift({ ...object, userId })
      if (!wanted && mark) list.splice(list.indexOf(mark), 1)
      return true
    },
  }
}

export const favourites = marks()
export const likes = marks()
/** Who has read what. */
export const readings = marks()
