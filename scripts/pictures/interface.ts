/*
 * Composes the app's icons, portraits, scenes and cards from vector shapes and gathers them in one
 * table from address to picture, which `draw.ts` filters and has drawn. Small helpers return
 * drawings as strings that can be shifted, scaled and nested; `picture` and `animation` then give
 * them a fixed size. Shapes given later lie over earlier ones, so the order of arguments matters.
 * The table is computed once, when the module loads, and a finished picture may serve several
 * addresses.
 */
import QRCode from 'qrcode'
import type { ShelfDrug } from '../../server/tables/drugs.ts'
import { medicine } from './packs.ts'
import { person, portrait, stranger, type Look } from './portraits.ts'
import {
  ACCENT,
  animation,
  badge,
  blend,
  box,
  darker,
  disc,
  faint,
  GREEN,
  GREY,
  icon,
  lighter,
  line,
  lit,
  MINT,
  move,
  oval,
  picture,
  raised,
  ring,
  shape,
  sprout,
  TEXT,
  tile,
  within,
  words,
  type Pictures,
} from './shapes.ts'

// The pictures that the app's own screens name.

const BLUE = '#4a90d9'
const AMBER = '#f2a33a'
const VIOLET = '#8b7bd8'
const TEAL = '#2fa8a0'
const ROSE = '#e8718a'

/**
 * The scale of 0.72 brings a sprout laid out on 100 units to the full height of 72, and the text
 * starts just after it, at 76. The width is the caller's: a longer text needs a larger one, as
 * nothing measures it.
 */
const logo = (width: number, colour: string, text = '澄禾健康') =>
  picture(width, 72, move(0, 0, sprout(colour), 0.72), words(76, 48, text, 34, colour, { weight: 700, anchor: 'start', spacing: 2 }))

/**
 * A drawing and not yet a picture, so that `code` can set it into its middle as well. All measures
 * follow from `size`: 0.12 is left free at each side, and 100 units at a scale of 0.0076 fill the
 * remaining 0.76. A radius of 0 gives a plain square, as in `imgs/sharepc.png`.
 */
const markOnGreen = (size: number, radius: number) =>
  within(
    size,
    size,
    radius,
    box(0, 0, size, size, blend('#5cc488', GREEN)),
    faint(0.12, disc(size * 0.85, size * 0.1, size * 0.5, '#ffffff')),
    move(size * 0.12, size * 0.12, sprout('#ffffff'), size * 0.0076),
  )

/**
 * Shared by the role's portrait and `doctor-loading.png`, so that both show the same face.
 */
const doctor: Look = { head: 'parted', ground: '#a9dcc0', clothes: GREEN, coat: true }
/**
 * Portraits are laid out on 400 units: 0.6 fills a picture of 240, and 0.5 one of 200. The two
 * bars of the doctor's cross share the centre 274, 329, so they have to be moved together.
 * `doctor` and `anybody` are finished pictures that several addresses reuse, while `role` draws a
 * new one for each look.
 */
const portraits = {
  doctor: picture(240, 240, move(0, 0, stranger('#8fcfab', box(252, 322, 44, 14, GREEN, 4) + box(267, 307, 14, 44, GREEN, 4)), 0.6)),
  anybody: picture(240, 240, move(0, 0, stranger('#a9c9e0'), 0.6)),
  role: (look: Look) => picture(200, 200, move(0, 0, portrait(look), 0.5)),
}

// Tab bars: an outline, and filled in green while selected.
const contacts = (colour: string) =>
  box(20, 12, 46, 58, colour, 9) +
  [26, 41, 56].map(y => box(13, y - 3, 13, 6, colour, 3)).join('') +
  disc(44, 33, 8, '#ffffff') +
  shape('M30 57 C30 42 58 42 58 57 Z', '#ffffff')
const tab = (name: string) => picture(81, 81, icon(name, 40.5, 40.5, 62, GREY, 1.7))
/**
 * Adds `-filled` to the name, so a tab needs both icons in the set: `home` leads to `home-filled`.
 * Where only the outline is to be had, the selected state has to be drawn by hand, the way
 * `contacts` is.
 */
const selectedTab = (name: string) => picture(81, 81, icon(`${name}-filled`, 40.5, 40.5, 62, GREEN))

/** Grows a little past its size and settles. */
const pop = [0.6, 0.75, 0.92, 1.06, 1.12, 1.08, 1.02, 0.98, 1]
/**
 * Scaling works from the upper left corner, so the drawing is shifted to keep its middle in place.
 * At size 81 and scale 0.6 the shift is 16.2, and the centre stays at 40.5 * 0.6 + 16.2 = 40.5. A
 * scale above 1 makes the shift negative, which is right too.
 */
