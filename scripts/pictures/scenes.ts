/*
 * Composes whole pictures, such as shop fronts, article covers, banners and papers, from the
 * shared shapes and the people in portraits. Each one is a list of layers handed to picture, where
 * a later layer hides an earlier one, and lists inside the list are allowed. The scenes of the
 * article covers are constants, made while the module loads, whereas the exported functions build
 * a picture from their arguments at each call. Text and coordinates are tuned to the fixed size of
 * each picture.
 */
import { person, type Look } from './portraits.ts'
import { ACCENT, blend, box, darker, disc, faint, GREEN, icon, lighter, line, lit, mix, move, oval, picture, raised, ring, shape, TEXT, words } from './shapes.ts'

// Larger scenes: pharmacies in their streets, covers, banners.

const WHITE = '#ffffff'

// --- Pharmacies -------------------------------------------------------------

export interface Street {
  /**
   * Both ends of the blend; the second one also tints the buildings and hills in the distance.
   */
  sky: [string, string]
  wall: string
  sign: string
  /** What stands beside the shop. */
  beside: 'trees' | 'towers' | 'houses' | 'hills'
  /**
   * Picks the entry of FRONTS that fills the wall below the sign.
   */
  front: 'awning' | 'glass' | 'arcade'
  /**
   * Lights the windows and doors, darkens the ground and replaces sun and clouds with a moon and
   * stars.
   */
  night?: boolean
}

/**
 * The foot of the trunk is at (x, y), so y is the ground the tree stands on: 252 in a street,
 * about 300 on a cover.
 */
const tree = (x: number, y: number, scale: number, colour = '#6fbf8f') =>
  move(
    x,
    y,
    box(-4, -34, 8, 34, '#9c7b5c', 3) + disc(0, -58, 30, lit(colour)) + disc(-18, -42, 20, colour) + disc(18, -42, 20, darker(colour, 0.06)),
    scale,
  )
/**
 * Stands on y 250 whatever its height. One storey takes 24 and one is left out at the foot: a
 * height of 170 gives 7 - 1 = 6 rows. A window is dimmed when row + i divides by 3, so the left
 * one in row 0, the right one in row 2 and the left one again in row 3.
 */
const tower = (x: number, width: number, height: number, colour: string, light: string) =>
  box(x, 250 - height, width, height, colour, 4) +
  Array.from({ length: Math.floor(height / 24) - 1 }, (_, row) =>
    [0.16, 0.58]
      .map((at, i) => box(x + width * at, 262 - height + row * 24, width * 0.26, 12, (row + i) % 3 ? light : mix(light, colour, 0.6), 2))
      .join(''),
  ).join('')
/**
 * The wall ends at 168 + 82 = 250, the same ground as the towers, and the roof overhangs it by 8
 * on both sides.
 */
const house = (x: number, colour: string, light: string) =>
  box(x, 168, 76, 82, colour) +
  shape(`M${x - 8} 170 L${x + 38} 130 L${x + 84} 170 Z`, darker(colour, 0.2)) +
  box(x + 14, 188, 18, 22, light, 2) +
  box(x + 44, 188, 18, 22, light, 2)

/**
 * Holds a function for each value of beside and calls just the chosen one, so the others are never
 * drawn. They all stand at 250 or 252, where pharmacy later lays the pavement over their feet.
 */
const surroundings = ({ beside, sky, night }: Street) => {
  const distant = mix(sky[1], night ? '#101c3a' : '#6f93a8', 0.28)
  // At night the windows glow in a warm yellow; by day they are only a paler shade of the
  // building.
  const light = night ? '#ffe2a0' : lighter(distant, 0.5)
  return {
    trees: () => tree(34, 252, 1.1) + tree(372, 252, 1.3, '#58ac7c'),
    towers: () =>
      tower(6, 56, 170, distant, light) +
      tower(58, 44, 120, lighter(distant, 0.15), light) +
      tower(306, 40, 210, lighter(distant, 0.12), light) +
      tower(344, 54, 150, distant, light),
    houses: () => house(4, distant, light) + house(322, lighter(distant, 0.1), light),
    hills: () => shape('M0 250 C60 130 150 130 220 210 C290 110 360 130 400 190 V250 Z', faded(sky[1])) + tree(24, 252, 0.8) + tree(378, 252, 0.9),
  }[beside]()
}
const faded = (colour: string) => mix(colour, '#5fae86', 0.35)

