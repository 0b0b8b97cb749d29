/*
 * Stores what doctors publish in three steps: articles, then posts that may carry an article,
 * drug, service or broadcast, then messages sent to account 1001. The order matters, because posts
 * and sends pick articles by position from the table filled just before. Services are found by id,
 * which is why './consultations' is imported; through it the accounts are loaded as well. Times
 * are counted back from the start of the server.
 */
import { timeStamp } from '@/common/dates'
import type { DoctorDynamic, DoctorSend, DynamicLine } from '@/features/outreach/records'
import { articleRow, authorOf } from '../engines/outreach'
import { broadcasts } from '../tables/articles'
import { drugs } from '../tables/drugs'
import { doctorArticles, doctorSends, dynamics, type StoredArticle } from '../tables/outreach'
import { personOf } from '../tables/people'
import { doctorServices } from '../tables/services'
import './consultations'

// What doctors wrote to their patients.

const hoursAgo = (hours: number) => timeStamp(Date.now() - hours * 3_600_000)

/**
 * Texts are put in as they stand, so they may contain bold markup of their own.
 */
const paragraphs = (...texts: string[]) => texts.map(text => `<p>${text}</p>`).join('')
/**
 * These fields have no default, so an article that recommends nobody or no drug says so with an
 * empty list.
 */
type Recommends = Pick<StoredArticle, 'content' | 'doctorIds' | 'drugIds'>
/** Read by everybody and open to other doctors, unless `change` says otherwise. */
const article = (
  id: string,
  authorUserId: string,
  title: string,
  description: string,
  image: number,
  recommends: Recommends,
  change: Partial<StoredArticle> = {},
): StoredArticle => ({
  id,
  title,
  description,
  authorUserId,
  authorUserName: authorOf(authorUserId).doctorName,
  image: `/static/seed/article-${String(image).padStart(2, '0')}.png`,
  hits: 200 + image * 37,
  cmsArticleId: id,
  showFlag: '0',
  scopeStatus: '1',
  ...recommends,
  ...change,
})

// Posts refer to these by index, da1 being 0 and da2 being 1, so new articles belong at the end.
// The image number also sets the hits: image 3 gives article-03.png and 200 + 3 × 37 = 311. The
// last two pass a `change`, which is spread last and so overrides showFlag or scopeStatus.
doctorArticles.push(
  article('da1', '2001', '血糖高的人，三餐怎么吃才稳', '主食选粗粮、先吃菜再吃饭、两餐之间加一份坚果，血糖波动会小很多。', 1, {
    content: paragraphs(
      '很多朋友问：是不是不吃主食，血糖就稳了？其实不是。',
      '<b>主食选粗粮。</b>糙米、燕麦、杂豆升糖慢，每餐一拳头就够。',
      '<b>先吃菜，再吃肉，最后吃饭。</b>同样的一餐，换个顺序，餐后血糖能低1到2个点。',
      '<b>两餐之间加一小把坚果。</b>既不饿，又不会让下一餐吃过量。',
    ),
    doctorIds: ['2001', '2002'],
    drugIds: ['g02', 'g01'],
  }),
  article('da2', '2002', '在家量血压，这五步别做错', '坐稳五分钟、袖带与心脏齐平、连续量两次取平均。', 3, {
    content: paragraphs(
      '1. 测量前坐稳五分钟，不说话。',
      '2. 袖带与心脏齐平，松紧能伸进一根手指。',
      '3. 双脚平放，不要跷腿。',
      '4. 连续量两次，间隔一分钟，取平均值。',
      '5. 记在本子上，复诊时带给医生。',
    ),
    doctorIds: ['2002'],
    drugIds: ['g07'],
  }),
  article('da3', '2001', '打胰岛素，不等于病情加重', '早用、规范用，反而能保护自己的胰岛功能。', 6, {
    content: paragraphs('胰岛素是人体本来就有的激素，补上它，是让胰岛休息一下。', '早用、规范用，反而能保护自己的胰岛功能。'),
    doctorIds: ['2001'],
    drugIds: ['g05'],
  }),
  article('da4', '2005', '睡不着的时候，先别急着吃药', '固定起床时间，睡前一小时放下手机，多数人两周就有改善。', 4, {
    content: paragraphs('固定起床时间，周末也不例外。', '睡前一小时放下手机，多数人两周就有改善。'),
    doctorIds: ['2005'],
    drugIds: [],
  }),
  article(
    'da5',
    '2001',
    '甲状腺结节要不要紧？看懂这张报告单',
    '九成以上的结节是良性的，关键看分级。',
    2,
    { content: paragraphs('九成以上的结节是良性的。', '报告单上的分级在3类以下，每年复查一次即可。'), doctorIds: [], drugIds: ['g06'] },
    { scopeStatus: '0' },
  ),
  article(
    'da6',
    '2001',
    '糖尿病足的早期信号',
    '每天洗脚时多看一眼，可能保住一条腿。',
    8,
    { content: paragraphs('每天洗脚时看一看脚底和趾缝，有没有破口、水泡和颜色变化。'), doctorIds: [], drugIds: [] },
    { showFlag: '2', scopeStatus: '0' },
  ),
)