const centred = (size: number, scale: number, drawing: string) => move((size / 2) * (1 - scale), (size / 2) * (1 - scale), drawing, scale)
/**
 * One frame for each scale in `pop`. The last scale is 1, so the icon comes to rest at the 58
 * units that `shopTab` uses, and both states of a tab are equally large. At the peak of 1.12 it
 * measures about 65, still within the 81 of the picture.
 */
const selectedShopTab = (name: string) =>
  animation(
    81,
    81,
    pop.map(scale => centred(81, scale, icon(`${name}-filled`, 40.5, 40.5, 58, GREEN))),
  )
/**
 * A single frame that doesn't move, yet made by `animation`, because its address ends in `.gif`
 * like that of the selected state.
 */
const shopTab = (name: string) => animation(81, 81, [icon(name, 40.5, 40.5, 58, GREY, 1.7)])

/**
 * The frames of one round, not the number of bars. Each frame goes on by 30 degrees, so a
 * thirteenth would equal the first and the round closes without a jump. As 12 is divisible by 3,
 * the bars run exactly four frames apart and pass through the same heights.
 */
const BARS = 12
/** Three bars that rise and fall in turn, for what is on air. */
const bars = (size: number) =>
  animation(
    size,
    size,
    Array.from({ length: BARS }, (_, frame) =>
      [0, 1, 2]
        .map(bar => {
          // Swings between 0.16 and 0.68 of the size, each bar a third of a round from the next.
          // At size 40 the first frame has heights of 17, 26 and 8. The lower limit stays above
          // zero, so no bar vanishes.
          const height = Math.round(size * (0.42 + 0.26 * Math.sin((frame / BARS + bar / 3) * 2 * Math.PI)))
          // At size 40 the bars are 5 wide and start at 9, 18 and 26, which leaves 9 free on both
          // sides.
          const width = Math.round(size / 8)
          // The top is the base line less the height, so the bars grow upwards from a common foot:
          // at size 40 the foot is at 33, and a height of 17 starts at 16. Positions are rounded
          // to whole pixels, which together with `crispEdges` keeps the edges from blurring in so
          // small a picture.
          return box(
            Math.round(size * (0.22 + bar * 0.22)),
            Math.round(size * 0.82) - height,
            width,
            height,
            '#ffffff',
            0,
            'shape-rendering="crispEdges"',
          )
        })
        .join(''),
    ),
    true,
  )

/**
 * The radius of 22 is half the height, which makes the ends round. Icon and text have fixed places
 * meant for two or three characters; a longer text would run into the icon.
 */
const label = (text: string, from: string, to: string, sign: string) =>
  picture(
    176,
    44,
    box(0, 0, 176, 44, blend(from, to), 22),
    icon(sign, 30, 22, 26, '#ffffff'),
    words(104, 31, text, 25, '#ffffff', { weight: 700, spacing: 2 }),
  )

/**
 * The ring of radius 44 runs inside the disc of 54 in a lighter shade of the same colour, so one
 * colour is enough to tell the four promises apart.
 */
const promise = (name: string, colour: string, text: string) =>
  picture(
    280,
    210,
    raised(disc(140, 74, 54, lit(colour)), colour),
    ring(140, 74, 44, lighter(colour, 0.55), 2),
    icon(name, 140, 74, 56, '#ffffff', 1.8),
    words(140, 178, text, 34, TEXT),
  )

/**
 * Draws a QR code with the app's mark in its middle, `size` wide from the corner `x`, `y`. No
 * blank margin is drawn, though readers need one: the caller has to leave light space around it,
 * as the member's card does with 70 on each side.
 */
const code = (text: string, x: number, y: number, size: number, colour: string) => {
  // Level Q lets a reader restore about a quarter of the code. The white square hides 0.22 * 0.22,
  // nearly 5 percent of the area, so a lower level or a larger mark would eat into that reserve.
  const { modules } = QRCode.create(text, { errorCorrectionLevel: 'Q' })
  // The width of one module: a code of 29 modules drawn at 360 has dots of about 12.4. The path
  // below counts in modules, and `move` scales it by this.
  const dot = size / modules.size
  // The modules come as one flat row after row, so the remainder is the column and the quotient
  // the row: with 29 to a row, number 30 is at column 1, row 1. All dark ones go into a single
  // path of unit squares, and `crispEdges` prevents hairlines between neighbours.
  const dots = Array.from(modules.data, (dark, i) => (dark ? `M${i % modules.size} ${Math.floor(i / modules.size)}h1v1h-1z` : '')).join('')
  // The order counts: the dots first, then the white square over them, then the mark on it. Both
  // are centred, as 0.39 * 2 + 0.22 and 0.415 * 2 + 0.17 each make 1, which leaves a white rim of
  // 0.025 around the mark.
  return (
    move(x, y, `<path d="${dots}" fill="${colour}" shape-rendering="crispEdges"/>`, dot) +
    box(x + size * 0.39, y + size * 0.39, size * 0.22, size * 0.22, '#ffffff', size * 0.04) +
    move(x + size * 0.415, y + size * 0.415, markOnGreen(100, 24), size * 0.0017)
  )
}

