/*
 * Keeps doctors' posts, their messages to patients and their articles, and decides who sees or
 * changes them. A new post or message takes the same path: its readers are picked from the
 * doctor's contacts, what it names is looked up and copied in, the record goes to the front of its
 * table, news goes to those reached, and phones get a push command. Counts shown to readers are
 * the stored numbers plus the marks in readings, likes and favourites, added afresh at each
 * request. Articles are changed in place and hidden by a flag, while posts are removed together
 * with their reminders.
 */
import { timeStamp } from '@/common/dates'
import { flagOf } from '@/common/records'
import type { NewPost, NewSend } from '@/features/outreach/api'
import type { ArticlePage, DoctorArticle, DoctorDynamic, DoctorSend, DynamicLine, DynamicType, PostAuthor, Scope } from '@/features/outreach/records'
import { broadcasts } from '../tables/articles'
import { recordOf } from '../tables/doctors'
import { drugsById } from '../tables/drugs'
import { newId } from '../tables/ids'
import { doctorArticles, doctorSends, dynamics, type StoredArticle } from '../tables/outreach'
import { everybody, personOf, type Person } from '../tables/people'
import { doctorServices } from '../tables/services'
import { forbid, gone, refuse } from '../wiring/answer'
import { sizeOf, storedPath } from '../wiring/files'
import { answeredWhile } from '../wiring/once'
import { sendCommand } from '../wiring/push'
import { actsFor } from './consultations/orders'
import { contactsFor } from './contacts'
import { favourites, likes, readings } from './marks'
import { notify, userMessages, type News } from './notify'

// What doctors write, for everybody and to their patients. They and their assistants alone write in a doctor's name.

export function authorOf(doctorId: string): PostAuthor {
  // doctorId is the id of the person, while the id from recordOf goes out as ihospDoctorId.
  // Comparisons with doctorId elsewhere in this code mean the person.
  const doctor = personOf(doctorId)
  // Somebody without an ihospDoctorId gets the same answer as an unknown id.
  if (!doctor?.ihospDoctorId) return gone('没有找到该医生')
  const { id, doctorName, headImgUrl, professionalTitle, hospitalDeptName, hospitalName, hospitalOutShowFlag } = recordOf(doctor)
  return { doctorId, ihospDoctorId: id, doctorName, doctorHeadImgUrl: headImgUrl, professionalTitle, hospitalDeptName, hospitalName, hospitalOutShowFlag }
}

// --- posts ------------------------------------------------------------------------------------------

export const asMarked = ({ id }: Pick<DoctorDynamic, 'id'>) => ({ favoriteType: 'DOCTOR_DYNAMIC', favObjectId: id }) as const

/** A doctor's post as somebody sees it, who may not have signed in: with the marks of all and the own ones. */
function seenBy(userId: string, post: DoctorDynamic): DoctorDynamic {
  // The stored numbers are a base that stays untouched: a post with viewCnt 120 and 3 readings
  // goes out with 123. Writing the sum back would count the same marks again next time.
  const { viewCnt = 0, thumbUpCnt = 0, collectCnt = 0 } = post
  const marked = asMarked(post)
  return {
    ...post,
    viewCnt: viewCnt + readings.count(marked),
    thumbUpCnt: thumbUpCnt + likes.count(marked),
    thumbUpFlag: flagOf(likes.has(userId, marked)),
    collectCnt: collectCnt + favourites.count(marked),
    collectFlag: flagOf(favourites.has(userId, marked)),
  }
}

/**
 * Keeps the order of the table, where addPost puts new posts first.
 */
export const postsFor = (person?: Person) => dynamics.map(post => seenBy(person?.id ?? '', post))

/** The posts of these doctors, for those who write in their names. */
export const ownPosts = (caller: Person, doctorIds: string[]) =>
  doctorIds.every(id => actsFor(caller, id)) ? postsFor(caller).filter(({ doctorId }) => doctorIds.includes(doctorId)) : forbid('您无权查看该医生的动态')

/**
 * Finds the first match or ends the request with the given text. Callers look things up this way
 * before they store anything, so an unsuitable id leaves no half-made record.
 */
const among = <T>(list: T[], isMeant: (record: T) => boolean, otherwise: string) => list.find(isMeant) ?? refuse(otherwise)