/**
 * The file is named without folder and extension, which `pictures` adds. Width and height are
 * stated by hand, not read from the image.
 */
type Pictured = [file: string, width: number, height: number]
/**
 * One line per picture, with ids p0, p1 and so on that are unique only within one post. A post
 * takes its own type from its first line, and a post without lines counts as IMG_TEXT.
 */
const pictures = (...files: Pictured[]): DynamicLine[] =>
  files.map(([file, imgWidth, imgHeight], index) => ({ id: `p${index}`, dataId: file, dynamicType: 'IMG_TEXT', imgTextUrl: `/static/seed/${file}.png`, imgWidth, imgHeight }))
/**
 * scene(3) gives article-03 at 600 by 340; a picture of another size is written out as a tuple,
 * like the poster in dy7.
 */
const scene = (number: number): Pictured => [`article-${String(number).padStart(2, '0')}`, 600, 340]

/**
 * May be called only after the articles have been pushed, since it reads the table at once. The
 * fixed id l1 is enough because such a post has a single line.
 */
const articleLine = (index: number): DynamicLine[] => [{ id: 'l1', dataId: doctorArticles[index].id, dynamicType: 'ARTICLE', articleData: articleRow(doctorArticles[index]) }]
/**
 * The index is a position in the drug table, not the number in a drug's id.
 */
const drugLine = (index: number): DynamicLine[] => [{ id: 'l1', dataId: drugs[index].id, dynamicType: 'DRUG', drugData: drugs[index] }]
/**
 * The id must exist in the consultations seed. The `!` silences the compiler, so a mistyped id
 * would show up only as absent serviceData.
 */
const serviceLine = (id: string): DynamicLine[] => [{ id: 'l1', dataId: id, dynamicType: 'SERVICE', serviceData: doctorServices.find(service => service.id === id)! }]

/**
 * Picks four fields for the card instead of embedding the whole broadcast; the index is the
 * position in the broadcast table.
 */
function liveLine(index: number): DynamicLine[] {
  const { id, broadcastCoverImgUrl, broadcastSubject, broadcastStartDate, broadcastEndDate } = broadcasts[index]
  return [{ id: 'l1', dataId: id, dynamicType: 'BROADCAST', broadcastData: { broadcastCoverImgUrl, broadcastSubject, broadcastStartDate, broadcastEndDate } }]
}

/** `likes` and `readers` are those from before the server started. */
const post = (
  id: string,
  doctorId: string,
  hours: number,
  scopeType: DoctorDynamic['scopeType'],
  dynamicContent: string,
  dtlList: DynamicLine[],
  [readers, likes, favourites] = [320, 18, 6],
): DoctorDynamic => ({
  id,
  ...authorOf(doctorId),
  dynamicContent,
  dynamicType: dtlList[0]?.dynamicType ?? 'IMG_TEXT',
  scopeType,
  publishTime: hoursAgo(hours),
  viewCnt: readers,
  thumbUpCnt: likes,
  collectCnt: favourites,
  dtlList,
})