// Scenes of places where nothing is yet.
const ground = oval(200, 262, 150, 16, '#e4ece8')
const cloud = (x: number, y: number, scale: number) =>
  move(x, y, shape('M12 40 a14 14 0 0 1 4 -27 a20 20 0 0 1 38 -2 a15 15 0 0 1 6 29 Z', '#e4efe9'), scale)
/**
 * Both leaves end at y 54, which the shift puts at 260, so they stand on the oval of `ground`
 * around y 262. Moving the one means moving the other.
 */
const leaves = move(
  308,
  206,
  shape('M0 54 C-24 40 -24 14 -14 0 C2 14 8 34 0 54 Z', '#9ed4b3') + shape('M2 54 C4 30 18 18 34 16 C36 36 22 52 2 54 Z', '#bfe3cc'),
)
/**
 * The thing comes last and therefore stands in front of clouds, ground and leaves. It is drawn in
 * the scene's own 400 by 300 units, with its foot near y 262 if it is to touch the ground.
 */
const emptyScene = (thing: string) => picture(400, 300, cloud(42, 46, 1), cloud(292, 26, 1.2), ground, leaves, thing)

/**
 * The two front sides meet at x 200 and reach down to 262, the middle of the ground. The open
 * flaps follow them because they hang over their upper edges. The dashed trail and its dot stay
 * outside `raised`, which takes the box as one piece.
 */
const emptyBox =
  raised(
    shape('M112 140 L200 112 L288 140 L200 170 Z', '#8fcca8') +
      shape('M112 140 L200 170 V262 L112 232 Z', lit('#bfe3cc')) +
      shape('M288 140 L200 170 V262 L288 232 Z', '#a9d9bb') +
      shape('M112 140 L88 164 L176 196 L200 170 Z', '#d8efe1') +
      shape('M288 140 L312 164 L224 196 L200 170 Z', '#cbe9d6'),
  ) +
  line('M200 92 C186 76 214 62 200 44', '#b9d8c6', 4, 'stroke-dasharray="2 10"') +
  disc(200, 34, 5, '#b9d8c6')
/**
 * The white bubble overlaps the green one and so comes second. Each row of dots sits at the middle
 * of its bubble: the green one spans y 92 to 200, hence 146, and the white one 150 to 228, hence
 * 189.
 */
const quietBubbles =
  raised(
    shape(
      'M96 92 h150 a22 22 0 0 1 22 22 v64 a22 22 0 0 1 -22 22 h-102 l-32 28 v-28 h-16 a22 22 0 0 1 -22 -22 v-64 a22 22 0 0 1 22 -22 Z',
      lit('#a9d9bb'),
    ),
  ) +
  raised(
    shape('M222 150 h86 a18 18 0 0 1 18 18 v42 a18 18 0 0 1 -18 18 h-6 v22 l-26 -22 h-54 a18 18 0 0 1 -18 -18 v-42 a18 18 0 0 1 18 -18 Z', '#ffffff'),
  ) +
  [128, 170, 212].map(x => disc(x, 146, 8, '#ffffff')).join('') +
  [238, 265, 292].map(x => disc(x, 189, 6, '#bfe3cc')).join('')

/**
 * Drawn around the origin, so that `x`, `y` is its middle and the turn leaves it in place. The
 * coloured half has to follow the white outline: at a length of 70 the box spans -35 to 35 with
 * ends of radius 14, and the half runs straight to -21, where its arc of 14 reaches -35.
 */
const capsule = (x: number, y: number, length: number, colour: string, turn = -40) =>
  move(
    x,
    y,
    box(-length / 2, -length / 5, length, length * 0.4, '#ffffff', length / 5, `stroke="${lighter(colour, 0.4)}" stroke-width="${length / 40}"`) +
      shape(`M0 ${-length / 5} H${-length * 0.3} a${length / 5} ${length / 5} 0 0 0 0 ${length * 0.4} H0 Z`, lit(colour)) +
      faint(0.5, box(-length * 0.32, -length * 0.13, length * 0.64, length * 0.06, '#ffffff', length * 0.03)),
    1,
    turn,
  )
/**
 * The score across the middle and its thickness are parts of the radius, so a tablet looks alike
 * at any size.
 */
const tablet = (x: number, y: number, radius: number, colour: string) =>
  disc(x, y, radius, lit(colour)) + line(`M${x - radius * 0.6} ${y} H${x + radius * 0.6}`, darker(colour, 0.12), radius / 7)

