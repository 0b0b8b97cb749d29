/*
 * Answers for what doctors publish: posts, messages sent to patients, and articles, together with
 * the likes, favourites and readings that posts collect. The field readers limit sizes and allowed
 * values, and the outreach engine does the work and receives the caller. Posts shown to readers
 * come from postsFor, which is given the caller, while known looks in the whole table and only
 * tells whether a post exists.
 */
import { withoutTags } from '@/common/markup'
import { finds } from '@/common/search'
import * as api from '@/features/outreach/api'
import { favourites, likes, readings } from '../engines/marks'
import {
  addPost,
  articleFor,
  articlesBy,
  asMarked,
  changeArticle,
  openArticles,
  ownPosts,
  postedDrugs,
  postsFor,
  removePost,
  sendFor,
  sendsOf,
  sendToPatients,
} from '../engines/outreach'
import { oftenAdvised } from '../engines/advice/templates'
import { listedDrug } from '../engines/catalogue'
import { actsFor } from '../engines/consultations/orders'
import { drugs, drugsById } from '../tables/drugs'
import { dynamics } from '../tables/outreach'
import { answer, answerAnyone, gone, pageOf } from '../wiring/answer'
import { filled, flag, listOf, oneOf, optional, paging, record, text, textUpTo } from '../wiring/fields'

/**
 * Looks without regard to the caller, so it proves that a post exists, not that the caller may see
 * it.
 */
const known = (id: string) => dynamics.find(post => post.id === id) ?? gone('该动态已删除')

answerAnyone(api.queryViewableDynamicList, { dynamicContent: text, doctorId: text, ...paging }, ({ dynamicContent, doctorId, ...query }, caller) => {
  // Tags are taken out before the search, so a keyword such as "strong" matches what people read
  // and not the markup. An empty doctorId lets the posts of all doctors through.
  const found = postsFor(caller).filter(post => (!doctorId || post.doctorId === doctorId) && finds(dynamicContent, withoutTags(post.dynamicContent)))
  return pageOf(found, query)
})

/** Those who write it are no readers. */
answerAnyone(api.getDynamicInfo, { id: text }, ({ id }, caller) => {
  // Stops at an unknown id before a reading is entered for it.
  const post = known(id)
  if (caller && !actsFor(caller, post.doctorId)) readings.set(caller.id, asMarked(post), true)
  return postsFor(caller).find(post => post.id === id)!
})

// '1' sets the like and anything else takes it back. asMarked gives the post the form that likes,
// favourites and readings share, so all three must use it to mean the same post.
answer(api.thumbupDoctorDynamic, { id: filled, flag }, ({ id, flag }, caller) => likes.set(caller.id, asMarked(known(id)), flag === '1'))
answer(api.collectDoctorDynamic, { id: filled, flag }, ({ id, flag }, caller) => favourites.set(caller.id, asMarked(known(id)), flag === '1'))

// --- what doctors post ------------------------------------------------------------------------------

const recipients = listOf(text, 10_000)
/**
 * One bound for both what is attached to a post and what is sent to patients.
 */
const MOST_PICTURES = 9

// The ids come as one text parted by commas: "2001,2002" becomes two ids. The caller goes along to
// ownPosts.
answer(api.queryMyDynamicList, { doctorIds: text, ...paging }, ({ doctorIds, ...query }, caller) => pageOf(ownPosts(caller, doctorIds.split(',')), query))
answer(api.delDoctorDynamic, { id: filled }, ({ id }, caller) => removePost(caller, id))
answer(
  api.addDoctorDynamic,
  {
    doctorId: filled,
    dynamicContent: textUpTo(200),
    dynamicType: oneOf('IMG_TEXT', 'BROADCAST', 'DRUG', 'SERVICE', 'ARTICLE'),
    scopeType: oneOf('PUBLIC', 'ALL', 'PART'),
    scopeUserIdList: recipients,
    remindFlag: flag,
    dataList: listOf(record({ dataId: filled }), MOST_PICTURES),
  },
  (post, caller) => addPost(caller, post),
)
answer(api.queryIhospDynamicDrugInfoList, { keyword: text, ...paging }, ({ keyword, ...query }, caller) => {
  const often = oftenAdvised(caller.id)
  // Drugs the caller has posted come first, then the often advised ones in the order of the drugs
  // table. The Set drops repeats and keeps the first place: posted B with often advised A and B
  // gives B, A.
  const chosen = new Set([...postedDrugs(caller), ...drugs.flatMap(({ id }) => (often.has(id) ? [id] : []))])
  // An id without a drug in the table turns into an empty list and vanishes in flatMap, so the
  // filter and listedDrug meet real drugs only.
  return pageOf(
    [...chosen].flatMap(id => drugsById.get(id) ?? []).filter(({ drugName }) => finds(keyword, drugName)),
    query,
    listedDrug,
  )
})

// --- what doctors send to their patients ------------------------------------------------------------

answer(
  api.addDoctorSendInfo,
  {
    sendUserId: filled,
    msgType: oneOf('IMG_TEXT', 'ARTICLE'),
    msgContent: text,
    dataList: listOf(filled, MOST_PICTURES),
    sendScopeType: oneOf('ALL', 'PART'),
    scopeUserIdList: recipients,
  },
  (send, caller) => sendToPatients(caller, send),
)
// Lists only what was sent under the caller's own id, whereas the next answer leaves it to sendFor
// to judge an id.
answer(api.queryDoctorSendList, paging, (query, caller) => pageOf(sendsOf(caller.id), query))
answer(api.getDoctorSendinfo, { id: text }, ({ id }, caller) => sendFor(caller, id))

// --- articles ---------------------------------------------------------------------------------------

answer(
  api.queryAppIhospCmsArticlePageList,
  { keyword: text, searchType: optional(oneOf(0, 1)), authorUserId: text, ...paging },
  ({ keyword, searchType, authorUserId, ...query }, caller) => {
    // 1 searches the open articles of all authors. 0 or a missing value takes the articles of one
    // author, the caller if authorUserId is empty.
    const articles = searchType ? openArticles() : articlesBy(caller, authorUserId || caller.id)
    // The keyword may match the title or the author's name.
    return pageOf(
      articles.filter(({ title, authorUserName }) => finds(keyword, title, authorUserName)),
      query,
    )
  },
)
// The content system here knows the articles by the same ids. The app leaves out zeros.
for (const getArticle of [api.getIhospCmsArticleById, api.getCmsArticleById])
  answerAnyone(getArticle, { id: filled, releasedFlag: flag }, ({ id, releasedFlag }, caller) => articleFor(caller, id, releasedFlag === '1'))
// As zeros may be left out, a missing scopeStatus has to mean '0'; only 1 becomes '1'.
answer(api.editArticleScopeStatus, { id: filled, scopeStatus: optional(oneOf(0, 1)) }, ({ id, scopeStatus }, caller) =>
  changeArticle(caller, id, { scopeStatus: scopeStatus ? '1' : '0' }),
)
// The values here are 0 and 2, not 0 and 1: 2 becomes '2', and a missing one or 0 becomes '0'.
answer(api.editArticleShowFlag, { id: filled, showFlag: optional(oneOf(0, 2)) }, ({ id, showFlag }, caller) => changeArticle(caller, id, { showFlag: showFlag ? '2' : '0' }))
