/*
 * Builds, as this module loads, a map from file path to picture for the records that the local
 * server starts with. Tables of looks, streets and icons come first; scene functions turn them
 * into pieces of SVG, and seedPictures gathers the results under their paths. Most paths are
 * numbered by position in a list, so the order of these tables is part of the result. The server's
 * own drug and identity card tables are read too, which ties the drawn packs and cards to the
 * seeded rows. Nothing is written to disk here.
 */
import { drugs } from '../../server/tables/drugs.ts'
import { identityCards } from '../../server/tables/identityCards.ts'
import { medicine, medicinePicture } from './packs.ts'
import { person, portrait, type Look } from './portraits.ts'
import { articleCovers, banner, entry, identityCard, liveCover, offer, paperPrescription, pharmacy, poster, seal, strip, type Street } from './scenes.ts'
import { ACCENT, badge, box as rectangle, disc, faint, GREEN, lighter, lit, move, picture, raised, shape, words, type Picture, type Pictures } from './shapes.ts'

// The pictures of the records that the local server starts with.

const doctors: Look[] = [
  { head: 'parted', ground: '#9fd4ba', clothes: '#4a90d9', coat: true, glasses: true, hair: '#4b4d55' },
  { head: 'long', ground: '#f6c9b8', clothes: '#e0567a', coat: true },
  { head: 'bob', ground: '#b9cdf2', clothes: '#8b7bd8', coat: true, hair: '#4a3a38' },
  { head: 'bun', ground: '#f7dca6', clothes: '#2fa8a0', coat: true, skin: 'warm' },
  { head: 'short', ground: '#a9dcc0', clothes: GREEN, coat: true, skin: 'warm' },
  { head: 'thin', ground: '#c2d6e2', clothes: '#5c7c99', coat: true, old: true, hair: '#c6cbd0' },
  { head: 'curly', ground: '#e3c8e8', clothes: '#b0609f', coat: true, old: true, glasses: true, hair: '#8d8a92' },
  { head: 'tail', ground: '#bfe6e4', clothes: ACCENT, coat: true, hair: '#5a3f33' },
  { head: 'short', ground: '#c9d6f5', clothes: '#3f6fb0', coat: true, glasses: true, hair: '#3c3a40' },
  { head: 'parted', ground: '#f3d9b8', clothes: '#7a5fb0', coat: true, skin: 'tan' },
  { head: 'bob', ground: '#cfe8cf', clothes: '#e07a5f', coat: true, skin: 'warm' },
  { head: 'short', ground: '#d5e3f0', clothes: '#2fa8a0', coat: true, hair: '#5d5a60', glasses: true },
  { head: 'bun', ground: '#f3cfd6', clothes: '#7a5fb0', coat: true, hair: '#4a3a38' },
  { head: 'thin', ground: '#e6dcc6', clothes: '#a0623f', coat: true, old: true, skin: 'tan', hair: '#b9bcc2' },
  { head: 'long', ground: '#cfe3f6', clothes: '#e8a52c', coat: true, hair: '#6a4633', skin: 'warm' },
  { head: 'parted', ground: '#dfe6c4', clothes: '#5b8def', coat: true, skin: 'warm' },
  { head: 'tail', ground: '#f5ddc9', clothes: '#45b08c', coat: true, glasses: true },
  { head: 'short', ground: '#d9d2f0', clothes: '#c05a5a', coat: true },
  { head: 'parted', ground: '#c4e4e6', clothes: '#3d6f8f', coat: true, hair: '#6b5a4c', skin: 'tan' },
  { head: 'curly', ground: '#dcebd0', clothes: '#4a90d9', coat: true, hair: '#5a3f33' },
  { head: 'tail', ground: '#f5d0d8', clothes: '#3a9f8f', coat: true, glasses: true, hair: '#3f3436' },
]
/**
 * The position gives the file number: the first look becomes seed/person-01.png. Add new looks at
 * the end, because one put in the middle moves every later face to another file.
 */
const persons: Look[] = [
  { head: 'curly', ground: '#f6d3c4', clothes: '#d9657c', hair: '#6d6468', old: true },
  { head: 'short', ground: '#bcd8ee', clothes: '#456f9c', skin: 'warm' },
  { head: 'long', ground: '#f8dfae', clothes: GREEN, hair: '#553b32' },
  { head: 'thin', ground: '#cbd9cf', clothes: '#7a6a58', hair: '#d0d4d8', old: true, glasses: true },
  { head: 'tail', ground: '#d8ccf2', clothes: '#f2a33a' },
  { head: 'parted', ground: '#bfe6d8', clothes: ACCENT, glasses: true, skin: 'tan' },
]
/** Of the sample identity cards. */
const cardHolders: Omit<Look, 'ground'>[] = [
  { head: 'thin', clothes: '#5c7c99', hair: '#d0d4d8', old: true },
  { head: 'short', clothes: ACCENT },
]
/**
 * One street for each shop picture, numbered in this order. The two entries with night set, the
 * fourth and the tenth, are also those with dark skies, so change both together.
 */
