/*
 * Draws people from fixed shapes in one shared set of coordinates, with the head centred on x 200.
 * figure stacks the layers, taking hair from HEADS, clothes from whiteCoat or pullover and
 * features from face. portrait puts that figure on a backdrop, while person leaves the backdrop
 * out and places and scales the figure. Hair, glasses, beard and cap fit only because they all use
 * the same head, so moving the head means moving them too.
 */
import { blend, box, darker, disc, faint, lighter, line, lit, mix, move, shape } from './shapes.ts'

// People from the chest up, in a square of 400.

const skins = { light: '#fbd9c0', warm: '#f4c6a4', tan: '#e5ae88' }
/**
 * The neck uses the default share; the lines of nose and age ask for 0.4 and 0.35 to stand out
 * from the skin.
 */
const shaded = (skin: string, share = 0.22) => mix(skin, '#c4703f', share)
/**
 * Each style gives two layers: behind goes under neck and clothes, above goes over the finished
 * face. A style with nothing behind still returns an empty string. The keys are also the values
 * allowed for head in Look.
 */
const HEADS = {
  short: (hair: string) => ({
    behind: '',
    above: shape(
      'M130 172 C118 92 160 66 206 68 C262 70 284 112 270 172 C264 158 262 146 254 132 C222 140 184 134 166 120 C150 132 138 148 130 172 Z',
      hair,
    ),
  }),
  parted: (hair: string) => ({
    behind: '',
    above: shape(
      'M131 176 C116 100 150 66 202 66 C256 66 284 104 269 176 C265 154 258 138 244 126 C214 130 190 118 176 104 C170 126 142 138 131 176 Z',
      hair,
    ),
  }),
  // The inner edge of the hair rises to about y 104, just above the top of the skull at about 106,
  // so the forehead stays bare and hair shows only around it.
  thin: (hair: string) => ({
    behind: '',
    above: shape(
      'M131 184 C116 140 130 74 200 72 C270 74 284 140 269 184 C264 160 262 140 252 124 C236 98 164 98 148 124 C138 140 136 160 131 184 Z',
      hair,
    ),
  }),
  // The back layer reaches below the shoulders, which begin at 290; the clothes are painted over
  // it, so the hair falls behind them.
  long: (hair: string) => ({
    behind: shape(
      'M122 178 C112 92 160 60 200 60 C240 60 288 92 278 178 C276 226 286 262 292 300 C250 322 150 322 108 300 C114 262 124 226 122 178 Z',
      hair,
    ),
    above: shape('M132 176 C122 104 160 72 200 72 C244 72 278 104 268 176 C262 150 250 130 226 112 C204 136 152 140 132 176 Z', hair),
  }),
  bob: (hair: string) => ({
    behind: shape(
      'M118 190 C108 96 156 62 200 62 C244 62 292 96 282 190 C284 222 280 244 268 254 C240 262 160 262 132 254 C120 244 116 222 118 190 Z',
      hair,
    ),
    above: shape(
      'M133 170 C126 104 162 74 200 74 C238 74 274 104 267 170 C262 152 258 144 252 138 C220 142 180 142 148 138 C142 144 138 152 133 170 Z',
      hair,
    ),
  }),
  // The front hair covers the lower part of the disc, and what sticks out above the head is the
  // bun.
  bun: (hair: string) => ({
    behind: disc(200, 62, 32, hair),
    above: shape('M131 176 C120 100 160 70 200 70 C240 70 280 100 269 176 C264 146 240 124 200 112 C160 124 136 146 131 176 Z', hair),
  }),
  // The discs merge into one mass because neighbours are closer than two radii: from (146, 116) to
  // (170, 94) is about 33, against 50.
  curly: (hair: string) => ({
    behind: [
      [134, 150],
      [130, 186],
      [140, 220],
      [266, 150],
      [270, 186],
      [260, 220],
    ]
      .map(([x, y]) => disc(x, y, 27, hair))
      .join(''),
    above: [
      [146, 116],
      [170, 94],
      [200, 86],
      [230, 94],
      [254, 116],
      [136, 142],
      [264, 142],
    ]
      .map(([x, y]) => disc(x, y, 25, hair))
      .join(''),
  }),
  tail: (hair: string) => ({
    behind: shape('M246 92 C312 96 318 178 296 250 C284 252 272 238 268 214 Z', hair),
    above: shape('M131 176 C118 100 158 68 202 68 C248 68 282 104 269 172 C262 140 244 118 220 104 C200 128 150 134 131 176 Z', hair),
  }),
}

/**
 * The optional fields fall back to light skin, dark hair and a pullover.
 */
export interface Look {
  head: keyof typeof HEADS
  /**
   * The fallback colour is written out wherever hair is used, for brows, beard and head, so a new
   * one has to be changed in all those places.
   */
  hair?: string
  skin?: keyof typeof skins
  ground: string
  /** Of the shirt under a white coat, or of the pullover. */
  clothes: string
  coat?: boolean
  glasses?: boolean
  beard?: boolean
  old?: boolean
  /**
   * A colour, not a switch: the cap is painted in it, with a darker peak, on top of the hair.
   */
  cap?: string
}

/**
 * Returns a list of layers, with an empty string for a feature that is absent. The lenses are
 * centred on the eyes: the left one starts at 152 with a radius of 21, which gives 173.
 */
