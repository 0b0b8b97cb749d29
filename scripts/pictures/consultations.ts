/*
 * Composes the explaining panels and the sample reports out of the shared shapes, keyed by the
 * address that each picture is drawn to. The panels share one card with a title, and most fill it
 * with a row of three discs; the samples put a sheet of paper into a camera's frame. Positions are
 * plain numbers in the picture's own units, so text that grows longer isn't moved or wrapped.
 */
import { person } from './portraits.ts'
import { ACCENT, blend, box, disc, faint, GREEN, icon, line, lit, move, picture, raised, TEXT, within, words, type Pictures } from './shapes.ts'

// What a consultation is explained with: the panels of the quick one before a diagnosis, and how to photograph a report.

const MUTED = '#5f6b66'
const left = { anchor: 'start' }

/**
 * The card is inset by 24 at the sides and 12 above and below, and the title takes the space down
 * to about y 92. With `three` at y 174, the discs begin at 124 and the notes stand at 310, above
 * the card's end at 338.
 */
const panel = (height: number, title: string, ...shapes: (string | string[])[]) =>
  picture(750, height, box(24, 12, 702, height - 24, '#ffffff', 24), box(56, 56, 10, 36, lit(GREEN), 5), words(82, 87, title, 36, TEXT, { weight: 700, ...left }), ...shapes)

/** Three things side by side, each with a few words below. */
const three = (y: number, colour: string, items: [name: string, text: string, note: string][]) =>
  items.map(([name, text, note], i) => {
    // Centres at 145, 375 and 605: the middle one is the middle of the 750 wide panel.
    const x = 145 + i * 230
    return raised(disc(x, y, 50, lit(colour)), colour) + icon(name, x, y, 54, '#ffffff', 1.8) + words(x, y + 98, text, 28) + words(x, y + 136, note, 24, MUTED)
  })

/**
 * One arrow in each gap of `three`: discs of radius 50 leave 195 to 325 free, with 260 as the
 * middle. It needs the same `y` as the row.
 */
const arrows = (y: number) => [260, 490].map(x => line(`M${x - 10} ${y - 12} L${x + 4} ${y} L${x - 10} ${y + 12}`, '#a9cdb8', 5))

/**
 * Name, result and reference range. The sample sets them at x 92, 290 and 400, in rows 52 apart
 * from y 284 to 492; each result lies within its range.
 */
const REPORT: [string, string, string][] = [
  ['白细胞计数', '6.2', '3.5-9.5'],
  ['红细胞计数', '4.6', '3.8-5.1'],
  ['血红蛋白', '132', '115-150'],
  ['血小板计数', '218', '125-350'],
  ['空腹血糖', '5.4', '3.9-6.1'],
]

/**
 * Gives a flat list, since `photographed` takes single strings while a row of shapes comes as an
 * array.
 */
const paper = (title: string, ...shapes: (string | string[])[]) => [
  raised(box(60, 60, 480, 680, '#ffffff', 6)),
  words(300, 124, title, 32, TEXT, { weight: 700 }),
  words(92, 172, '姓名：张三　性别：男　年龄：45', 20, MUTED, left),
  line('M92 192 H508', '#9aa6a0', 2),
  ...shapes.flat(),
]
/** The whole sheet lies within the frame: that is what the sample is to show. */
const photographed = (...shapes: string[]) =>
  picture(600, 860, box(0, 0, 600, 860, '#dfe9e4'), shapes, line('M34 84 V34 H84 M516 34 H566 V84 M566 716 V766 H516 M84 766 H34 V716', GREEN, 8), words(300, 824, '拍全整张报告，文字清晰、不反光', 28, TEXT))

export const consultationPictures: Pictures = {
  'imgs/doctorIM/before-what.png': panel(
    350,
    '就诊之前，先问清楚',
    ['该不该去医院？', '挂哪个科？', '要提前做哪些准备？'].map((text, i) => disc(74, 148 + i * 58, 7, lit(ACCENT)) + words(98, 158 + i * 58, text, 30, TEXT, left)),
    move(448, 58, within(242, 254, 24, box(0, 0, 242, 254, blend('#d9f1e3', '#a9dcc0')), person({ head: 'bob', clothes: GREEN, coat: true }, -2, 4, 0.62))),
  ),
  'imgs/doctorIM/before-who.png': panel(
    350,
    '适合这些情况',
    three(174, '#4a90d9', [['help', '小病拿不准', '先听医生怎么说'], ['file-search', '报告看不懂', '请医生来解读'], ['map-search', '不知挂哪科', '少走冤枉路']]),
  ),
  'imgs/doctorIM/before-how.png': panel(
    350,
    '三步开始咨询',
    three(174, GREEN, [['user-plus', '选择就诊人', '完善健康信息'], ['wallet', '支付费用', '首单有优惠'], ['messages', '开始沟通', '文字图片随时问']]),
    arrows(174),
  ),
  'imgs/doctorIM/before-trust.png': panel(
    350,
    '放心咨询',
    three(174, '#f2a33a', [['certificate', '执业医生', '来自正规医院'], ['shield-lock', '隐私保护', '病情资料不公开'], ['receipt-refund', '未接诊可退', '费用原路退回']]),
  ),

  'imgs/file/sample-1.png': photographed(
    ...paper(
      '检验报告单',
      ['项目', '结果', '参考范围'].map((text, i) => words([92, 290, 400][i], 232, text, 22, MUTED, left)),
      REPORT.map((row, y) => row.map((text, i) => words([92, 290, 400][i], 284 + y * 52, text, 24, TEXT, left)).join('')),
      words(92, 690, '检验日期：2026-05-12', 20, MUTED, left),
    ),
  ),
  'imgs/file/sample-2.png': photographed(
    ...paper(
      '超声检查报告单',
      [100, 306].map(x => box(x, 216, 194, 168, '#1d2b30', 4) + faint(0.5, line(`M${x + 97} 226 L${x + 30} 366 M${x + 97} 226 L${x + 164} 366`, '#9fb8bd', 3), disc(x + 97, 318, 34, '#c9d8db'))),
      words(92, 436, '检查所见：', 24, TEXT, { weight: 700, ...left }),
      words(92, 480, '肝脏形态大小正常，回声均匀。', 24, TEXT, left),
      words(92, 520, '胆囊壁光滑，未见结石。', 24, TEXT, left),
      words(92, 580, '检查提示：', 24, TEXT, { weight: 700, ...left }),
      words(92, 624, '肝胆未见明显异常。', 24, TEXT, left),
      words(92, 690, '检查日期：2026-05-12', 20, MUTED, left),
    ),
  ),
}