const streets: Street[] = [
  { sky: ['#d9f0fb', '#a9d9ef'], wall: '#fbf6ec', sign: '#3ba864', beside: 'trees', front: 'awning' },
  { sky: ['#fde9cf', '#f7c79b'], wall: '#f6e3cf', sign: '#2f9159', beside: 'towers', front: 'glass' },
  { sky: ['#e5f5ea', '#b4dfc6'], wall: '#ffffff', sign: '#3ba864', beside: 'hills', front: 'arcade' },
  { sky: ['#2f3d6d', '#6472a8'], wall: '#8c96b8', sign: '#2fa36a', beside: 'towers', front: 'awning', night: true },
  { sky: ['#e3edfb', '#b4cbee'], wall: '#e7b08f', sign: '#2f8f6c', beside: 'houses', front: 'arcade' },
  { sky: ['#d8f3f1', '#9bd9d3'], wall: '#f4f9f8', sign: '#2f9f8f', beside: 'towers', front: 'glass' },
  { sky: ['#fdeee8', '#f5c3b5'], wall: '#fff7f1', sign: '#3ba864', beside: 'houses', front: 'awning' },
  { sky: ['#dff0fa', '#a6cde8'], wall: '#c9d9e2', sign: '#2f9159', beside: 'trees', front: 'glass' },
  { sky: ['#f7f2d6', '#e9d695'], wall: '#fffbea', sign: '#4d9f4a', beside: 'hills', front: 'awning' },
  { sky: ['#3b3566', '#8d6f9e'], wall: '#a892ad', sign: '#37a56c', beside: 'houses', front: 'glass', night: true },
  { sky: ['#e8e9fa', '#bfc2ec'], wall: '#f3f1fb', sign: '#3ba864', beside: 'towers', front: 'arcade' },
  { sky: ['#e0f5e0', '#a8dba6'], wall: '#d99a7c', sign: '#2c8a52', beside: 'trees', front: 'arcade' },
]

/**
 * Picks looks by position and skips the first and the fourth. The banners and live covers
 * therefore show the same faces as the doctors' own portraits: lin is the look behind
 * seed/doctor-02.png and elder the one behind seed/doctor-06.png. Reordering doctors changes who
 * appears in all of them.
 */
const [, lin, zhou, , zhao, elder] = doctors
/**
 * Takes a position in the full drugs table, not a drug's id. The highest position used in this
 * module is 39, so the table needs at least 40 rows, and reordering it puts other packs on the
 * banners and posters.
 */
const carton = (at: number) => move(410, 84, medicine(drugs[at], at), 0.52)
/**
 * Stands further right and higher than a carton and is drawn a little larger, so that one of each
 * fits side by side at the end of a banner.
 */
const bottle = (at: number) => move(524, 44, medicine(drugs[at], at), 0.6)
/**
 * SVG paints later pieces over earlier ones, so the order of each sum decides what stands in
 * front: the carton before the bottle, and the larger doctor at 418 before the smaller one at 540.
 */
const banners = [
  banner(['#5cc98b', '#2c9a66'], '慢病用药 省心到家', '药师把关，附近药房配送', '去购药', bottle(29) + carton(1)),
  banner(
    ['#7fb6f2', '#3f74cf'],
    '名医在线 视频问诊',
    '不用排队，在家就能看医生',
    '找医生',
    person(lin, 540, 54, 0.64) + person(doctors[0], 418, 36, 0.7),
  ),
  banner(['#fbb07c', '#e2653a'], '换季时节 呵护呼吸', '感冒咳嗽常备药，一次配齐', '去看看', bottle(19) + carton(14)),
]
/** Doctors side by side, at the end of a banner. */
const colleagues = (...looks: Look[]) => looks.map((look, i) => person(look, 546 - (looks.length - 1 - i) * 106, 54, 0.62)).join('')
/**
 * With two looks, colleagues places them at x 440 and 546. The last one keeps its place at 546 and
 * the row grows to the left, towards the text.
 */
const searches = [
  banner(['#5cc4b8', '#2a8f93'], '糖尿病专病门诊', '名医坐镇，血糖管理不走弯路', '去咨询', colleagues(doctors[0], doctors[12])),
  banner(['#f2a37a', '#d9654e'], '宝宝生病别慌张', '儿科医生在线，随时问一问', '找儿科', colleagues(doctors[7], doctors[14])),
]
/**
 * Three looks stand at x 334, 440 and 546. A fourth would start at 228, so check the room left for
 * the title before adding one.
 */
