/*
 * Builds the articles, posts and group messages that doctors address to patients. Each record gets
 * its author from authorOf, which copies the doctor's details at load. The articles come first
 * because posts and messages embed them, just as posts embed a broadcast, a drug and a service.
 * The age of a post is given in hours and turned into a time stamp.
 */
import { timeStamp } from '@/common/dates'
import type { DoctorArticle, DoctorDynamic, DoctorSend, DynamicLine, PostAuthor } from '@/features/outreach/records'
import { broadcasts } from './articles'
import { consultDoctorOf } from './doctors'
import { drugs } from './drugs'
import { doctorServices } from './services'

// What doctors wrote to their patients.

const hoursAgo = (hours: number) => timeStamp(Date.now() - hours * 3_600_000)

/**
 * Picks the doctor's details for a record and renames headImgUrl to doctorHeadImgUrl. The id must
 * belong to a known doctor, or the destructuring throws.
 */
export function authorOf(doctorId: string): PostAuthor {
  const { doctorName, headImgUrl, professionalTitle, hospitalDeptName, hospitalName, hospitalOutShowFlag } = consultDoctorOf(doctorId)!
  return { doctorId, doctorName, doctorHeadImgUrl: headImgUrl, professionalTitle, hospitalDeptName, hospitalName, hospitalOutShowFlag }
}

/**
 * The image number gives both the picture and the hits: 3 makes article-03.png and 200 + 3 * 37 =
 * 311 hits.
 */
const article = (id: string, authorUserId: string, title: string, description: string, image: number): DoctorArticle => ({
  id, title, description, authorUserId, authorUserName: authorOf(authorUserId).doctorName, image: `/static/seed/article-${String(image).padStart(2, '0')}.png`, hits: 200 + image * 37,
})

export const doctorArticles = [
  article('da1', '2001', '血糖高的人，三餐怎么吃才稳', '主食选粗粮、先吃菜再吃饭、两餐之间加一份坚果，血糖波动会小很多。', 1),
  article('da2', '2002', '在家量血压，这五步别做错', '坐稳五分钟、袖带与心脏齐平、连续量两次取平均。', 3),
  article('da3', '2001', '打胰岛素，不等于病情加重', '早用、规范用，反而能保护自己的胰岛功能。', 6),
  article('da4', '2005', '睡不着的时候，先别急着吃药', '固定起床时间，睡前一小时放下手机，多数人两周就有改善。', 4),
]

type Pictured = [file: string, width: number, height: number]
/**
 * Turns each picture into a line of its own. The ids p0, p1 and so on are unique only within one
 * post.
 */
const pictureLines = (...pictures: Pictured[]): DynamicLine[] =>
  pictures.map(([file, imgWidth, imgHeight], index) => ({ id: `p${index}`, dataId: file, dynamicType: 'IMG_TEXT', imgTextUrl: `/static/seed/${file}.png`, imgWidth, imgHeight }))

/**
 * The post takes its dynamicType from its first line, so dtlList must not be empty. Nothing sorts
 * the posts afterwards, so a new one has to be put into the list at the place its hours demand.
 */
const post = (id: string, doctorId: string, hours: number, dynamicContent: string, dtlList: DynamicLine[]): DoctorDynamic => ({
  id, ...authorOf(doctorId), dynamicContent, dynamicType: dtlList[0].dynamicType, scopeType: 'PUBLIC', publishTime: hoursAgo(hours), viewCnt: 320, thumbUpCnt: 18, thumbUpFlag: 0, collectCnt: 6, collectFlag: 0, dtlList,
})

const live = broadcasts[0]
/**
 * Takes the first service of this doctor. Without one, reading service.id below would throw and
 * stop the load.
 */
const service = doctorServices.find(({ doctorId }) => doctorId === '2005')!

/** The newest first. */
export const dynamics: DoctorDynamic[] = [
  post('dy1', '2001', 3, '天气转凉，很多老朋友的血糖又开始波动了。早晚各测一次，记下来，复诊时带给我看。', [
    { id: 'l1', dataId: 'da1', dynamicType: 'ARTICLE', articleData: doctorArticles[0] },
  ]),
  post('dy2', '2002', 27, '今天门诊给大家演示了正确的家庭血压测量方法，几张图分享给没能来的朋友。', pictureLines(['article-03', 750, 422], ['article-05', 750, 422], ['article-02', 750, 422])),
  post('dy4', '2001', 50, '今天上午九点直播，聊聊糖尿病饮食的常见误区，错过了也可以看回放。', [
    { id: 'l1', dataId: live.id, dynamicType: 'BROADCAST', broadcastData: { ...live, broadcastEndDate: live.broadcastStartDate?.replace('09:00', '10:30') } },
  ]),
  post('dy5', '2002', 60, '血压平稳的朋友也要按时服药，别自行停药。', [{ id: 'l1', dataId: drugs[6].id, dynamicType: 'DRUG', drugData: drugs[6] }]),
  post('dy6', '2005', 70, '头痛、失眠反复发作？可以先在线和我聊聊。', [{ id: 'l1', dataId: service.id, dynamicType: 'SERVICE', serviceData: service }]),
  post('dy3', '2008', 75, '宝宝秋季腹泻怎么办？先别慌，注意补水，看好这三个信号。', pictureLines(['article-07', 750, 422])),
]

const send = (id: string, doctorId: string, content: Pick<DoctorSend, 'msgType' | 'msgContent' | 'fileList' | 'articleList'>): DoctorSend => ({ id, ...authorOf(doctorId), ...content })

export const doctorSends: DoctorSend[] = [
  send('ds1', '2001', {
    msgType: 'IMG_TEXT',
    msgContent: '各位糖友，下周三上午九点在人民医院三楼会议室有一堂饮食课，现场教大家搭配一日三餐，欢迎带家属参加。',
    fileList: ['article-01', 'article-02', 'article-07', 'article-08', 'article-09'].map((file, index) => ({ id: `f${index}`, thumbnailUrl: `/static/seed/${file}.png` })),
  }),
  send('ds2', '2002', { msgType: 'ARTICLE', articleList: [doctorArticles[1]] }),
]
