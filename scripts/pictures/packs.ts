/*
 * Turns a shelf drug into SVG markup, built up as strings in which whatever comes later is painted
 * over what came before. medicine bundles the drug with a colour pair and a face number into a
 * Pack, then hands it to the drawing that the ending of its name selects in FORMS. Many of those
 * drawings put a carton down first and add the loose contents in front of it, while devices, jars
 * and bottles stand without one. medicinePicture sets the result on a tinted ground with a shadow
 * below it.
 */
import type { ShelfDrug } from '../../server/tables/drugs.ts'
import { blend, box, darker, disc, faint, icon, lighter, line, lit, mix, move, oval, picture, raised, ring, shape, within, words } from './shapes.ts'

// A medicine as it stands on the shelf: its pack, with what is inside before it. In a square of 400.

/** The pack's own colour and a second one that goes with it. */
const COLOURS = [
  ['#3ba864', '#f2b84b'],
  ['#4a90d9', '#7fd0e0'],
  ['#e96a3e', '#fbc05d'],
  ['#8b7bd8', '#f09ac0'],
  ['#2fa8a0', '#a5d86e'],
  ['#e0567a', '#fba98a'],
  ['#3f6fc0', '#f2766b'],
  ['#e39a2b', '#f4d35e'],
  ['#5b8def', '#a78bfa'],
  ['#c74b50', '#f2b84b'],
  ['#4fae8b', '#5aa7e0'],
]
/**
 * Keyed by the drug's kind; carton and label paint the sign in white. The key is a plain string,
 * so the compiler doesn't ask for a new kind to be added here, and a kind without an entry passes
 * undefined to icon.
 */
const SIGNS: Record<string, string> = {
  内分泌: 'droplet',
  心血管: 'heartbeat',
  感冒发热: 'temperature',
  呼吸: 'lungs',
  抗过敏: 'flower',
  抗感染: 'shield-plus',
  消化: 'leaf',
  维生素与矿物质: 'sun',
  外用: 'hand-stop',
  医疗器械: 'plus',
}

/**
 * Put together once in medicine and handed on unchanged, so a carton and what lies in front of it
 * share the same two colours.
 */
interface Pack {
  drug: ShelfDrug
  colour: string
  second: string
  /** Which of the faces the pack has. */
  layout: number
}

/** A name that would be small on one line breaks before the form of the medicine. */
const nameLines = (name: string, width: number) =>
  name.length > width / 30 ? name.split(/(?=肠溶胶囊|阴道泡腾胶囊|注射液|鼻喷雾剂|咀嚼片|口服溶液|糖浆)/) : [name]

/**
 * Sets the name from a left edge at x, with y as the baseline of its first line, and the spec 24
 * below the last one. The width decides both the break and the size of the type.
 */
const name = ({ drug }: Pack, x: number, y: number, width: number, colour: string, largest = 46) => {
  const lines = nameLines(drug.drugName, width)
  // A Chinese character is as wide as its type size, so the width divided by the longest line just
  // fits. 奥美拉唑肠溶胶囊 on a carton, 232 wide, has 8 characters, more than 232 / 30, and breaks into 4
  // and 4; 232 / 4 is 58, so the carton's limit of 38 decides.
  const size = Math.min(largest, width / Math.max(...lines.map(text => text.length)))
  return (
    lines.map((text, i) => words(x, y + i * size * 1.15, text, size, colour, { weight: 700, anchor: 'start' })).join('') +
    words(x, y + (lines.length - 1) * size * 1.15 + 24, drug.spec, 17, colour, { anchor: 'start' })
  )
}

/**
 * Red for OTC_A, green for whatever else begins with OTC. Other drugs get an empty string, which
 * can be joined to the rest of the markup without a trace.
 */
const otcMark = ({ drug }: Pack, x: number, y: number) =>
  drug.otcType.startsWith('OTC')
    ? oval(x, y, 21, 12, drug.otcType === 'OTC_A' ? '#e23d3d' : '#2f9e57') + words(x, y + 5, 'OTC', 14, '#ffffff', { weight: 700 })
    : ''

/**
 * Each face fills a front of 280 by 190. The order counts: carton writes in white on number 1, and
 * medicine keeps long names to numbers 1 and 2. A new face needs colour around (44, 164), where
 * carton puts its white sign.
 */