/**
 * Two shelves at 42% and 86% of the height carry as many boxes as fit at a step of 13: a width of
 * 86 gives 5, one of 66 gives 3. The boxes are 9, 13 or 17 high, and the same term is taken off
 * their top, so they all stand on the shelf. The shelf number shifts heights and colours, which
 * keeps the two rows from looking alike. The slanted shine comes last, over the goods.
 */
const window = (x: number, y: number, width: number, height: number, night?: boolean) =>
  box(x, y, width, height, night ? blend('#fff3cf', '#ffd98a') : blend('#e8f6fb', '#b5dbe9'), 4) +
  [0.42, 0.86]
    .map(
      (at, shelf) =>
        box(x + 6, y + height * at, width - 12, 3, '#8fa9a0') +
        Array.from({ length: Math.floor((width - 16) / 13) }, (_, i) =>
          box(
            x + 9 + i * 13,
            y + height * at - 9 - ((i + shelf) % 3) * 4,
            9,
            9 + ((i + shelf) % 3) * 4,
            ['#6cc08f', '#f2b25c', '#7fb4e2', '#ee8d76'][(i + shelf * 2) % 4],
            1,
          ),
        ).join(''),
    )
    .join('') +
  faint(0.35, shape(`M${x + width * 0.2} ${y} h${width * 0.16} L${x + width * 0.2} ${y + height} h-${width * 0.16} Z`, WHITE))

/**
 * Its foot at 174 + 84 = 258 is also the foot of the wall. At x 179 it fills the gap between
 * windows ending at 170 and starting at 250, with 9 to spare on both sides.
 */
const door = (x: number, night?: boolean) =>
  box(x, 174, 62, 84, '#7d968c', 4) +
  box(x + 4, 178, 26, 80, night ? '#ffe6ab' : '#d8eef4', 2) +
  box(x + 32, 178, 26, 80, night ? '#ffdf96' : '#c5e4ee', 2) +
  box(x + 25, 212, 3, 18, '#4b6359') +
  box(x + 34, 212, 3, 18, '#4b6359')

/**
 * Each front is painted on a wall from 70 to 330 and has to stay below 144, where the sign board
 * ends. The record is keyed by the type of front, so a new value there won't compile without its
 * drawing here.
 */
const FRONTS: Record<Street['front'], (street: Street) => string> = {
  // Ten strips of 25.2 span 252, from 74 to 326, starting with the sign's colour and alternating
  // with white. Their rounded ends reach 146 + 16 + 11 = 173, just above the windows at 176.
  awning: ({ sign, night }) =>
    window(84, 176, 86, 66, night) +
    window(250, 176, 66, 66, night) +
    door(179, night) +
    Array.from({ length: 10 }, (_, i) => shape(`M${74 + i * 25.2} 146 h25.2 v16 a12.6 11 0 0 1 -25.2 0 Z`, i % 2 ? WHITE : sign)).join(''),
  // One wide window up to 234 and the door beside it from 246, instead of a door in the middle.
  glass: ({ night }) => window(84, 156, 150, 96, night) + door(246, night),
  // The arches are whole discs whose lower parts are hidden by the window or door painted after
  // them. Their radii are half the widths below: 33 for a window of 66, 31 for the door of 62.
  arcade: ({ wall, night }) =>
    [84, 250].map(x => disc(x + 33, 184, 33, night ? '#fff3cf' : '#d3ebf3') + window(x, 184, 66, 60, night)).join('') +
    disc(210, 180, 31, darker(wall, 0.2)) +
    door(179, night),
}