/**
 * Laid out on 400 units and scaled as a whole, background included: a size of 320 gives a scale of
 * 0.8. New parts belong inside the `move`, in the units of 400, or they would fit only the large
 * picture.
 */
const noMedicinePicture = (size: number) =>
  picture(
    size,
    size,
    move(
      0,
      0,
      box(0, 0, 400, 400, blend('#f4f9f6', MINT)) +
        raised(box(128, 132, 144, 168, '#ffffff', 14)) +
        box(118, 104, 164, 40, lit('#8fcca8'), 10) +
        box(128, 184, 144, 68, '#cfeada') +
        box(190, 194, 20, 48, '#ffffff', 5) +
        box(176, 208, 48, 20, '#ffffff', 5) +
        capsule(284, 300, 70, '#8fcca8') +
        tablet(116, 306, 19, '#cfeada'),
      size / 400,
    ),
  )

/**
 * Five scallops of 52 make up the awning's 260, in turn coloured and white, beginning and ending
 * with colour. Another number of them needs another width. The front spans 20 to 280, so a caller
 * that centres it reckons with a middle of 150 times the scale.
 */
const shopfront = (x: number, y: number, scale: number, colour = GREEN) =>
  move(
    x,
    y,
    raised(box(20, 60, 260, 160, '#ffffff', 8)) +
      box(20, 40, 260, 40, colour, 8) +
      [0, 1, 2, 3, 4]
        .map(i =>
          shape(`M${20 + i * 52} 80 h52 v14 a26 22 0 0 1 -52 0 Z`, i % 2 ? '#ffffff' : lighter(colour, 0.2), 'stroke="#dcebe2" stroke-width="1"'),
        )
        .join('') +
      box(42, 134, 110, 64, '#d9eef7', 6) +
      box(176, 128, 76, 92, '#bfe0d0', 6) +
      line('M214 128 V220', '#ffffff', 4) +
      box(136, 48, 28, 8, '#ffffff', 2) +
      box(146, 38, 8, 28, '#ffffff', 2),
    scale,
  )

/**
 * The person stands on the lower edge: a figure of 400 units at 0.84 is 336 high, which is what
 * the height is reduced by. The bars and the play button keep their places at the left, where the
 * longest bar ends at 246. At a width of 660 the person begins at 270, so a much narrower picture
 * would let them overlap.
 */
const broadcast = (width: number, height: number) =>
  picture(
    width,
    height,
    box(0, 0, width, height, blend('#7ccf9f', '#2f9c8c')),
    faint(0.14, disc(width * 0.9, 30, 150, '#ffffff'), disc(60, height, 110, '#ffffff')),
    person({ head: 'bob', clothes: '#8fcca8', coat: true }, width * 0.5 - 60, height - 336, 0.84),
    box(50, 74, 196, 20, '#ffffff', 10, 'opacity=".85"'),
    box(50, 112, 140, 16, '#ffffff', 8, 'opacity=".5"'),
    box(50, 144, 164, 16, '#ffffff', 8, 'opacity=".5"'),
    disc(82, 222, 32, '#ffffff', 'opacity=".92"'),
    icon('player-play-filled', 84, 222, 32, GREEN),
  )

/** Light, since dark words stand on it. */
const memberCard = (from: string, to: string) =>
  picture(
    600,
    300,
    within(
      600,
      300,
      28,
      box(0, 0, 600, 300, blend(from, to)),
      faint(0.3, disc(540, 40, 150, '#ffffff'), disc(470, 300, 110, '#ffffff')),
      faint(0.6, icon('pill', 500, 200, 150, '#ffffff', 1.4)),
    ),
  )

/**
 * The faces differ in colour and in the path of the mouth, given in the 96 units of the picture. A
 * curve whose middle point lies below its ends smiles, as with 57 and 80; one with it above them,
 * 70 and 50, looks sad.
 */
const drawnFace = (colour: string, mouth: string) =>
  picture(96, 96, disc(48, 48, 45, lit(colour)), disc(33, 40, 5, '#ffffff'), disc(63, 40, 5, '#ffffff'), line(mouth, '#ffffff', 6))

const scanner = (colour: string) => picture(72, 72, icon('scan', 36, 36, 62, colour, 1.8))
/**
 * `colour` fills the disc and `mark` draws the sign on it. The radius is one less than half the
 * size, so that the edge isn't cut off by the picture's border.
 */
const plus = (size: number, colour: string, mark: string) =>
  picture(size, size, disc(size / 2, size / 2, size / 2 - 1, colour), icon('plus', size / 2, size / 2, size * 0.6, mark, 2.2))
