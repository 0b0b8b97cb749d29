/*
 * Holds the articles, the live broadcasts and the lectures in writing. Articles are unfolded from
 * short rows of title, category, paragraphs and link, and most of their other fields follow from
 * the row's position. Broadcasts are written out in full, and their ids are the keys of lectures,
 * so the two have to be changed together. Dates are worked out once, when the module loads, while
 * a broadcast's status is a fixed value that doesn't follow the clock.
 */
import { addDays, addMinutes, formatDate, timeStamp } from '@/common/dates'
import { newsCatalogId } from '@/common/settings'
import type { ArticleCategory, CmsArticle, LiveBroadcast } from '@/features/articles/records'

// What the content system and the live platform hold.

export const articleCategories: ArticleCategory[] = [
  { id: newsCatalogId, categoryName: '健康资讯' },
  { id: 'live_video', categoryName: '直播' },
  { id: 'his_video', categoryName: '视频' },
  { id: 'chronic', categoryName: '慢病管理' },
  { id: 'diet', categoryName: '合理膳食' },
]

/** An article on a web site. */
export const LONG_PRESCRIPTIONS = '/weixinH5/article/long-prescriptions.html'

/**
 * Counts days back from today, so a negative number lies ahead. The pattern may carry a fixed
 * time, since its digits are meant to stand as they are: day(-1, 'yyyy-MM-dd 19:30:00') is
 * tomorrow evening at half past seven.
 */
const day = (ago: number, pattern = 'yyyy-MM-dd') => formatDate(addDays(new Date(), -ago), pattern)

/** Those on a site of their own have its address. */
const texts: [title: string, category: string, paragraphs: string[], link?: string][] = [
  [
    '糖友的一餐怎么搭？记住“<b>餐盘法则</b>”',
    'diet',
    ['把餐盘分成两半：一半放蔬菜，另一半平分给主食和优质蛋白。', '主食优先选择全谷物和杂豆，先吃菜、再吃肉、最后吃主食，餐后血糖会更平稳。'],
  ],
  ['每天快走30分钟，身体会有哪些变化', newsCatalogId, ['坚持四周，多数人的静息心率会下降，睡眠也更沉。', '以“能说话、不能唱歌”的强度为宜，运动前后各留5分钟热身和放松。']],
  ['在家量血压，这五步一步都不能少', 'chronic', ['测量前静坐5分钟，不喝咖啡、不憋尿。', '袖带与心脏同高，连续测量两次，取平均值并记录下来，复诊时带给医生。']],
  ['总是睡不好？先从这三个习惯改起', newsCatalogId, ['固定起床时间，周末也不例外。', '睡前一小时放下手机；午后不再喝浓茶和咖啡。']],
  ['护心有方：他汀类药物该什么时候吃', 'chronic', ['多数他汀每天一次，固定时间即可；短效品种宜在晚间服用。', '服药期间出现不明原因的肌肉酸痛，请及时联系医生或药师。']],
  ['流感疫苗几月打最合适？药师一次讲清', newsCatalogId, ['每年9月至11月接种最佳，错过了也可以补种。', '老人、儿童和慢病患者是优先接种人群。']],
  ['一天八杯水是真的吗', 'diet', ['轻体力活动的成年人每天饮水1500至1700毫升即可。', '心衰、肾病患者的饮水量请听从医生安排。']],
  ['给爸妈的秋冬养生清单', newsCatalogId, ['添衣护好头颈和膝盖，晨练等太阳出来再去。', '家中常备体温计、血压计，定期检查药品有效期。']],
  ['家庭药箱怎么整理？过期药这样处理', 'chronic', ['按内服、外用分开放置，保留说明书和外包装。', '过期药品可以送到附近的澄禾大药房回收。']],
  ['长时间看屏幕，这样保护你的眼睛', 'his_video', ['每看屏幕20分钟，向6米外远眺20秒。', '眼睛干涩时可使用不含防腐剂的人工泪液。'], '/static/seed/eyes.mp4'],
  ['慢病患者长处方，一次最多可以开多久', 'chronic', ['病情稳定的慢病患者，一次可以开具最长十二周的用药量。'], LONG_PRESCRIPTIONS],
]

/**
 * The first row becomes art1 with article-01.png, yesterday's date and 286 thumbUps. The eleventh,
 * with index 10, is 31 days old, has 286 - 230 = 56 and starts again at article-01.png, as there
 * are ten pictures in turn. A fourteenth row would bring thumbUps below zero. Each row needs at
 * least one paragraph, which is also its description, and a category listed above, or the lookup
 * of its name throws.
 */