/**
 * Works from back to front: sky, lights in it, surroundings, ground, shop, sign and plants. The
 * ground comes after the surroundings to cut them off at 250, and the shop after the ground
 * because it stands on the front edge of the kerb, at 258. The sign follows the front, so it lies
 * above anything that reaches up to it.
 */
export const pharmacy = (street: Street) =>
  picture(
    400,
    300,
    box(0, 0, 400, 300, blend(...street.sky)),
    street.night
      ? disc(340, 46, 18, '#fff4cf') +
          [
            [60, 40],
            [120, 24],
            [220, 36],
            [280, 20],
          ]
            .map(([x, y]) => disc(x, y, 2, WHITE))
            .join('')
      : disc(338, 50, 22, '#fff1c2') + faint(0.75, oval(70, 46, 34, 9, WHITE), oval(92, 38, 22, 10, WHITE), oval(250, 30, 26, 7, WHITE)),
    surroundings(street),
    box(0, 250, 400, 50, street.night ? '#46526b' : '#d5dedb'),
    box(0, 250, 400, 8, street.night ? '#56637e' : '#e7eeeb'),
    raised(box(70, 84, 260, 174, lit(street.wall), 6)),
    FRONTS[street.front](street),
    raised(box(62, 98, 276, 46, lit(street.sign), 7), street.sign, 4),
    disc(92, 121, 14, WHITE),
    icon('plus', 92, 121, 20, street.sign, 4),
    words(214, 131, '澄禾大药房', 28, WHITE, { weight: 700, spacing: 5 }),
    [80, 322].map(x => box(x - 10, 242, 20, 18, '#c98d62', 3) + disc(x, 234, 13, '#5bb583') + disc(x - 7, 238, 8, '#7fca9e')),
  )

// --- Covers -----------------------------------------------------------------

const cover = (from: string, to: string, ...shapes: (string | string[])[]) =>
  picture(600, 340, box(0, 0, 600, 340, blend(from, to)), faint(0.3, disc(520, 50, 130, WHITE), disc(60, 320, 110, WHITE)), ...shapes)
/**
 * The icon grows with the disc at 1.15 times its radius: 34 gives about 39, and 38 gives about 44.
 */
const bubble = (x: number, y: number, name: string, colour: string, radius = 34) =>
  raised(disc(x, y, radius, WHITE), colour, 5) + icon(name, x, y, radius * 1.15, colour, 1.9)
/**
 * Wider and lower than a cover, so only the top of the oval shows, as a gentle rise beginning at
 * 272.
 */
const floor = (colour: string) => oval(300, 318, 330, 46, colour)

/**
 * The food is three sectors of 120 degrees and radius 94 around (300, 186). The corner at (381,
 * 233) comes from 94 × sin 120° ≈ 81 to the side and 94 × 0.5 = 47 down. The smaller plate rim and
 * the food share that centre, so all of it has to move together.
 */
const plate =
  raised(disc(300, 186, 128, WHITE) + disc(300, 186, 100, '#f1f6f3')) +
  shape('M300 186 V92 A94 94 0 0 1 381 233 Z', lit('#7cc576')) +
  shape('M300 186 L381 233 A94 94 0 0 1 219 233 Z', lit('#f4b860')) +
  shape('M300 186 L219 233 A94 94 0 0 1 300 92 Z', lit('#ee8268')) +
  icon('salad', 344, 160, 50, WHITE) +
  icon('fish', 254, 158, 48, WHITE) +
  icon('bread', 300, 240, 46, WHITE) +
  line('M132 96 V280 M116 96 V140 Q132 160 148 140 V96', '#7d9488', 8) +
  line('M470 280 V96 Q440 130 448 190 H470', '#7d9488', 8)

/**
 * The limbs are thick bent lines, and the order hides their ends: the shirt covers the hips, the
 * sleeves cover the upper arms, and the hair goes over the head. Points are relative to (x, y),
 * which lies near the neck, with the head above it at negative y.
 */