const face = (skin: string, { old, glasses, hair = '#3b3a40' }: Look) => [
  faint(0.4, disc(157, 207, 12, '#f29a86'), disc(243, 207, 12, '#f29a86')),
  disc(173, 182, 6.5, '#3a3334'),
  disc(227, 182, 6.5, '#3a3334'),
  disc(175, 180, 2, '#ffffff'),
  disc(229, 180, 2, '#ffffff'),
  line('M162 163 Q173 156 184 162 M216 162 Q227 156 238 163', darker(hair, 0.1), 5),
  line('M199 192 Q194 204 202 206', shaded(skin, 0.4), 4),
  shape('M178 220 Q200 246 222 220 Q200 227 178 220 Z', '#cf6a52'),
  old ? line('M152 196 Q148 204 152 212 M248 196 Q252 204 248 212 M184 138 Q200 134 216 138', shaded(skin, 0.35), 3) : '',
  glasses
    ? line(
        'M152 182 a21 19 0 1 0 42 0 a21 19 0 1 0 -42 0 M206 182 a21 19 0 1 0 42 0 a21 19 0 1 0 -42 0 M194 180 Q200 176 206 180 M152 180 L138 176 M248 180 L262 176',
        '#4a5560',
        4,
      )
    : '',
]

/**
 * The lapels have to follow the shirt, whose edges they cover.
 */
const whiteCoat = (shirt: string) => [
  shape('M56 400 C58 334 98 306 164 290 L236 290 C302 306 342 334 344 400 Z', blend('#ffffff', '#e9f1f4')),
  shape('M164 288 L200 372 L236 288 Z', shirt),
  shape(
    'M160 290 L142 316 L176 336 L196 400 L204 400 L224 336 L258 316 L240 290 L200 372 Z',
    '#f7fbfc',
    'stroke="#d3e0e4" stroke-width="3" stroke-linejoin="round"',
  ),
  line('M146 306 C132 340 138 356 152 366 M254 306 C264 330 262 346 262 352', '#4d6b78', 6),
  disc(262, 362, 11, '#8fa9b3'),
  disc(262, 362, 5, '#dfe9ed'),
  disc(154, 369, 4, '#4d6b78'),
  box(276, 372, 34, 6, '#3ba864', 3),
]
/**
 * The body has the same outline as the white coat, so either one meets the neck at 290.
 */
const pullover = (colour: string) => [
  shape('M56 400 C58 334 98 306 164 290 L236 290 C302 306 342 334 344 400 Z', lit(colour)),
  line('M160 292 Q200 344 240 292', darker(colour, 0.16), 12),
]

const backdrop = (ground: string) =>
  box(0, 0, 400, 400, blend(lighter(ground, 0.45), ground)) + faint(0.25, disc(320, 70, 110, '#ffffff'), disc(50, 330, 80, '#ffffff'))

/**
 * figure is declared further down, so this may be called only once the module has loaded.
 */
export const portrait = (look: Look) => backdrop(look.ground) + figure(look, skins[look.skin ?? 'light'], HEADS[look.head](look.hair ?? '#3b3a40'))

/** Whoever has no photo: a head and shoulders that may be anybody's. A mark on the chest tells the trade. */
export const stranger = (ground: string, mark = '') =>
  backdrop(ground) + disc(200, 158, 76, '#ffffff') + shape('M52 400 C54 306 122 262 200 262 C278 262 346 306 348 400 Z', '#ffffff') + mark

/**
 * The order makes the picture. The neck is painted again after the clothes so that it shows in the
 * collar, the head covers the inner halves of the ears, and the beard goes under the face so that
 * the mouth stays visible. Clothes and face are lists, hence the flattening before the join.
 */
const figure = (look: Look, skin: string, hair: { behind: string; above: string }) =>
  [
    hair.behind,
    shape('M170 220 H230 V290 Q200 334 170 290 Z', shaded(skin)),
    look.coat ? whiteCoat(look.clothes) : pullover(look.clothes),
    shape('M172 236 H228 V288 Q200 322 172 288 Z', shaded(skin)),
    disc(134, 186, 15, skin),
    disc(266, 186, 15, skin),
    shape('M134 150 C134 92 266 92 266 150 V182 C266 230 230 262 200 262 C170 262 134 230 134 182 Z', skin),
    look.beard
      ? shape(
          'M136 196 C150 216 160 206 200 208 C240 206 250 216 264 196 C262 240 232 266 200 266 C168 266 138 240 136 196 Z',
          look.hair ?? '#3b3a40',
        )
      : '',
    face(skin, look),
    hair.above,
    look.cap
      ? shape('M130 140 C130 60 270 60 270 140 C240 126 160 126 130 140 Z', lit(look.cap)) +
        shape('M128 142 C160 124 240 124 272 142 Q300 150 296 160 C240 138 170 140 128 142 Z', darker(look.cap))
      : '',
  ]
    .flat()
    .join('')

/** The same person without a ground, to stand in a scene. */
export const person = (look: Omit<Look, 'ground'>, x: number, y: number, scale: number) =>
  move(x, y, figure({ ...look, ground: '#ffffff' }, skins[look.skin ?? 'light'], HEADS[look.head](look.hair ?? '#3b3a40')), scale)