const teams = [
  banner(['#5cc98b', '#2c9a66'], '代谢病专家团队', '内分泌、心血管、神经内科', '', colleagues(lin, elder, doctors[0])),
  banner(['#8fa8ee', '#5468c4'], '妇儿健康团队', '妇科、儿科医生一起守护', '', colleagues(doctors[6], doctors[7], doctors[14])),
]

/**
 * Numbered by position like the other lists: calendar-heart, the third, becomes seed/offer-03.png.
 */
const offers = [
  offer('message-2', GREEN),
  offer('message-question', '#4a90d9'),
  offer('calendar-heart', '#e0567a'),
  offer('users-group', '#8b7bd8'),
  offer('stethoscope', '#2fa8a0'),
]

/**
 * Drawn by serviceIcon, just like services. Each name must be in the Tabler set, or icon throws
 * and this module fails to load.
 */
const departments: [name: string, colour: string][] = [
  ['droplet', '#4a90d9'],
  ['heartbeat', '#e0567a'],
  ['brain', '#8b7bd8'],
  ['gender-female', '#ee7f96'],
  ['lungs', '#2fa8a0'],
  ['baby-bottle', '#f2a33a'],
  ['bone', '#5b8def'],
  ['sparkles', ACCENT],
  ['soup', '#e8a52c'],
  ['leaf', GREEN],
  ['eye', '#4a90d9'],
  ['dental', '#45b08c'],
  ['ribbon-health', '#b0609f'],
]

/**
 * Puts a pack anywhere at any size, where carton and bottle have fixed places. Since this name is
 * taken here, the rectangle function of the same name is imported as rectangle.
 */
const box = (at: number, x: number, y: number, scale: number) => move(x, y, medicine(drugs[at], at), scale)
/**
 * The first entry is tall, 568 by 680, and the other two are wide, 704 by 304. The figure's place
 * and scale belong to the format: 1.35 in the tall one, 0.8 towards the right in the wide ones.
 */
const entries = [
  entry(568, 680, '#dcf3e6', '#8fd3ad', person(doctors[0], 150, 236, 1.35)),
  entry(704, 304, '#e2edfb', '#a3c4ee', person(zhao, 470, 62, 0.8)),
  entry(704, 304, '#fdeadd', '#f6bd94', person(zhou, 470, 62, 0.8)),
]
/**
 * Fills a grid of two columns, row by row: four packs land at (88, 480), (378, 480), (88, 800) and
 * (378, 800). A fifth would open a third row at y 1120.
 */
const goods = (...places: number[]) => places.map((at, i) => box(at, 88 + (i % 2) * 290, 480 + Math.floor(i / 2) * 320, 0.74)).join('')
/**
 * The positions are given in reading order, so the first poster has drugs 14 and 15 above 26 and
 * 33.
 */
const posters = [
  poster(['#5cc98b', '#2c9a66'], '家庭常备药', '感冒 肠胃 外用，一次配齐', goods(14, 15, 26, 33)),
  poster(['#7fb6f2', '#3f74cf'], '在家测一测', '血压 血糖 体温，心里有数', goods(36, 37, 38, 39)),
]

/**
 * Colours must be written as a hash and six lowercase hex digits. The badge's gradient is found
 * again by a pattern that matches just this form; with capitals the fill would point to a gradient
 * that is never defined.
 */
const services: [name: string, colour: string][] = [
  ['pill', GREEN],
  ['video', '#4a90d9'],
  ['stethoscope', '#2fa8a0'],
  ['alarm', '#f2a33a'],
  ['heart-handshake', '#e0567a'],
  ['calendar-event', '#5b8def'],
  ['message-chatbot', '#45b08c'],
  ['building-store', ACCENT],
  ['news', '#8b7bd8'],
  ['crown', '#e8a52c'],
  ['star', '#ee7f96'],
  ['layout-grid', '#8fa0ad'],
  ['truck-delivery', '#4a90d9'],
  ['arrows-exchange', '#2fa8a0'],
  ['package', ACCENT],
  ['building-warehouse', '#8b7bd8'],
  ['chart-line', '#5b8def'],
  ['clipboard-list', '#f2a33a'],
  ['certificate', '#2fa8a0'],
  ['users', '#e0567a'],
  ['file-download', '#45b08c'],
]
/**
 * The badge is 120 wide and starts at (12, 8), so its centre is (72, 68), which is where the pale
 * disc is centred as well. Move one and the other must follow. The margin around the badge leaves
 * room for its shadow, and the disc comes last so that it lies over the badge as a thin veil.
 */