const FACES = [
  ({ colour, second }: Pack) =>
    box(0, 0, 280, 190, '#ffffff') +
    shape('M0 136 C80 110 170 178 280 126 V190 H0 Z', lit(colour)) +
    line('M0 130 C80 104 170 172 280 120', second, 5),
  ({ colour, second }: Pack) => box(0, 0, 280, 190, lit(colour)) + faint(0.9, disc(262, 168, 84, second)) + faint(0.35, disc(262, 168, 110, second)),
  ({ colour, second }: Pack) =>
    box(0, 0, 280, 190, blend('#ffffff', lighter(colour, 0.86))) +
    box(0, 0, 14, 190, colour) +
    box(14, 0, 5, 190, second) +
    shape('M19 190 V150 H280 V190 Z', colour),
  ({ colour, second }: Pack) =>
    box(0, 0, 280, 190, '#ffffff') +
    shape('M150 190 L280 112 V190 Z', colour) +
    shape('M104 190 H134 L280 102 V84 Z', second) +
    disc(44, 164, 21, colour),
]

/**
 * The top and the side are slanted by 30, so the front starts 30 lower and everything printed on
 * it is placed inside that move.
 */
const carton = (pack: Pack) => {
  const coloured = pack.layout === 1
  const edge = coloured ? pack.colour : mix('#ffffff', pack.colour, 0.2)
  // The width has to be the 232 that name gets below and medicine tests, or the start height and
  // the largest size would be chosen for the wrong number of lines.
  const twoLines = nameLines(pack.drug.drugName, 232).length > 1
  return move(
    42,
    96,
    raised(
      shape('M0 30 L30 0 H310 L280 30 Z', lighter(edge, 0.35)) +
        shape('M280 30 L310 0 V190 L280 220 Z', darker(edge, 0.16)) +
        move(
          0,
          30,
          within(280, 190, 0, FACES[pack.layout](pack)) +
            name(pack, 30, twoLines ? 58 : 78, 232, coloured ? '#ffffff' : darker(pack.colour, 0.45), twoLines ? 38 : 46) +
            icon(SIGNS[pack.drug.kind], 44, 164, 30, '#ffffff', 1.8) +
            otcMark(pack, 252, 18),
        ),
      pack.colour,
      10,
    ),
  )
}

/**
 * Two rows of four pockets, the columns alternating between the two colours. The last pocket of
 * the lower row is plain grey, as if its tablet had been taken. The small white discs sit up and
 * to the left of each centre as a shine.
 */
const blister = ({ colour, second }: Pack) =>
  move(
    186,
    268,
    raised(
      box(0, 0, 176, 92, blend('#f5f8fa', '#cfd9df'), 12) +
        [0, 1, 2, 3]
          .flatMap(x =>
            [0, 1].map(
              y =>
                disc(27 + x * 41, 27 + y * 38, 14, x === 3 && y === 1 ? '#c3ced5' : lit(x % 2 ? colour : lighter(second, 0.1))) +
                disc(23 + x * 41, 22 + y * 38, 4, '#ffffff', 'opacity=".6"'),
            ),
          )
          .join(''),
    ),
    1,
    -7,
  )

/**
 * A capsule is drawn around (0, 0), so each listed point is its middle and the turn doesn't shift
 * it. The halves end in arcs of 15, half the height of 30: from -21 the left one reaches -36, the
 * edge of the white box beneath.
 */
const capsules = ({ colour, second }: Pack) =>
  [
    [218, 322, -18],
    [292, 300, 24],
    [318, 344, -8],
  ]
    .map(([x, y, turn]) =>
      move(
        x,
        y,
        raised(
          box(-36, -15, 72, 30, '#ffffff', 15) +
            shape('M0 -15 H-21 a15 15 0 0 0 0 30 H0 Z', lit(colour)) +
            shape('M0 -15 H21 a15 15 0 0 1 0 30 H0 Z', lit(lighter(second, 0.35))) +
            faint(0.55, box(-26, -10, 50, 5, '#ffffff', 3)),
          colour,
          4,
        ),
        1,
        turn,
      ),
    )
    .join('')

/**
 * The first sachet takes the pack's colour and the second one the other colour. Their corners
 * overlap, and the later entry lies on top.
 */