/** What a post carries, read from the records that its lines name. */
const carried: Record<DynamicType, (dataId: string, doctorId: string) => Omit<DynamicLine, 'id' | 'dataId'>> = {
  // The picture's size is measured when the post is made and stays with the line.
  IMG_TEXT: dataId => {
    const imgTextUrl = storedPath(dataId)
    return { dynamicType: 'IMG_TEXT', imgTextUrl, ...sizeOf(imgTextUrl) }
  },
  // A broadcast belongs to a doctor if broadcastUserInfo holds the doctor's name; no id is
  // compared for that.
  BROADCAST: (dataId, doctorId) => {
    const { doctorName } = authorOf(doctorId)
    const { broadcastCoverImgUrl, broadcastSubject, broadcastStartDate, broadcastEndDate, broadcastStatus, businessSysCode } = among(
      broadcasts,
      ({ id, broadcastUserInfo }) => id === dataId && !!broadcastUserInfo?.includes(doctorName),
      '没有找到该直播',
    )
    return { dynamicType: 'BROADCAST', broadcastStatus, businessSysCode, broadcastData: { broadcastCoverImgUrl, broadcastSubject, broadcastStartDate, broadcastEndDate } }
  },
  // A drug needs to be in the catalogue, but unlike a service or a broadcast it isn't tied to the
  // doctor.
  DRUG: dataId => ({ dynamicType: 'DRUG', drugData: drugsById.get(dataId) ?? gone('没有找到该药品') }),
  SERVICE: (dataId, doctorId) => ({
    dynamicType: 'SERVICE',
    serviceData: among(doctorServices, service => service.id === dataId && service.doctorId === doctorId, '没有找到该服务'),
  }),
  // citedBy is a constant set up further down. That works because this function runs when a post
  // is made, after the module has loaded.
  ARTICLE: (dataId, doctorId) => ({ dynamicType: 'ARTICLE', articleData: citedBy(doctorId, dataId) }),
}

/**
 * The sender names records by id alone; what the lines show is read here through `carried`, so a
 * client can't supply its own drug or service data.
 */
type SentPost = Omit<NewPost, 'dataList'> & { dataList: { dataId: string }[] }

/**
 * Whatever may refuse comes before the post is stored: readers, lines and author are all worked
 * out first. Keep that order, or a refused request would leave a post behind.
 */
export function addPost(caller: Person, { doctorId, dynamicContent, dynamicType, scopeType, scopeUserIdList, remindFlag, dataList }: SentPost) {
  if (!dynamicContent.trim() && !dataList.length) refuse('请填写动态内容或添加图片')
  const patients = contactsFor(caller, doctorId)
  // A public post reminds nobody, even with remindFlag '1'. Where a reminder is wanted, reached
  // refuses an empty result, so an 'ALL' post with the flag fails for a doctor without contacts,
  // though it would pass without the flag.
  const reminded = remindFlag === '1' && scopeType !== 'PUBLIC' ? reached(patients, scopeType, scopeUserIdList) : []
  // All lines share the post's one dynamicType. Their ids l1, l2 and so on are unique within a
  // post, not across posts.
  const dtlList = dataList.map(({ dataId }, place) => ({ id: `l${place + 1}`, dataId, ...carried[dynamicType](dataId, doctorId) }) as DynamicLine)
  const post: DoctorDynamic = { id: `dy${newId()}`, ...authorOf(doctorId), dynamicContent, dynamicType, scopeType, publishTime: timeStamp(), dtlList }
  dynamics.unshift(post)
  // The condition compares the object itself, so it holds until removePost takes this very post
  // out; replacing the post by a copy would end it too.
  answeredWhile(() => dynamics.includes(post))
  for (const userId of reminded) notify(userId, newsOfPost(post))
  // All contacts are told to refresh, not just those reminded.
  show(doctorId, patients)
}

/** The drugs that somebody posted for themselves or for their doctors, the latest first. */
export const postedDrugs = (caller: Person) =>
  dynamics.flatMap(({ doctorId, dynamicType, dtlList }) => (dynamicType === 'DRUG' && dtlList && actsFor(caller, doctorId) ? dtlList.map(({ dataId }) => dataId) : []))

/**
 * The right to delete depends on the post's doctor, so the post has to be found first.
 */
export function removePost(caller: Person, id: string) {
  const post = dynamics.find(post => post.id === id) ?? gone('该动态已删除')
  if (!actsFor(caller, post.doctorId)) forbid('您无权删除该动态')
  dynamics.splice(dynamics.indexOf(post), 1)
  // Reminders of the post go with it, as they would lead to nothing. The loop runs over the copy
  // that filter makes, so splicing the original list skips no message.
  for (const message of userMessages.filter(({ dataId }) => dataId === id)) userMessages.splice(userMessages.indexOf(message), 1)
  show(post.doctorId, contactsFor(caller, post.doctorId))
}