const runner = (x: number, y: number, scale: number, shirt: string) =>
  move(
    x,
    y,
    line('M8 96 L40 132 L14 176', '#37506b', 19) +
      line('M2 96 L-34 122 L-70 110', '#2b4058', 19) +
      box(6, 168, 34, 14, ACCENT, 7) +
      move(-80, 96, box(-6, 0, 32, 14, ACCENT, 7), 1, 70) +
      line('M20 26 L4 92', shirt, 36) +
      line('M24 30 L54 62 L84 44', '#dd9f76', 12) +
      line('M14 30 L-26 50 L-36 84', '#cf8f66', 12) +
      line('M24 28 L40 46 M12 28 L-10 40', shirt, 17) +
      disc(34, -18, 23, '#dd9f76') +
      shape('M12 -20 C8 -52 52 -56 58 -26 C44 -34 30 -30 24 -14 Z', '#3b3a40') +
      line('M14 -24 L-4 -14', '#3b3a40', 8),
    scale,
  )

/**
 * The readings are anchored at their end, at 316, so that three digits and two line up on the
 * right. The hose is drawn before the cuff, which covers the end at 410.
 */
const pressure =
  raised(box(150, 90, 210, 180, blend(WHITE, '#dbe6ee'), 26)) +
  box(172, 112, 166, 100, blend('#dcefe8', '#bcdccf'), 12) +
  words(316, 158, '120', 48, '#27443a', { weight: 700, anchor: 'end' }) +
  words(316, 204, '80', 44, '#27443a', { weight: 700, anchor: 'end' }) +
  icon('heart-filled', 204, 164, 34, '#e0567a') +
  disc(255, 240, 17, lit(GREEN)) +
  line('M360 200 C400 200 380 150 410 150', '#5c7482', 9) +
  raised(box(404, 96, 110, 140, lit('#5d7f96'), 30)) +
  box(424, 130, 70, 40, WHITE, 6, 'opacity=".85"') +
  icon('heartbeat', 459, 150, 34, '#e0567a')

/**
 * The bed is layered from mattress to footboard. The quilt has to come after the pillow and the
 * head, because it starts at 226 and overlaps the pillow, which reaches 252. The missing body is
 * left to the swell of the quilt. Its cover is made with picture directly, without the pale discs
 * that cover would add.
 */
const night =
  icon('moon-filled', 452, 86, 104, '#fff0c2') +
  [
    [120, 60],
    [200, 100],
    [300, 48],
    [380, 120],
    [540, 150],
    [70, 140],
  ]
    .map(([x, y]) => icon('star-filled', x, y, 14, '#fff0c2'))
    .join('') +
  raised(box(110, 210, 380, 74, lit('#a9b6e8'), 20)) +
  box(96, 160, 22, 140, '#7886c4', 10) +
  raised(box(128, 180, 124, 52, WHITE, 24)) +
  move(
    166,
    158,
    disc(24, 22, 30, '#f4c6a4') +
      shape('M-8 20 C-8 -22 54 -22 56 14 C40 -2 16 0 4 30 Z', '#4a4048') +
      line('M14 28 q6 6 12 0 M34 28 q6 6 11 0', '#4a4048', 3) +
      line('M26 40 q5 4 10 0', '#cf6a52', 3),
  ) +
  shape('M226 214 C280 180 420 190 492 214 V262 H226 Z', lit('#7c8fdb')) +
  box(482, 200, 22, 100, '#7886c4', 10) +
  words(268, 150, 'z', 30, WHITE, { weight: 700 }) +
  words(296, 122, 'z', 40, WHITE, { weight: 700 })

/**
 * The heart is drawn around (0, 0) and then moved to its place. The pulse line comes last, as it
 * crosses the heart and runs out on both sides.
 */
const bigHeart =
  raised(move(300, 176, icon('heart-filled', 0, 0, 250, '#ee6d70')), '#a23340', 10) +
  faint(0.3, oval(240, 122, 30, 18, WHITE, 'transform="rotate(-32 240 122)"')) +
  line('M120 186 H224 L250 136 L288 236 L322 152 L342 186 H480', WHITE, 9)