const sachets = ({ colour, second }: Pack) =>
  [
    [216, 256, -10],
    [276, 262, 8],
  ]
    .map(([x, y, turn], i) =>
      move(
        x,
        y,
        raised(
          box(0, 0, 72, 100, blend('#ffffff', lighter(i ? second : colour, 0.55)), 4) +
            box(0, 0, 72, 14, i ? second : colour, 4) +
            box(0, 90, 72, 10, i ? second : colour, 4) +
            disc(36, 52, 17, lit(i ? second : colour)) +
            icon('leaf', 36, 52, 22, '#ffffff'),
        ),
        1,
        turn,
      ),
    )
    .join('')

/**
 * The pen lies along the x axis and is tilted as a whole. Its end pieces reach 4 into the barrel,
 * from 126 and up to 4, so that no gap shows at the rounded corners.
 */
const pen = ({ colour, second }: Pack) =>
  move(
    150,
    340,
    raised(
      box(0, -14, 130, 28, lit(colour), 10) +
        box(126, -11, 60, 22, blend('#ffffff', '#cfe0ea'), 4) +
        box(140, -6, 38, 12, second, 3) +
        box(186, -5, 16, 10, '#b9c7d0', 3) +
        box(-20, -9, 24, 18, darker(colour), 5) +
        line('M202 0 H222', '#8fa3ad', 3),
    ),
    1,
    -12,
  )

/**
 * The white nozzle needs its tinted outline because it stands in front of a carton that may be
 * white itself. The collar comes last and covers the nozzle just above the bottle.
 */
const spray = ({ colour, second }: Pack) =>
  move(
    270,
    196,
    raised(
      box(0, 66, 74, 110, blend('#ffffff', lighter(colour, 0.6)), 14) +
        box(0, 100, 74, 44, colour) +
        icon('wind', 37, 122, 32, '#ffffff') +
        shape('M14 66 V44 H26 V14 Q37 4 48 14 V44 H60 V66 Z', '#ffffff', `stroke="${lighter(colour, 0.6)}" stroke-width="2"`) +
        box(6, 50, 62, 12, second, 6),
    ),
  )

/**
 * The bands follow the slope of the tube, whose half height falls from 40 to 32 over a length of
 * 212: at 84 that gives about 37. The name stays on one line within 114, so five characters still
 * get size 22 and six get 19.
 */
const tube = (pack: Pack) =>
  move(
    70,
    300,
    raised(
      shape('M0 -40 L212 -32 L232 -16 V16 L212 32 L0 40 Z', blend('#ffffff', lighter(pack.colour, 0.7))) +
        box(-12, -42, 16, 84, lighter(pack.colour, 0.3), 3) +
        shape('M30 -39 L84 -37 V37 L30 39 Z', pack.colour) +
        shape('M84 -37 L94 -36.6 V36.6 L84 37 Z', pack.second) +
        box(230, -20, 40, 40, lit(pack.colour), 6) +
        [238, 247, 256].map(x => line(`M${x} -14 V14`, darker(pack.colour), 2)).join('') +
        icon('plus', 57, 0, 34, '#ffffff', 3) +
        words(104, 8, pack.drug.drugName, Math.min(22, 114 / pack.drug.drugName.length), darker(pack.colour, 0.4), { weight: 700, anchor: 'start' }),
      pack.colour,
      8,
    ),
    1.05,
    -6,
  )

/**
 * Shared by jar and syrup, which pass their own full width. The name keeps 14 free on both sides,
 * so the jar's 188 leaves 160 and a name may break here at 6 characters that stays whole on a
 * carton. Sign and OTC mark share the middle of the bottom strip of 34.
 */
const label = (pack: Pack, x: number, y: number, width: number, height: number) =>
  box(x, y, width, height, '#ffffff') +
  box(x, y, width, 12, pack.second) +
  box(x, y + height - 34, width, 34, pack.colour) +
  icon(SIGNS[pack.drug.kind], x + 26, y + height - 17, 24, '#ffffff') +
  name(pack, x + 14, y + 44, width - 28, darker(pack.colour, 0.45), 40) +
  otcMark(pack, x + width - 26, y + height - 17)

/**
 * The pale shine is drawn before the label, which therefore covers its middle, and the loose
 * tablets come last. The score on each tablet is as long as its radius.
 */