/** Nobody reads on what a doctor posted and wrote who has left. */
export function leaveOutreach(doctor: Person) {
  // Must run while actsFor still lets the doctor act for themselves, since removePost checks it.
  // The filtered copy keeps the loop intact while posts are removed.
  for (const { id } of dynamics.filter(({ doctorId }) => doctorId === doctor.id)) removePost(doctor, id)
  // Articles stay in the table and are just hidden; messages already sent are left as they are.
  for (const article of doctorArticles) if (article.authorUserId === doctor.id) article.showFlag = HIDDEN
}

// --- whom they reach --------------------------------------------------------------------------------

/** All patients of a doctor, or those of them who were chosen; each once. */
function reached(patients: string[], scope: Scope, chosen: string[]) {
  // Filtering the contacts by the chosen ids, and not the reverse, drops strangers and repeats:
  // contacts a, b, c with chosen c, c, x give c. Strangers are dropped silently; the refusal comes
  // when nobody is left.
  const wanted = new Set(chosen)
  const found = scope === 'ALL' ? patients : patients.filter(id => wanted.has(id))
  return found.length ? found : refuse(scope === 'ALL' ? '通讯录中还没有患者' : '所选的人不是该医生的患者')
}

/** The patients' phones show at once what the doctor wrote, and so do those of the doctor and the assistants. */
function show(doctorId: string, patients: string[]) {
  // Worked out anew at each call, so a change in who may write for the doctor counts at once.
  const writers = everybody().flatMap(person => (actsFor(person, doctorId) ? [person.id] : []))
  for (const id of [...patients, ...writers]) sendCommand(id, 'CMD_DOCTOR_NEWS')
}

/**
 * Both dates come from the post, so news built from it later has the same time as the first.
 */
export const newsOfPost = ({ id, doctorName, dynamicContent, publishTime }: DoctorDynamic): News => ({
  msgType: 'DOCTOR_REMIND',
  sceneId: 'IHOSP_DOCTOR_DYNAMIC_REMIND',
  dataId: id,
  msgTitle: `${doctorName}医生发布了动态`,
  msgContent: dynamicContent ?? '',
  sendDate: publishTime,
  wantSendTime: publishTime,
})
/**
 * A message without text is announced by the title of its first article; one with pictures alone
 * has empty content.
 */
export const newsOfSend = ({ id, doctorName, msgContent, articleList, createDate }: DoctorSend): News => ({
  msgType: 'DOCTOR_REMIND',
  dataId: id,
  msgUrl: `/pages/patientIM/doctorRemind/detail?id=${id}`,
  msgTitle: `${doctorName}医生的提醒`,
  msgContent: msgContent || articleList?.[0]?.title || '',
  sendDate: createDate,
  wantSendTime: createDate,
})

// --- messages to patients ---------------------------------------------------------------------------

export const sendsOf = (doctorId: string) => doctorSends.filter(send => send.doctorId === doctorId)

/**
 * The recipients are settled before the content is checked, and both before anything is stored.
 */
export function sendToPatients(caller: Person, { sendUserId, msgType, msgContent, dataList = [], sendScopeType, scopeUserIdList = [] }: NewSend) {
  const patients = reached(contactsFor(caller, sendUserId), sendScopeType, scopeUserIdList)
  if (!msgContent.trim() && !dataList.length) refuse('请填写发送内容')
  // A message that is sent again has its pictures already.
  const held = sendsOf(sendUserId).flatMap(({ fileList = [] }) => fileList)
  // An id from an earlier message of this doctor brings its file entry along; any other id is
  // taken as an upload, whose one path serves as thumbnail and original.
  const pictureOf = (id: string) => held.find(file => file.id === id) ?? { id, thumbnailUrl: storedPath(id), originFileUrl: storedPath(id) }
  // dataList holds picture ids for 'IMG_TEXT' and article ids for 'ARTICLE'; the other list stays
  // empty. Names and article rows are copied as they are now, and citedBy may still refuse here,
  // before anything is sent.
  const send: DoctorSend = {
    id: `ds${newId()}`,
    ...authorOf(sendUserId),
    createDate: timeStamp(),
    msgType,
    msgContent,
    sendScopeType,
    fileList: msgType === 'IMG_TEXT' ? dataList.map(pictureOf) : [],
    articleList: msgType === 'ARTICLE' ? dataList.map(id => citedBy(sendUserId, id)) : [],
    sendUserList: patients.map(toUserId => ({ id: toUserId, toUserId, toUserName: personOf(toUserId)!.userName })),
  }
  doctorSends.unshift(send)
  for (const userId of patients) notify(userId, newsOfSend(send))
  // Here patients are those reached, so contacts who weren't chosen get no command.
  show(sendUserId, patients)
}