/**
 * Drawn lying flat around its middle and tilted as a whole, marks and needle included. The shield
 * stays outside the move, so it remains upright and covers what lies under it.
 */
const syringe =
  move(
    300,
    180,
    raised(
      box(-110, -26, 190, 52, blend(WHITE, '#d8ebf5'), 8) +
        box(-50, -20, 124, 40, lit('#7cc7e0'), 4) +
        box(80, -12, 26, 24, '#9db8c6', 3) +
        box(-176, -6, 70, 12, '#9db8c6') +
        box(-186, -30, 14, 60, '#7f9dac', 5) +
        box(-118, -40, 12, 80, '#7f9dac', 5),
    ) +
      line('M106 0 H176', '#8ba4b1', 5) +
      [-20, 10, 40].map(x => line(`M${x} -20 V-4`, WHITE, 3)).join(''),
    1,
    -24,
  ) +
  raised(shape('M456 184 L510 204 V244 C510 282 482 300 456 310 C430 300 402 282 402 244 V204 Z', lit(GREEN))) +
  icon('check', 456, 246, 62, WHITE, 3)

/**
 * The water is a shape of its own whose corners lie close to the slanted sides of the glass: at
 * 150 the side is at about 233 and the water starts at 234. The fruit gets six spokes from three
 * lines, each 72 long through the centre (0, 40) and turned around it by 0, 60 and 120 degrees.
 */
const water =
  raised(shape('M226 80 H374 L354 290 H246 Z', blend(WHITE, '#d6eef9'), 'opacity=".9"')) +
  shape('M234 150 Q268 134 300 150 T366 150 L354 284 H246 Z', blend('#8fd3f2', '#4aa6dc')) +
  [
    [276, 190, 8],
    [320, 220, 11],
    [290, 250, 6],
  ]
    .map(([x, y, radius]) => disc(x, y, radius, WHITE, 'opacity=".5"'))
    .join('') +
  move(
    420,
    196,
    raised(disc(0, 40, 54, lit('#fbc54e')) + disc(0, 40, 42, '#fff1c2')) +
      [0, 60, 120].map(angle => line('M0 4 V76', '#fbc54e', 5, `transform="rotate(${angle} 0 40)"`)).join(''),
  ) +
  shape('M200 96 C160 84 150 120 170 146 C194 146 210 126 200 96 Z', lit('#8fd0a5'))

/**
 * The figures are cut off at the chest, so that edge must fall outside the picture: 128 + 400 ×
 * 0.54 = 344, just below the cover's height of 340. A smaller scale needs a larger y.
 */
const walkers =
  floor('#a7d7b6') +
  move(
    0,
    0,
    [
      [60, 1.2],
      [540, 1.4],
      [470, 0.9],
    ]
      .map(([x, scale]) => tree(x, 300, scale))
      .join(''),
  ) +
  person({ head: 'thin', hair: '#c3c8cc', clothes: '#5d92c4', old: true }, 128, 128, 0.54) +
  person({ head: 'curly', hair: '#b5b9bf', clothes: '#e5808d', old: true, glasses: true }, 268, 128, 0.54)

/**
 * Each entry is x, y, width, height and colour. The tops are chosen so that y + height is 168 in
 * the upper row, where the shelf begins, and 272 in the lower one, where the back wall ends: 116 +
 * 52 and 212 + 60. Numbers and colours share an array, so the types are mixed, and the plus signs
 * and the template turn each value back into one type. The white label starts at 40% of the height
 * and takes 32% of it.
 */