const jar = (pack: Pack) =>
  raised(
    box(106, 112, 188, 224, blend(lighter(pack.colour, 0.75), lighter(pack.colour, 0.35)), 30) +
      box(120, 62, 160, 58, lit(pack.colour), 12) +
      [136, 156, 176, 196, 216, 236, 256].map(x => line(`M${x + 4} 74 V108`, darker(pack.colour, 0.1), 3)).join(''),
    pack.colour,
    10,
  ) +
  faint(0.35, box(120, 126, 10, 196, '#ffffff', 5)) +
  label(pack, 106, 164, 188, 126) +
  [
    [316, 330, 17],
    [344, 310, 14],
    [86, 334, 16],
  ]
    .map(([x, y, radius]) =>
      raised(disc(x, y, radius, lit(pack.second)) + line(`M${x - radius / 2} ${y} H${x + radius / 2}`, darker(pack.second, 0.12), 2), pack.colour, 3),
    )
    .join('')

/**
 * The measuring cup is see-through in effect only: its syrup is a second shape whose corners lie
 * on the slanted sides. At a height of 314 the side has moved in from 296 to about 299.
 */
const syrup = (pack: Pack) =>
  raised(
    shape(
      'M164 92 H236 V128 C236 146 284 148 284 184 V320 a18 18 0 0 1 -18 18 H134 a18 18 0 0 1 -18 -18 V184 C116 148 164 146 164 128 Z',
      blend('#c98a4f', '#7c4a24'),
    ) + box(156, 52, 88, 50, lit(pack.colour), 9),
    pack.colour,
    10,
  ) +
  label(pack, 116, 176, 168, 152) +
  raised(shape('M296 300 H356 L348 338 H304 Z', blend('#ffffff', '#d9e6ec')) + shape('M299 314 H353 L348 338 H304 Z', '#a8683a'), pack.colour, 4)

/**
 * The hose is drawn between the cuff and the case, so the case hides its end at x 206. Both
 * readings are fixed and end at 196, which keeps their last digits in one column.
 */
const bloodPressureMonitor = (pack: Pack) =>
  raised(
    shape('M230 120 C250 60 350 70 352 130 L352 226 C340 250 250 250 236 226 Z', blend('#6f8796', '#455966')) +
      oval(294, 122, 56, 28, '#33444f') +
      box(270, 168, 56, 30, '#ffffff', 5, 'opacity=".85"'),
  ) +
  line('M236 230 C210 260 232 300 206 300', '#4b5c66', 8) +
  raised(box(40, 130, 190, 190, blend('#ffffff', '#dfe8ee'), 26), pack.colour, 10) +
  box(60, 150, 150, 104, blend('#dcefe8', '#bcdccf'), 10) +
  words(196, 194, '118', 44, '#27443a', { weight: 700, anchor: 'end' }) +
  words(196, 240, '76', 40, '#27443a', { weight: 700, anchor: 'end' }) +
  icon('heart-filled', 84, 226, 22, '#e0567a') +
  disc(98, 288, 19, lit(pack.colour)) +
  words(126, 296, pack.drug.drugName, 18, '#5c6f79', { anchor: 'start', weight: 700 })

/**
 * Everything on the meter is placed relative to the moved body, around its middle at x 90. The box
 * of strips comes after the move and uses the coordinates of the whole square, so its text stands
 * at 302 + 62 / 2 = 333.
 */
const glucoseMeter = (pack: Pack) =>
  move(
    112,
    56,
    raised(
      shape('M20 40 C20 -6 160 -6 160 40 L148 250 C146 286 34 286 32 250 Z', blend('#ffffff', '#d9e4f2')) +
        box(76, 262, 28, 50, '#ffffff', 3) +
        box(76, 292, 28, 20, pack.second, 3),
      pack.colour,
      10,
    ) +
      box(42, 34, 96, 92, blend('#dcefe8', '#bcdccf'), 10) +
      words(90, 92, '5.6', 48, '#27443a', { weight: 700 }) +
      words(90, 116, 'mmol/L', 15, '#27443a') +
      disc(90, 172, 25, lit(pack.colour)) +
      icon('droplet', 90, 172, 28, '#ffffff') +
      words(90, 232, pack.drug.drugName, 24, '#5c6f79', { weight: 700 }),
  ) +
  raised(box(302, 236, 62, 100, lit(pack.colour), 10) + box(302, 226, 62, 24, darker(pack.colour), 8)) +
  words(333, 300, '试纸', 20, '#ffffff', { weight: 700 })

