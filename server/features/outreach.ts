import * as api from '@/features/outreach/api'
import { markFavourite } from '../engines/favourites'
import { userMessages } from '../engines/notify'
import { favouriteOf, findPost, postFor, posts } from '../engines/posts'
import { doctorSends } from '../seeds/posts'
import { answer, answerAnyone, pageOf, refuse } from '../wiring/answer'
import { filled, flag, paging, text } from '../wiring/fields'

const knownPost = (id: string) => findPost(id) ?? refuse('该动态已删除')
const wordsOf = (markup = '') => markup.replace(/<[^>]*>/g, '')

answerAnyone(api.queryViewableDynamicList, { dynamicContent: text, doctorId: text, ...paging }, ({ dynamicContent, doctorId, ...query }, caller) => {
  const found = posts.filter(({ record }) => (!doctorId || record.doctorId === doctorId) && wordsOf(record.dynamicContent).includes(dynamicContent))
  return pageOf(found.map(post => postFor(caller, post)), query)
})

answerAnyone(api.getDynamicInfo, { id: text }, ({ id }, caller) => {
  const post = knownPost(id)
  if (caller) post.readers.add(caller.id)
  return postFor(caller, post)
})

answer(api.thumbupDoctorDynamic, { id: filled, flag }, ({ id, flag }, caller) => {
  const { likes } = knownPost(id)
  likes[flag === '1' ? 'add' : 'delete'](caller.id)
  return true
})

answer(api.collectDoctorDynamic, { id: filled, flag }, ({ id, flag }, caller) => {
  markFavourite({ userId: caller.id, ...favouriteOf(knownPost(id)) }, flag === '1')
  return true
})

/** A message to patients is read by those who got it. */
answer(api.getDoctorSendinfo, { id: text }, ({ id }, caller) => {
  const reached = userMessages.some(({ userId, msgType, dataId }) => userId === caller.id && msgType === 'DOCTOR_REMIND' && dataId === id)
  return (reached && doctorSends.find(send => send.id === id)) || refuse('没有找到该提醒')
})
