import * as api from '@/features/outreach/api'
import { favourites, likes, readings } from '../engines/marks'
import { userMessages } from '../engines/notify'
import { asMarked, postsFor } from '../engines/outreach'
import { doctorSends, dynamics } from '../tables/outreach'
import { answer, answerAnyone, pageOf, refuse } from '../wiring/answer'
import { filled, flag, paging, text } from '../wiring/fields'

const known = (id: string) => asMarked(dynamics.find(post => post.id === id) ?? refuse('该动态已删除'))
const wordsOf = (markup = '') => markup.replace(/<[^>]*>/g, '')

answerAnyone(api.queryViewableDynamicList, { dynamicContent: text, doctorId: text, ...paging }, ({ dynamicContent, doctorId, ...query }, caller) => {
  const found = postsFor(caller).filter(post => (!doctorId || post.doctorId === doctorId) && wordsOf(post.dynamicContent).includes(dynamicContent))
  return pageOf(found, query)
})

answerAnyone(api.getDynamicInfo, { id: text }, ({ id }, caller) => {
  const post = known(id)
  if (caller) readings.set(caller.id, post, true)
  return postsFor(caller).find(post => post.id === id)!
})

answer(api.thumbupDoctorDynamic, { id: filled, flag }, ({ id, flag }, caller) => likes.set(caller.id, known(id), flag === '1'))
answer(api.collectDoctorDynamic, { id: filled, flag }, ({ id, flag }, caller) => favourites.set(caller.id, known(id), flag === '1'))

/** A message to patients is read by those who got it. */
answer(api.getDoctorSendinfo, { id: text }, ({ id }, caller) => {
  const reached = userMessages.some(({ userId, msgType, dataId }) => userId === caller.id && msgType === 'DOCTOR_REMIND' && dataId === id)
  return (reached && doctorSends.find(send => send.id === id)) || refuse('没有找到该提醒')
})