/**
 * Drawn lying down and then turned by -38; the name stays outside the move so that it reads level.
 * The grey tip repeats the last arcs of the outline and so covers its end exactly.
 */
const thermometer = (pack: Pack) =>
  move(
    60,
    300,
    raised(
      shape(
        'M0 -32 a32 32 0 0 0 0 64 H170 C200 32 214 12 250 9 H296 a9 9 0 0 0 0 -18 H250 C214 -12 200 -32 170 -32 Z',
        blend('#ffffff', lighter(pack.colour, 0.55)),
      ) + shape('M256 9 H296 a9 9 0 0 0 0 -18 H256 Z', '#a9b7c0'),
      pack.colour,
      10,
    ) +
      box(26, -20, 96, 40, blend('#dcefe8', '#bcdccf'), 8) +
      words(74, 12, '36.5', 32, '#27443a', { weight: 700 }) +
      disc(148, 0, 13, lit(pack.colour)),
    1.08,
    -38,
  ) + words(268, 322, pack.drug.drugName, 32, darker(pack.colour, 0.3), { weight: 700 })

/**
 * The straps come first, because the mask has to hide the ends that reach under it.
 */
const mask = ({ colour }: Pack) =>
  move(
    188,
    262,
    line('M8 20 C-30 10 -26 84 10 72 M152 20 C190 10 186 84 150 72', '#ffffff', 5) +
      raised(shape('M4 14 Q80 -14 156 14 V72 Q80 118 4 72 Z', blend('#ffffff', lighter(colour, 0.5)))) +
      [30, 46, 62].map(y => line(`M8 ${y} Q80 ${y + 10} 152 ${y}`, lighter(colour, 0.4), 2.5)).join(''),
    1,
    -4,
  )

/** The forms of medicine, by what their names end with; the first that fits is drawn. */
const FORMS: [RegExp, (pack: Pack) => string][] = [
  [/血压计$/, bloodPressureMonitor],
  [/血糖仪$/, glucoseMeter],
  [/体温计$/, thermometer],
  [/口罩$/, pack => carton(pack) + mask(pack)],
  [/试纸$/, carton],
  [/糖浆$|口服溶液$/, syrup],
  [/膏$|乳胶剂$/, pack => move(0, -46, carton(pack), 1) + move(16, 14, tube(pack))],
  [/喷雾剂$/, pack => carton(pack) + spray(pack)],
  [/注射液$/, pack => carton(pack) + pen(pack)],
  [/颗粒$|散$|粉$/, pack => carton(pack) + sachets(pack)],
  [/胶囊$|滴剂$/, pack => carton(pack) + capsules(pack)],
  [/片$/, pack => (pack.drug.packageUnit === '瓶' ? jar(pack) : carton(pack) + blister(pack))],
]

/**
 * The place on the shelf alone picks the colours, so the same place gives the same pair every
 * time. The result has no ground and can be put into other pictures.
 */
export function medicine(drug: ShelfDrug, place: number) {
  const [colour, second] = COLOURS[place % COLOURS.length]
  // A drug's name has to match one of the endings: without a match find gives undefined, and
  // taking it apart throws.
  const [, drawing] = FORMS.find(([ending]) => ending.test(drug.drugName))!
  // Names on two lines only get faces 1 and 2, since the waves and stripes of 0 and 3 would run
  // through the second line and the spec. Place 7 gives face 3 to a short name and 1 + 1 = 2 to a
  // long one.
  return drawing({ drug, colour, second, layout: nameLines(drug.drugName, 232).length > 1 ? 1 + (place % 2) : place % FACES.length })
}

export const medicinePicture = (drug: ShelfDrug, place: number) => {
  // The same lookup as in medicine, so the ground is a pale tint of the pack's own colour.
  const [colour] = COLOURS[place % COLOURS.length]
  return picture(
    400,
    400,
    box(0, 0, 400, 400, blend('#fbfdfc', lighter(colour, 0.8))),
    faint(0.5, ring(330, 70, 90, '#ffffff', 26)),
    oval(204, 344, 168, 17, mix('#dfe8e4', colour, 0.15)),
    medicine(drug, place),
  )
}