// Of those that aren't public the patients were reminded.
dynamics.push(
  post('dy1', '2001', 3, 'ALL', '天气转凉，很多老朋友的血糖又开始波动了。早晚各测一次，记下来，复诊时带给我看。', articleLine(0)),
  post(
    'dy7',
    '2007',
    20,
    'PUBLIC',
    '<p>换季咳嗽别硬扛。出现下面三种情况，请<b>当天就诊</b>：</p><p>1. 咳嗽伴发热超过三天；</p><p>2. 夜里憋醒、不能平躺；</p><p>3. 痰中带血。</p><p>其余情况多喝温水、保持室内湿度，一般一到两周会好转。</p>',
    pictures(scene(8), ['poster-01', 750, 1334]),
    [1204, 96, 41],
  ),
  post('dy2', '2002', 27, 'ALL', '今天门诊给大家演示了正确的家庭血压测量方法，几张图分享给没能来的朋友。', pictures(scene(3), scene(5), scene(2))),
  post('dy8', '2008', 44, 'PUBLIC', '秋冬是流感高发季，六个月以上的宝宝都可以接种疫苗。', [], [88, 3, 0]),
  post('dy4', '2001', 50, 'ALL', '这周直播聊聊糖尿病饮食的常见误区，错过了也可以看回放。', liveLine(0)),
  post('dy5', '2002', 60, 'ALL', '血压平稳的朋友也要按时服药，别自行停药。', drugLine(6)),
  post('dy6', '2005', 70, 'ALL', '头痛、失眠反复发作？可以先在线和我聊聊。', serviceLine('svc-2005-1')),
  post('dy3', '2008', 75, 'ALL', '宝宝秋季腹泻怎么办？先别慌，注意补水，看好这三个信号。', pictures(scene(7))),
  post('dy9', '2010', 99, 'PUBLIC', '湿疹反复？洗澡水温别超过38℃，三分钟内涂上保湿霜，比什么药膏都管用。', drugLine(20), [640, 52, 17]),
  post('dy10', '2001', 130, 'PUBLIC', '新开了血糖解读，上传近一周的记录就行，不收费。', serviceLine('svc-2001-4'), [2310, 188, 75]),
  post('dy11', '2005', 170, 'PUBLIC', '上周的失眠门诊直播可以回看了。', liveLine(3), [512, 30, 22]),
  post('dy12', '2002', 200, 'PUBLIC', '在家量血压，先读这一篇。', articleLine(1), [903, 77, 64]),
)

/**
 * The age is given in days and converted, so 2 becomes 48 hours ago. The only recipient is account
 * 1001, whose name is looked up at load; her account must therefore exist by then.
 */
const send = (id: string, doctorId: string, days: number, content: Pick<DoctorSend, 'msgType' | 'msgContent' | 'fileList' | 'articleList'>): DoctorSend => ({
  id,
  ...authorOf(doctorId),
  createDate: hoursAgo(days * 24),
  sendScopeType: 'PART',
  sendUserList: [{ id: '1001', toUserId: '1001', toUserName: personOf('1001')!.userName }],
  ...content,
})

// The five pictures of ds1 use the same file as thumbnail and original. ds2 carries the article at
// index 1, da2, by the same doctor 2002.
doctorSends.push(
  send('ds1', '2001', 2, {
    msgType: 'IMG_TEXT',
    msgContent: '各位糖友，下周三上午九点在人民医院三楼会议室有一堂饮食课，现场教大家搭配一日三餐，欢迎带家属参加。',
    fileList: ['article-01', 'article-02', 'article-07', 'article-08', 'article-09'].map((file, index) => ({
      id: `ds1-${index}`,
      thumbnailUrl: `/static/seed/${file}.png`,
      originFileUrl: `/static/seed/${file}.png`,
    })),
  }),
  send('ds2', '2002', 6, { msgType: 'ARTICLE', msgContent: '很多朋友在家量的血压和门诊差得多，多半是姿势不对。', articleList: [articleRow(doctorArticles[1])] }),
)