const cabinet =
  raised(box(150, 60, 300, 230, blend(WHITE, '#e6eff3'), 18)) +
  box(168, 78, 264, 194, '#cfe3ea', 8) +
  box(168, 168, 264, 10, WHITE) +
  [
    [186, 116, 34, 52, '#e96a3e'],
    [228, 104, 28, 64, GREEN],
    [264, 122, 50, 46, '#4a90d9'],
    [326, 98, 34, 70, '#f2a33a'],
    [370, 118, 44, 50, '#8b7bd8'],
    [184, 212, 60, 60, '#2fa8a0'],
    [256, 226, 40, 46, '#e0567a'],
    [308, 206, 32, 66, '#5b8def'],
    [354, 222, 62, 50, '#f2b84b'],
  ]
    .map(
      ([x, y, width, height, colour]) =>
        box(+x, +y, +width, +height, lit(`${colour}`), 5) + box(+x, +y + +height * 0.4, +width, +height * 0.32, WHITE, 0, 'opacity=".85"'),
    )
    .join('')

/**
 * The glint is painted last and lies across the edge of the pupil, partly on the iris.
 */
const eyes =
  raised(shape('M110 180 Q300 20 490 180 Q300 330 110 180 Z', WHITE)) +
  disc(300, 178, 74, lit('#5aa7d8')) +
  disc(300, 178, 38, '#22405a') +
  disc(324, 152, 14, WHITE) +
  line('M170 92 L150 62 M236 60 L226 28 M364 60 L374 28 M430 92 L450 62', '#3f7aa3', 9)

/**
 * These are finished pictures rather than functions, made once on loading. The scenes and helpers
 * they use must therefore be declared above, since a const can't be read before its line has run.
 */
export const articleCovers = [
  cover('#eaf7e2', '#a9d998', plate, bubble(520, 82, 'apple', '#e0567a')),
  cover(
    '#fffbe6',
    '#ffe49c',
    floor('#f0bd62'),
    runner(330, 112, 1, GREEN),
    tree(80, 296, 1.3),
    tree(530, 300, 1.5),
    bubble(160, 82, 'shoe', ACCENT),
    bubble(470, 96, 'flame', '#e0567a'),
  ),
  cover('#e3f0fb', '#a5cbea', pressure, bubble(88, 110, 'activity-heartbeat', '#4a90d9')),
  picture(600, 340, box(0, 0, 600, 340, blend('#39457f', '#6f7dc0')), night),
  cover('#ffeceb', '#f7b4ac', bigHeart, bubble(100, 96, 'run', ACCENT), bubble(510, 250, 'salad', GREEN)),
  cover('#e2f5f4', '#9bd6d1', syringe, bubble(110, 90, 'virus', '#2fa8a0', 38)),
  cover('#e4f6fd', '#a6dbf2', water, bubble(110, 220, 'droplet', '#4a90d9')),
  cover('#eefadf', '#c9e7ae', walkers, bubble(300, 66, 'sun', '#f2a33a', 38)),
  cover('#f0ecfb', '#c6bbee', cabinet, bubble(94, 160, 'clock', '#8b7bd8'), bubble(512, 230, 'calendar-check', GREEN)),
  cover('#e3f1fa', '#b3d8ee', eyes, bubble(84, 268, 'device-mobile-off', ACCENT)),
]

/** A live broadcast: who speaks, and what about. */
export const liveCover = (speaker: Omit<Look, 'ground'>, colour: string, topic: string, signs: string[]) =>
  picture(
    690,
    368,
    box(0, 0, 690, 368, blend(lighter(colour, 0.35), darker(colour, 0.12))),
    faint(0.16, disc(600, 40, 190, WHITE), disc(60, 360, 150, WHITE), disc(480, 220, 190, WHITE)),
    person(speaker, 262, 4, 0.92),
    raised(box(52, 88, 210, 170, WHITE, 24), colour, 8),
    icon(topic, 157, 160, 104, colour, 1.6),
    box(92, 224, 130, 12, lighter(colour, 0.7), 6),
    signs.map((name, i) => bubble(632 - i * 4, 110 + i * 110, name, [ACCENT, GREEN][i], 30)),
  )