export const articles: CmsArticle[] = texts.map(([title, categoryId, paragraphs, link = ''], index) => ({
  id: `art${index + 1}`,
  title,
  content: paragraphs.map(text => `<p>${text}</p>`).join(''),
  description: paragraphs[0],
  image: `/static/seed/article-${String((index % 10) + 1).padStart(2, '0')}.png`,
  link,
  categoryId,
  categoryName: articleCategories.find(({ id }) => id === categoryId)!.categoryName,
  srcFrom: '澄禾健康',
  updateDate: day(index * 3 + 1),
  thumbUps: 286 - index * 23,
  thumbUpFlag: '0',
}))

/**
 * Takes a single digit, as the 0 before it is fixed.
 */
const cover = (index: number) => `/static/seed/live-0${index}.png`
const platform = { businessSysCode: 'MYZB', businessSystemCode: 'MYZB' }

/**
 * In broadcastUserInfo commas part the speakers, and dashes part name, workplace and department;
 * live2 has two speakers. live1 began 20 minutes before the load and ends 70 minutes after it, so
 * it is under way for a server just started.
 */
export const broadcasts: LiveBroadcast[] = [
  {
    id: 'live1',
    broadcastSubject: '糖尿病饮食误区大盘点',
    broadcastCoverImgUrl: cover(1),
    broadcastStatus: 'BROADCAST_UNDERWAY',
    broadcastUserInfo: '陈志远-澄江市人民医院-内分泌科',
    broadcastVisitNumber: 1286,
    broadcastStartDate: timeStamp(addMinutes(new Date(), -20)),
    broadcastEndDate: timeStamp(addMinutes(new Date(), 70)),
    ...platform,
  },
  {
    id: 'live2',
    broadcastSubject: '高血压患者如何平稳过冬',
    broadcastCoverImgUrl: cover(2),
    broadcastStatus: 'BROADCAST_CREATE',
    broadcastUserInfo: '林晓雯-澄江市人民医院-心血管内科,赵明华-澄禾大药房-药事部',
    broadcastVisitNumber: 0,
    broadcastStartDate: day(-1, 'yyyy-MM-dd 19:30:00'),
    broadcastEndDate: day(-1, 'yyyy-MM-dd 21:00:00'),
    ...platform,
  },
  {
    id: 'live3',
    broadcastSubject: '这些药不能一起吃，药师教你看说明书',
    broadcastCoverImgUrl: cover(3),
    broadcastStatus: 'BROADCAST_FINISH',
    broadcastUserInfo: '赵明华-澄禾大药房-药事部',
    broadcastVisitNumber: 3520,
    broadcastStartDate: day(6, 'yyyy-MM-dd 19:30:00'),
    broadcastEndDate: day(6, 'yyyy-MM-dd 21:00:00'),
    ...platform,
  },
  {
    id: 'live4',
    broadcastSubject: '失眠门诊：睡个好觉并不难',
    broadcastCoverImgUrl: cover(4),
    broadcastStatus: 'BROADCAST_FINISH',
    broadcastUserInfo: '马建平-澄江大学附属医院-神经内科',
    broadcastVisitNumber: 2748,
    broadcastStartDate: day(13, 'yyyy-MM-dd 19:30:00'),
    broadcastEndDate: day(13, 'yyyy-MM-dd 21:00:00'),
    ...platform,
  },
]

/** What each of them tells, for whoever can't listen. */
export const lectures: Record<string, string[]> = {
  live1: [
    '误区一：不吃糖，血糖就不会高。米饭、面条和馒头同样会变成葡萄糖，主食要定量。',
    '误区二：水果一口都不能吃。血糖平稳时，两餐之间可以吃拳头大小的一份。',
    '误区三：无糖食品可以放开吃。无糖饼干里仍有淀粉和油脂，请看营养成分表。',
    '误区四：少吃一顿，药也停一顿。请按医生的安排吃饭和用药，避免低血糖。',
  ],
  live2: ['天冷时血压为什么更高，早晨出门前该做什么。', '在家测量：固定时间，先静坐五分钟，记下每一次的读数。', '血压高了或低了，都先联系医生，不自己加药、停药。'],
  live3: [
    '两种感冒药不要一起吃：成分常常重复，过量会伤肝。',
    '服用头孢类药物期间和停药后一周内，不喝酒。',
    '左甲状腺素钠片空腹服用，与钙片、铁剂间隔至少四小时。',
    '已经在长期用药的人，买新药前先把药名告诉医生或药师。',
  ],
  live4: [
    '每天同一时间起床，周末也不例外。',
    '躺下二十分钟还睡不着，就起来坐一会儿，困了再上床。',
    '午后不喝浓茶和咖啡，睡前一小时放下手机。',
    '安眠药按医嘱服用，不自己加量，也不突然停药。',
  ],
}