/** A message as those read it who got it: they don't learn who else did. */
export function receivedSend(id?: string): DoctorSend | undefined {
  // The two fields are blanked on a copy; the stored message keeps them for the sender. Who may
  // ask is checked in sendFor, not here.
  const send = doctorSends.find(send => send.id === id)
  return send && { ...send, sendScopeType: undefined, sendUserList: undefined }
}

/** A message to patients, for its sender and for those who got it. */
export function sendFor(caller: Person, id: string): DoctorSend {
  const send = doctorSends.find(send => send.id === id)
  if (send && actsFor(caller, send.doctorId)) return send
  // Having got a message means that its reminder is still among the caller's messages;
  // sendUserList isn't consulted. An unknown id and a message to others get the same answer.
  const isReached = userMessages.some(({ userId, msgType, dataId }) => userId === caller.id && msgType === 'DOCTOR_REMIND' && dataId === id)
  return (isReached && receivedSend(id)) || gone('没有找到该提醒')
}

// --- articles ---------------------------------------------------------------------------------------

const HIDDEN = '2'
/**
 * A missing showFlag counts as published; '2' alone hides.
 */
export const isPublished = ({ showFlag }: DoctorArticle) => showFlag !== HIDDEN
const isOpen = (article: DoctorArticle) => isPublished(article) && article.scopeStatus === '1'

/**
 * Leaves out the text and the linked ids, which articleFor hands out itself. Hits are a base plus
 * readings: 40 stored and 2 read give 42.
 */
export const articleRow = ({ content: _, doctorIds: _doctors, drugIds: _drugs, ...article }: StoredArticle) => ({
  ...article,
  hits: (article.hits ?? 0) + readings.count({ favoriteType: 'ARTICLE', favObjectId: article.id }),
})
const articlesThat = (isMeant: (article: StoredArticle) => boolean) => doctorArticles.filter(isMeant).map(articleRow)

/**
 * Writers see hidden articles here as well, which openArticles leaves out.
 */
export const articlesBy = (caller: Person, authorId: string) =>
  actsFor(caller, authorId) ? articlesThat(({ authorUserId }) => authorUserId === authorId) : forbid('您无权查看该医生的文章')
export const openArticles = () => articlesThat(isOpen)

/** An article that a doctor may hand to patients: an own one, or one that its author has opened. */
const citedBy = (doctorId: string, id: string) =>
  articleRow(among(doctorArticles, article => article.id === id && isPublished(article) && (article.authorUserId === doctorId || isOpen(article)), '该文章不可引用'))

export function articleFor(caller: Person | undefined, id: string, publishedOnly: boolean): ArticlePage {
  const article = doctorArticles.find(article => article.id === id)
  // Assistants look after the articles too; only the author changes them.
  const isTheirs = !!caller && !!article?.authorUserId && actsFor(caller, article.authorUserId)
  // A hidden article opens for its author and those who act for the author, unless publishedOnly
  // is set; others get the same refusal as for an unknown id.
  if (!article || (!isPublished(article) && (publishedOnly || !isTheirs))) return refuse('该文章已取消发布')
  const marked = { favoriteType: 'ARTICLE', favObjectId: id } as const
  // Set before articleRow counts below, so this reader is in the hits answered. Writers opening
  // their own article, and visitors not signed in, leave no reading.
  if (caller && !isTheirs) readings.set(caller.id, marked, true)
  const { doctorHeadImgUrl: authorUserImgUrl, professionalTitle, hospitalDeptName, hospitalName } = authorOf(article.authorUserId!)
  // `id: userId` has to follow the spread in articleDoctorList, since it replaces the record's own
  // id with the person's.
  return {
    ...articleRow(article),
    authorUserImgUrl,
    professionalTitle,
    hospitalDeptName,
    hospitalName,
    editableFlag: flagOf(article.authorUserId === caller?.id),
    favoriteFlag: flagOf(favourites.has(caller?.id ?? '', marked)),
    favoriteCount: favourites.count(marked),
    thumbUpFlag: flagOf(likes.has(caller?.id ?? '', marked)),
    thumbUps: likes.count(marked),
    articleData: { content: article.content },
    articleDoctorList: article.doctorIds.map(userId => ({ ...recordOf(personOf(userId)!), id: userId })),
    articleDrugList: article.drugIds.map(drugId => drugsById.get(drugId)!),
  }
}

/**
 * Changes the stored article itself. Posts and messages that cite it hold copies and keep the old
 * flags.
 */
export const changeArticle = (caller: Person, id: string, change: Pick<DoctorArticle, 'showFlag' | 'scopeStatus'>) =>
  void Object.assign(
    among(doctorArticles, article => article.id === id && article.authorUserId === caller.id, '您不能修改该文章'),
    change,
  )