const square = (colour: string, name: string) => picture(120, 120, tile(120, colour, name))
/**
 * The whole picture is the badge. To set one into a larger scene, use `badgeAt`, which returns a
 * drawing.
 */
const round = (size: number, colour: string, name: string) => picture(size, size, badge(size, colour, name))

/** The corners that a camera's picture is caught in. */
const corners = (x: number, y: number, width: number, height: number, colour: string) =>
  line(
    `M${x} ${y + 34}V${y}H${x + 34}M${x + width - 34} ${y}H${x + width}V${y + 34}M${x + width} ${y + height - 34}V${y + height}H${x + width - 34}M${x + 34} ${y + height}H${x}V${y + height - 34}`,
    colour,
    7,
  )
/**
 * Only looks like a bar code: the widths follow no standard. The digits are taken twice, so 13 of
 * them give 26 bars, 8.6 apart and about 220 wide in all, with the number below near the middle. A
 * digit's remainder by 4 sets its width: 6, 9 and 7 give 5, 3.5 and 6.5. The widest is 6.5, so a
 * gap always remains.
 */
const barCode = (digits: string, x: number, y: number) =>
  [...`${digits}${digits}`].map((digit, i) => box(x + i * 8.6, y, 2 + (Number(digit) % 4) * 1.5, 84, TEXT)).join('') + words(x + 112, y + 114, digits, 24, TEXT, { spacing: 4 })
/**
 * A made-up record, because `medicine` draws a pack from a row of the shelf. The type asks for its
 * fields, so one that becomes required there has to be added here too.
 */
const sample: ShelfDrug = {
  id: '', drugName: '感冒灵颗粒', commonName: '', spec: '10g*9袋', factoryName: '', packageUnit: '盒', price: '', otcType: 'OTC_A', kind: '感冒发热', indication: '', drugImgUrl: '', barCode: '',
}
/**
 * The corners span 50 to 350 and 28 to 232, centred in the picture, and come last so that they lie
 * over what is shown. Their colour carries the message: green for the two things to hold before
 * the camera, rose for the two that don't help.
 */
const tip = (colour: string, ...drawing: string[]) => picture(400, 260, box(0, 0, 400, 260, '#f4f9f6', 20), ...drawing, corners(50, 28, 300, 204, colour))

/**
 * The key is the address, and its ending has to fit the value: `.gif` goes with the helpers built
 * on `animation`, `.png` with those built on `picture`. All entries are composed on import, even
 * when `draw.ts` is asked for a single address, so constants used here must be declared above.
 */