/** What a doctor offers: a sign on a ground of its colour. */
export const offer = (name: string, colour: string) =>
  picture(
    320,
    320,
    box(0, 0, 320, 320, blend(lighter(colour, 0.82), lighter(colour, 0.5))),
    faint(0.4, disc(270, 50, 90, WHITE), disc(30, 290, 70, WHITE)),
    raised(box(75, 75, 170, 170, WHITE, 48), colour, 8),
    icon(name, 160, 160, 104, colour, 1.7),
  )

/** Without a button it leads nowhere by itself. */
export const banner = (colours: [string, string], slogan: string, more: string, button: string, scene: string) =>
  picture(
    750,
    300,
    box(0, 0, 750, 300, blend(...colours)),
    faint(0.14, disc(690, 30, 180, WHITE), disc(470, 330, 150, WHITE), disc(20, 290, 90, WHITE)),
    scene,
    move(
      0,
      button ? 0 : 36,
      words(48, 112, slogan, 46, WHITE, { weight: 700, anchor: 'start', spacing: 1 }) + words(50, 160, more, 25, WHITE, { anchor: 'start' }),
    ),
    button ? raised(box(48, 194, 156, 52, WHITE, 26), darker(colours[1], 0.3), 4) + words(126, 229, button, 25, colours[1], { weight: 700 }) : '',
  )

/** The ground of an entry whose words the app writes at its top left. */
export const entry = (width: number, height: number, from: string, to: string, scene: string) =>
  picture(
    width,
    height,
    box(0, 0, width, height, blend(from, to)),
    faint(0.35, disc(width - 70, height - 90, 150, WHITE), disc(20, height, 90, WHITE)),
    scene,
  )

/** A strip across the whole screen. */
export const strip = (colours: [string, string], slogan: string, more: string, scene: string) =>
  picture(
    750,
    200,
    box(0, 0, 750, 200, blend(...colours)),
    faint(0.14, disc(700, 10, 130, WHITE), disc(420, 230, 110, WHITE)),
    scene,
    words(48, 92, slogan, 42, WHITE, { weight: 700, anchor: 'start', spacing: 1 }),
    words(50, 142, more, 25, WHITE, { anchor: 'start' }),
  )

/** A page of the mall: a slogan over the goods. */
export const poster = (colours: [string, string], slogan: string, more: string, goods: string) =>
  picture(
    750,
    1334,
    box(0, 0, 750, 1334, blend(...colours)),
    faint(0.16, disc(640, 160, 260, WHITE), disc(80, 1180, 300, WHITE), disc(700, 1000, 140, WHITE)),
    words(375, 240, slogan, 76, WHITE, { weight: 700, spacing: 4 }),
    words(375, 316, more, 34, WHITE, { spacing: 2 }),
    raised(box(60, 420, 630, 700, WHITE, 40), darker(colours[1], 0.3), 8),
    goods,
    raised(box(255, 1170, 240, 76, WHITE, 38), darker(colours[1], 0.3), 5),
    words(375, 1221, '去看看', 36, colours[1], { weight: 700 }),
  )

/** A doctor's seal: red ink on nothing. */
export const seal = (name: string, place: string, office: string) => {
  // The place runs along an invisible arc, the upper half of an ellipse from x 46 to 254, which
  // the text finds by its id; an offset of 50% with a middle anchor centres it. The name stands at
  // 153 rather than 150, because the spacing of 6 also follows the last character and would pull
  // the visible text 3 to the left.
  const INK = '#d8322f'
  return picture(
    300,
    220,
    '<path id="arc" d="M46 118 A104 74 0 0 1 254 118" fill="none"/>',
    `<ellipse cx="150" cy="110" rx="142" ry="102" fill="none" stroke="${INK}" stroke-width="7"/><ellipse cx="150" cy="110" rx="131" ry="91" fill="none" stroke="${INK}" stroke-width="2"/>`,
    `<text fill="${INK}" font-family="Noto Sans CJK SC" font-size="23" font-weight="500" text-anchor="middle" letter-spacing="3"><textPath href="#arc" startOffset="50%">${place}</textPath></text>`,
    words(153, 134, name, 50, INK, { weight: 700, spacing: 6 }),
    words(151, 174, office, 22, INK, { spacing: 4 }),
  )
}

