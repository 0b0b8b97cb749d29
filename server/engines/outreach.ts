import type { DoctorDynamic } from '@/features/outreach/records'
import { dynamics } from '../tables/outreach'
import type { Person } from '../tables/people'
import { favourites, likes, readings } from './marks'

export const asMarked = ({ id }: Pick<DoctorDynamic, 'id'>) => ({ favoriteType: 'DOCTOR_DYNAMIC', favObjectId: id }) as const

/** A doctor's post as somebody sees it, who may not have signed in: with the marks of all and the own ones. */
function seenBy(userId: string, post: DoctorDynamic): DoctorDynamic {
  const { viewCnt = 0, thumbUpCnt = 0, collectCnt = 0 } = post
  const marked = asMarked(post)
  return {
    ...post,
    viewCnt: viewCnt + readings.count(marked),
    thumbUpCnt: thumbUpCnt + likes.count(marked),
    thumbUpFlag: Number(likes.has(userId, marked)),
    collectCnt: collectCnt + favourites.count(marked),
    collectFlag: Number(favourites.has(userId, marked)),
  }
}

export const postsFor = (person?: Person) => dynamics.map(post => seenBy(person?.id ?? '', post))