export const interfacePictures: Pictures = {
  'imgs/online-shop/tip-photo.png': tip(GREEN, move(78, 2, medicine(sample, 3), 0.62)),
  'imgs/online-shop/tip-code.png': tip(GREEN, barCode('6971234567890', 88, 72)),
  'imgs/online-shop/tip-other-code.png': tip(ROSE, barCode('8412345678905', 88, 72)),
  'imgs/online-shop/tip-no-code.png': tip(ROSE, code('https://chenghe.example', 130, 60, 140, TEXT)),

  'imgs/logo.png': picture(240, 240, markOnGreen(240, 56)),
  'imgs/mvrxLogo.png': logo(236, GREEN),
  'imgs/main/logo-chengh.png': logo(236, GREEN),
  'imgs/home/home-nav-logo.png': logo(236, '#ffffff'),
  'imgs/sharepc.png': picture(300, 300, markOnGreen(300, 0)),

  'imgs/main/shouye.png': selectedTab('home'),
  'imgs/main/shouye1.png': tab('home'),
  'imgs/main/xiaoxi.png': selectedTab('message-circle'),
  'imgs/main/xiaoxi1.png': tab('message-circle'),
  'imgs/main/wode.png': selectedTab('user'),
  'imgs/main/wode1.png': tab('user'),
  'imgs/main/fensi.png': picture(81, 81, contacts(GREEN)),
  'imgs/main/fensi1.png': tab('address-book'),
  'imgs/online-shop/shouye.gif': selectedShopTab('home'),
  'imgs/online-shop/shouye-1.gif': shopTab('home'),
  'imgs/online-shop/fenlei.gif': selectedShopTab('category'),
  'imgs/online-shop/fenlei-1.gif': shopTab('category'),
  'imgs/online-shop/wode.gif': selectedShopTab('user'),
  'imgs/online-shop/wode-1.gif': shopTab('user'),

  'imgs/doctor/doctormoren.png': portraits.doctor,
  'imgs/doctorIM/doctormoren.png': portraits.doctor,
  'imgs/online-shop/doctormoren.png': portraits.doctor,
  'imgs/remotePresc/avtor.png': portraits.doctor,
  'imgs/doctor/patientmoren.png': portraits.anybody,
  'imgs/online-shop/patientmoren.png': portraits.anybody,
  'imgs/theme/main/avtor.png': portraits.anybody,
  'imgs/role/doctor.png': portraits.role(doctor),
  'imgs/role/patient.png': portraits.role({ head: 'long', ground: '#f8d9b0', clothes: ACCENT }),
  'imgs/role/seller.png': portraits.role({ head: 'short', ground: '#c3cdf0', clothes: '#41557f', glasses: true }),
  'imgs/role/sender.png': portraits.role({ head: 'short', ground: '#bfe3cc', clothes: GREEN, cap: GREEN }),
  'imgs/male.png': round(48, BLUE, 'gender-male'),
  'imgs/female.png': round(48, ROSE, 'gender-female'),

  'imgs/empty.png': emptyScene(emptyBox),
  'imgs/doctorIM/empty_mes.png': emptyScene(quietBubbles),
  'imgs/vip/remind.png': emptyScene(
    raised(disc(200, 164, 84, lit('#8fcca8')) + disc(200, 164, 66, '#ffffff')) +
      line('M200 124 V166 L228 184', GREEN, 9) +
      line('M132 84 L104 112 M268 84 L296 112', '#8fcca8', 18) +
      capsule(124, 246, 66, ACCENT, -20) +
      tablet(268, 250, 16, AMBER),
  ),
  'imgs/presc_video/wait.png': picture(
    400,
    300,
    ground,
    cloud(30, 40, 1.1),
    move(70, 24, person({ head: 'bun', clothes: GREEN, coat: true }, 0, 0, 0.6)),
    raised(box(232, 96, 112, 146, '#ffffff', 12)),
    box(262, 86, 52, 20, GREEN, 8),
    [130, 154, 178].map(y => box(252, y, 72, 8, '#d5e6dc', 4)),
    badgeAt(318, 224, 26, ACCENT, 'hourglass'),
  ),

  'imgs/online-medicine/moren750.png': noMedicinePicture(400),
  'imgs/online-medicine/morentu(160x160px).png': noMedicinePicture(320),
  'imgs/online-medicine/storemoren.png': picture(
    400,
    300,
    box(0, 0, 400, 300, blend('#e3f4ea', '#b9e0cb')),
    cloud(34, 30, 1),
    oval(200, 268, 190, 20, '#9fcfb4'),
    shopfront(40, 40, 1.06),
  ),
  'imgs/doctorIM/doctor.png': picture(
    300,
    300,
    box(0, 0, 300, 300, blend('#dff0fa', '#b4d9ee')),
    oval(150, 262, 140, 16, '#8fbcd4'),
    raised(box(54, 110, 192, 152, '#ffffff', 8) + box(104, 62, 92, 200, '#f4fafd', 8)),
    disc(150, 100, 24, GREEN),
    icon('plus', 150, 100, 32, '#ffffff', 3.4),
    [68, 206].flatMap(x => [130, 162, 194].map(y => box(x, y, 26, 18, '#a9d4ea', 4))),
    [118, 156].map(x => box(x, 142, 26, 20, '#a9d4ea', 4)),
    box(128, 196, 44, 66, '#6fb3d2', 5),
    line('M150 198 V262', '#ffffff', 3),
  ),
  'imgs/doctorIM/bgmoren.png': picture(
    750,
    420,
    box(0, 0, 750, 420, blend('#58b98a', '#256e6b')),
    faint(0.12, disc(620, 60, 210, '#ffffff'), disc(90, 400, 170, '#ffffff'), disc(390, 250, 120, '#ffffff')),
    faint(0.3, line('M0 250 H210 L240 190 L280 320 L318 150 L352 276 L374 250 H750', '#ffffff', 6)),
    faint(0.16, icon('stethoscope', 610, 220, 230, '#ffffff', 1.4)),
  ),
  'imgs/doctorIM/svctype750.png': picture(
    750,
    420,
    box(0, 0, 750, 420, blend('#d9f1e3', '#8fcfae')),
    faint(0.35, disc(640, 70, 170, '#ffffff'), disc(70, 380, 130, '#ffffff')),
    person({ head: 'bob', clothes: GREEN, coat: true }, 190, 36, 0.96),
    raised(box(76, 96, 168, 84, '#ffffff', 24)),
    [120, 160, 200].map((x, i) => disc(x, 138, 9, i === 1 ? GREEN : '#a9d9bb')),
    raised(box(534, 172, 140, 104, '#ffffff', 24)),
    icon('heartbeat', 604, 224, 70, ACCENT, 1.8),
  ),
  'doctor-loading.png': picture(
    500,
    600,
    box(0, 0, 500, 600, blend('#3b8f74', '#173f45')),
    [200, 160, 120].map(radius => disc(250, 260, radius, '#ffffff', 'opacity=".07"')),
    move(164, 174, within(172, 172, 86, move(0, 0, portrait(doctor), 0.43))),
    ring(250, 260, 88, '#ffffff', 4),
    [211, 237, 263, 289].map((x, i) => disc(x, 462, 6, '#ffffff', `opacity="${0.35 + i * 0.2}"`)),
  ),
  'imgs/idCard.png': picture(
    640,
    400,
    box(0, 0, 640, 400, '#f2f8f5', 24),
    raised(box(70, 60, 500, 280, blend('#ffffff', '#dcefe5'), 22)),
    [120, 166, 212].map((y, i) => box(112, y, [190, 130, 210][i], 18, '#c3dfd0', 9)),
    box(112, 276, 300, 18, '#a9d0bb', 9),
    box(404, 100, 126, 150, '#cfe6da', 12),
    disc(467, 152, 28, '#8fc0a6'),
    shape('M416 250 C416 178 518 178 518 250 Z', '#8fc0a6'),
    line('M28 78 V28 H78 M562 28 H612 V78 M612 322 V372 H562 M78 372 H28 V322', GREEN, 8),
  ),
  'imgs/codeLogin.png': picture(
    320,
    300,
    cloud(10, 30, 1),
    cloud(240, 10, 1),
    raised(box(40, 66, 240, 156, '#ffffff', 16) + box(52, 78, 216, 132, blend('#d9f1e3', '#a9dcc0'), 8)),
    box(138, 222, 44, 26, '#cfdcd5'),
    box(104, 244, 112, 12, '#b9cbc1', 6),
    icon('scan', 160, 144, 104, GREEN, 1.6),
    raised(disc(256, 216, 34, lit(ACCENT))),
    icon('check', 256, 216, 42, '#ffffff', 2.8),
  ),

  'imgs/live/default.png': broadcast(690, 368),
  'imgs/main/default.png': broadcast(660, 352),
  'imgs/live/icon2.png': picture(48, 48, icon('clock', 24, 24, 44, '#ffffff')),
  'imgs/live/zhibo-living.png': label('直播中', '#f58a5c', ACCENT, 'broadcast'),
  'imgs/live/zhibo-notice.png': label('预告', '#5cc488', GREEN, 'bell'),
  'imgs/live/zhibo-review.png': picture(
    300,
    64,
    box(4, 14, 10, 38, lit(GREEN), 5),
    words(30, 46, '精彩回顾', 38, TEXT, { weight: 700, anchor: 'start' }),
    icon('player-play-filled', 216, 33, 26, ACCENT),
  ),
  'imgs/live/zhibz2.gif': bars(40),
  'imgs/main/zhibz.gif': bars(32),

  'imgs/main/guoqibaozheng.png': promise('calendar-check', AMBER, '效期保证'),
  'imgs/main/youzhifuwu.png': promise('heart-handshake', ROSE, '优质服务'),
  'imgs/main/zhuanyeanquan.png': promise('shield-check', GREEN, '专业安全'),
  'imgs/main/zhengpinhanghuo.png': promise('rosette-discount-check', BLUE, '正品行货'),

  'imgs/message/01.png': square(BLUE, 'speakerphone'),
  'imgs/message/02.png': square(GREEN, 'stethoscope'),
  'imgs/message/03.png': square(AMBER, 'pill'),
  'imgs/message/04.png': square(VIOLET, 'package'),
  'imgs/message/see.png': picture(48, 48, icon('eye', 24, 24, 44, GREEN)),
  'imgs/message/noRead.png': picture(48, 48, icon('mail', 23, 26, 42, GREEN), disc(39, 11, 8, ACCENT)),

  'imgs/doctorIM/img.png': square(BLUE, 'photo'),
  'imgs/doctorIM/mkbs.png': square(ACCENT, 'broadcast'),
  'imgs/doctorIM/service.png': square(GREEN, 'heart-handshake'),
  'imgs/doctorIM/article.png': square(VIOLET, 'article'),
  'imgs/doctorIM/drug.png': square(TEAL, 'pill'),
  'imgs/doctorIM/fenzhu.png': square(BLUE, 'tags'),
  'imgs/doctorIM/team.png': square(AMBER, 'users-group'),
  'imgs/doctorIM/xinhuanzhe.png': square(GREEN, 'user-plus'),
  'imgs/doctorIM/leavaMsg.png': square(TEAL, 'message-2'),

  'imgs/remotePresc/presc_picture.png': square(AMBER, 'photo'),
  'imgs/remotePresc/presc_remote.png': square(BLUE, 'building-hospital'),
  'imgs/remotePresc/presc_video.png': square(GREEN, 'video'),
  'imgs/remotePresc/presc_like.png': picture(48, 48, icon('thumb-up-filled', 24, 24, 42, ACCENT)),
  'imgs/presc_video/video.png': round(96, GREEN, 'video'),
  'imgs/presc_video/close.png': picture(140, 140, disc(70, 70, 68, lit('#e84b4b')), move(70, 70, icon('phone-filled', 0, 0, 72, '#ffffff'), 1, 135)),
  'imgs/drugRemind/nice.png': drawnFace(GREEN, 'M30 57 Q48 80 66 57'),
  'imgs/drugRemind/same.png': drawnFace(AMBER, 'M32 64 H64'),
  'imgs/drugRemind/bad.png': drawnFace('#8fa0ad', 'M30 70 Q48 50 66 70'),

  'imgs/add.png': plus(120, MINT, GREEN),
  'imgs/icon-add.png': plus(96, MINT, GREEN),
  'imgs/online-medicine/jiaobiao42-32px.png': picture(
    84,
    64,
    box(0, 4, 84, 56, '#f0503c', 28),
    shape('M4 32 V60 H34 Z', '#f0503c'),
    words(42, 45, '99+', 34, '#ffffff', { weight: 700 }),
  ),
  'imgs/right-icon.png': picture(48, 48, icon('chevron-right', 24, 24, 44, GREY)),
  'imgs/phone.png': picture(60, 60, icon('device-mobile', 30, 30, 54, GREEN)),
  'imgs/password.png': picture(60, 60, icon('lock', 30, 30, 54, GREEN)),
  'imgs/icon-scan.png': scanner(TEXT),
  'imgs/icon-scan-white.png': scanner('#ffffff'),
  'imgs/icon-message-white.png': picture(72, 72, icon('message-circle', 36, 36, 62, '#ffffff', 1.8)),
  'imgs/icon-marker.png': picture(
    120,
    120,
    oval(60, 112, 20, 5, '#1d4a35', 'opacity=".25"'),
    shape('M60 110 C36 78 20 66 20 44 a40 40 0 0 1 80 0 C100 66 84 78 60 110 Z', lit(GREEN)),
    disc(60, 44, 25, '#ffffff'),
    icon('plus', 60, 44, 38, GREEN, 4),
  ),

  'imgs/error.png': round(96, '#e84b4b', 'x'),
  'imgs/icon-success-bg-main.png': round(96, GREEN, 'check'),

  'imgs/online-shop/my_wish_unpai@2x.png': round(120, AMBER, 'wallet'),
  'imgs/online-shop/my_wish_send1@2x.png': round(120, AMBER, 'package'),
  'imgs/online-shop/my_wish_transi1@2x.png': round(120, BLUE, 'truck-delivery'),
  'imgs/online-shop/Frame2371@2x.png': round(120, GREEN, 'check'),
  'imgs/online-shop/cancelorder@2x.png': round(120, '#9aa5ab', 'x'),
  'imgs/online-shop/icon_mark@2x.png': round(120, AMBER, 'file-alert'),
  'imgs/online-shop/icon_perfect@2x.png': square(AMBER, 'clipboard-text'),

  'imgs/sharemenu/wechatfriend.png': round(120, GREEN, 'messages'),
  'imgs/sharemenu/wechatmoments.png': round(120, AMBER, 'aperture'),

  'imgs/vip/orgen.png': memberCard('#fde3d1', '#f8b994'),
  'imgs/vip/blue.png': memberCard('#dcecfc', '#a5cdf4'),
  'imgs/vip/yellow.png': memberCard('#fdedca', '#f8d182'),
  'imgs/vip/code.png': picture(
    600,
    760,
    box(0, 0, 600, 760, blend('#5cc488', GREEN)),
    box(50, 50, 500, 660, '#ffffff', 32),
    words(300, 138, '会员码', 44, TEXT, { weight: 700 }),
    words(300, 186, '到店出示，积分与优惠同享', 24, '#888888'),
    code('https://member.chenghe.example', 120, 224, 360, TEXT),
    words(300, 652, '澄禾健康', 30, GREEN, { weight: 700, spacing: 4 }),
  ),
  'imgs/online-medicine/tengxunQRCode.png': picture(
    300,
    300,
    box(0, 0, 300, 300, '#ffffff'),
    code('https://pharmacist.chenghe.example', 24, 24, 252, TEXT),
  ),
}

/**
 * A function declaration, since the table above calls it while the module is still loading; a
 * `const` down here wouldn't be ready by then.
 */
function badgeAt(x: number, y: number, radius: number, colour: string, name: string) {
  // A badge starts at its upper left corner, so it is moved back by the radius to make `x`, `y`
  // its centre: 318, 224 with a radius of 26 puts a badge of 52 at 292, 198.
  return move(x - radius, y - radius, badge(radius * 2, colour, name))
}