/** A prescription on paper, as a patient photographs it. */
export const paperPrescription = (hospital: string, patient: string, diagnosis: string, drugs: { drugName: string; spec: string }[], usage: string, doctor: string) => {
  // Spread into the options of the bold lines and passed alone for the plain ones.
  const left = { anchor: 'start' }
  return picture(
    600,
    800,
    box(0, 0, 600, 800, blend('#d8cbb8', '#b9a88f')),
    raised(box(36, 32, 528, 736, '#fffdf7', 4), '#5b4a33'),
    words(300, 92, hospital, 28, TEXT, { weight: 700 }),
    words(300, 136, '处方笺', 34, TEXT, { weight: 700, spacing: 8 }),
    words(68, 192, patient, 22, TEXT, left),
    words(68, 232, `临床诊断：${diagnosis}`, 22, TEXT, left),
    line('M68 256 H532', '#8b8f8c', 2),
    words(68, 310, 'Rp.', 34, TEXT, { weight: 700, ...left }),
    drugs.map(({ drugName, spec }, place) => {
      // Each drug takes 120. The second starts at 364 + 120 = 484 and its usage line ends at 554,
      // above the rule at 664; a third would have its usage at 674, so the sheet holds two.
      const y = 364 + place * 120
      // The quantity is always 2, and the one usage passed in is repeated under every drug.
      return words(96, y, `${place + 1}. ${drugName}`, 26, TEXT, { weight: 700, ...left }) + words(126, y + 36, `${spec}　×2`, 22, TEXT, left) + words(126, y + 70, `用法：${usage}`, 22, TEXT, left)
    }),
    line('M68 664 H532', '#8b8f8c', 2),
    words(68, 712, `医师：${doctor}`, 22, TEXT, left),
    move(452, 690, [ring(0, 0, 52, '#d8322f', 4), words(0, -4, '处方', 24, '#d8322f', { weight: 700 }), words(0, 24, '专用章', 20, '#d8322f')], 1, -14),
  )
}

/** The front of an identity card, plainly a sample. */
export const identityCard = (look: Omit<Look, 'ground'>, name: string, number: string) => {
  // Expects the number as a string of 18 characters. The seventeenth, at index 16, is odd for a
  // man and even for a woman, so sex isn't passed separately and can't contradict the number.
  const sex = Number(number[16]) % 2 ? '男' : '女'
  // Characters 7 to 14 hold year, month and day. Going through Number drops a leading zero, so a
  // month of 03 is printed as 3, while the year stays as written.
  const birth = `${number.slice(6, 10)} 年 ${Number(number.slice(10, 12))} 月 ${Number(number.slice(12, 14))} 日`
  // The rows are 54 apart, and the address is the same on every card. The tuple type keeps y a
  // number when the rows are taken apart below.
  const lines: [label: string, text: string, y: number][] = [['姓名', name, 84], ['性别', sex, 138], ['出生', birth, 192], ['住址', '江苏省澄江市人民路 1 号', 246]]
  return picture(
    720,
    454,
    box(0, 0, 720, 454, blend('#f4fbff', '#cfe6ef'), 26),
    faint(0.35, disc(610, 70, 190, '#ffffff'), disc(90, 420, 150, '#ffffff')),
    lines.map(([label, text, y]) => words(48, y, label, 24, '#3f7fa8', { anchor: 'start' }) + words(124, y, text, 28, TEXT, { anchor: 'start' })),
    person(look, 462, 66, 0.58),
    words(48, 392, '公民身份号码', 24, '#3f7fa8', { anchor: 'start' }),
    words(222, 394, number, 32, TEXT, { anchor: 'start', weight: 700, spacing: 4 }),
    faint(0.16, move(250, 330, words(0, 0, '示例', 150, ACCENT, { weight: 700, spacing: 30 }), 1, -18)),
  )
}