const serviceIcon = ([name, colour]: (typeof services)[number]) =>
  picture(144, 144, raised(move(12, 8, badge(120, colour, name, 0.54)), colour, 6), faint(0.14, disc(72, 68, 52, lighter(colour, 0.9))))

/** A frame that lies over a drug's picture and leaves its middle free. */
const frame = (colour: string, text: string) =>
  picture(
    400,
    400,
    rectangle(5, 5, 390, 390, 'none', 16, `stroke="${colour}" stroke-width="10"`),
    shape('M5 330 H250 L290 395 H21 a16 16 0 0 1 -16 -16 Z', lit(colour)),
    words(134, 376, text, 34, '#ffffff', { weight: 700 }),
  )

/**
 * Counts from 1 and pads to two digits, so the first shop is seed/shop-01.png and the tenth
 * seed/shop-10.png. An entry's number is nothing but its place in the list given.
 */
const numbered = (name: string, pictures: Picture[]): Pictures =>
  Object.fromEntries(pictures.map((drawn, i) => [`seed/${name}-${String(i + 1).padStart(2, '0')}.png`, drawn]))
/**
 * The scale of 0.8 fits a portrait of 400 units into the 320 pixels of the picture.
 */
const face = (look: Look) => picture(320, 320, move(0, 0, portrait(look), 0.8))

/**
 * Drugs without a drugImgUrl are dropped before numbering, so drug file numbers count just the
 * rows that have one and can differ from positions in the table. Identity cards are paired with
 * cardHolders by position, so each card needs a holder there. Paths written out in full, such as
 * the seals and the shop banner outside seed/, don't shift when others are added. If two entries
 * had the same path, the later one would win.
 */
export const seedPictures: Pictures = {
  ...numbered('drug', drugs.filter(({ drugImgUrl }) => drugImgUrl).map(medicinePicture)),
  ...numbered('doctor', doctors.map(face)),
  ...numbered('person', persons.map(face)),
  ...numbered('shop', streets.map(pharmacy)),
  ...numbered('article', articleCovers),
  ...numbered('live', [
    liveCover(doctors[0], '#3f9f7a', 'droplet', ['salad', 'run']),
    liveCover(lin, '#d9656a', 'heartbeat', ['activity', 'pill']),
    liveCover(zhao, '#4a86cf', 'pill', ['clock', 'shield-check']),
    liveCover(doctors[6], '#8b76c9', 'moon-stars', ['bed', 'cup']),
  ]),
  ...numbered('banner', banners),
  ...numbered('entry', entries),
  ...numbered('poster', posters),
  'seed/strip-01.png': strip(['#7ccfa4', '#3a9f8f'], '慈善援助 为爱减负', '大病用药援助项目，在线申请', box(4, 500, 26, 0.42) + box(9, 610, 40, 0.4)),
  'imgs/online-shop/banner.png': strip(['#5aa8d8', '#3f7fbf'], '国有药房 品质保障', '执业药师在岗，用药随时可问', box(15, 500, 26, 0.42) + box(32, 610, 40, 0.4)),
  ...numbered('team', teams),
  ...numbered('search', searches),
  ...numbered('frame', [frame(ACCENT, '药师推荐'), frame(GREEN, '家庭常备')]),
  ...numbered('service', services.map(serviceIcon)),
  ...numbered('idcard', identityCards.map(({ Name, IdNum }, at) => identityCard(cardHolders[at], Name, IdNum))),
  ...numbered('presc', [
    paperPrescription('澄江大学附属医院', '姓名：冯桂英　性别：女　科别：神经内科', '高血压', [drugs[6]], '口服，每日1次，早餐后', '马建平'),
    paperPrescription('澄江大学附属医院', '姓名：冯桂英　性别：女　科别：神经内科', '高血压', [drugs[6], drugs[7]], '口服，每日1次，早餐后', '马建平'),
    paperPrescription('澄江市人民医院', '姓名：张桂芳　性别：女　科别：心血管内科', '高血压', [drugs[6]], '口服，每日1次，早餐后', '林晓雯'),
  ]),
  ...numbered('offer', offers),
  ...numbered('department', departments.map(serviceIcon)),
  'seed/seal-2001.png': seal('陈志远', '澄江市人民医院', '医师'),
  'seed/seal-2004.png': seal('吴倩', '澄江市人民医院', '远程门诊'),
  'seed/seal-2005.png': seal('马建平', '澄江大学附属医院', '医师'),
  'seed/seal-2010.png': seal('唐雨桐', '澄江市人民医院', '医师'),
  'seed/seal-2101.png': seal('赵明华', '澄禾大药房', '药师'),
  'seed/seal-2102.png': seal('钱雅文', '澄禾大药房', '药师'),
}
