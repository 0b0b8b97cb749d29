import type { DoctorDynamic } from '@/features/outreach/records'
import { dynamics } from '../seeds/posts'
import type { Person } from '../wiring/people'
import { isFavourite, keepersOf } from './favourites'

/** A doctor's post with those who read and like it since the server started, each of them once. */
interface Post {
  record: DoctorDynamic
  readers: Set<string>
  likes: Set<string>
}

export const posts: Post[] = dynamics.map(record => ({ record, readers: new Set(), likes: new Set() }))
export const findPost = (postId: string) => posts.find(({ record }) => record.id === postId)

export const favouriteOf = ({ record }: Post) => ({ favoriteType: 'DOCTOR_DYNAMIC', favObjectId: record.id }) as const

/** The post as somebody sees it, who may not have signed in. */
export function postFor(person: Person | undefined, post: Post): DoctorDynamic {
  const { record, readers, likes } = post
  const { viewCnt = 0, thumbUpCnt = 0, collectCnt = 0 } = record
  const userId = person?.id ?? ''
  return {
    ...record,
    viewCnt: viewCnt + readers.size,
    thumbUpCnt: thumbUpCnt + likes.size,
    thumbUpFlag: Number(likes.has(userId)),
    collectCnt: collectCnt + keepersOf(favouriteOf(post)),
    collectFlag: Number(isFavourite({ userId, ...favouriteOf(post) })),
  }
}
