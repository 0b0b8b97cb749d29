/*
 * Plays the partner hospital that decides on prescriptions for shop orders. `ask` files an inquiry
 * under a random secret and puts the page's address into the order; the page or the /dev section
 * then calls `decide`, which settles it. The state lies in the order's divuduInquiryStatus: '0' to
 * be asked, '1' asked, '5' prescribed, '99' refused. Inquiries stay in `asked` after the decision,
 * because the prescription picture is drawn from them.
 */
import { randomUUID } from 'node:crypto'
import { timeStamp } from '@/common/dates'
import { answerText, everything, type Health, questions } from '@/common/health'
import { countText } from '@/common/usage'
import { isInShop, lacksPrescription, type Diagnosis, type OrderPrescription } from '@/features/shopOrders/records'
import type { Person } from '../tables/people'
import { gone, refuse } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { filled, flag, record } from '../wiring/fields'
import { changes } from '../wiring/once'
import { receiveOutside } from '../wiring/outside'
import { escape, site } from '../wiring/sites'
import { drugOf } from './catalogue'
import { knownBy, knownText, onPaper } from './health'
import { callSettlers, hospitalPrescribes, prescribe, shopOrders, show, type StoredOrder, tellNext } from './shopOrders'

// The partner internet hospital, which prescribes the drugs of an order after an inquiry.

const diseases: Record<string, string[]> = {
  内分泌: ['2型糖尿病', '甲状腺功能减退症', '糖尿病周围神经病变'],
  心血管: ['原发性高血压', '高脂血症', '冠状动脉粥样硬化性心脏病', '慢性稳定性心绞痛'],
  呼吸: ['过敏性鼻炎', '支气管哮喘', '急性支气管炎'],
  抗感染: ['急性上呼吸道感染', '流行性感冒', '尿路感染'],
  消化: ['慢性胃炎', '胃食管反流病'],
}

/** What somebody may have who takes the drugs of an order. */
export function diagnosesFor({ dtlList }: StoredOrder): Diagnosis[] {
  // The set keeps two drugs of one kind from listing its diseases twice. Codes are the kind plus
  // the place in its list, so 消化 gives 消化1 and 消化2; reordering a list changes its codes. A kind
  // without a list gives the single entry 其他.
  const kinds = new Set(dtlList.map(({ dimDrugId }) => drugOf(dimDrugId).kind))
  return [...kinds].flatMap(kind => (diseases[kind] ?? ['其他']).map((diseaseName, place) => ({ icdcode: `${kind}${place + 1}`, diseaseName })))
}

/**
 * Holds the stored order itself, not a copy, so a decision changes the order that the shop sees.
 */
interface Inquiry {
  order: StoredOrder
  /**
   * Whom the buyer named in the request; the page, the picture and the prescription all take the
   * patient from here.
   */
  user: Omit<OrderPrescription, 'reserveOrderId'>
  /** What the buyer had told when the hospital prescribed. */
  health?: Health
}
/** The orders that the hospital looks at, by the secret in their page's address. */
const asked = new Map<string, Inquiry>()
/**
 * Serves both ways: the page is shown at this address, and its buttons post the decision back to
 * it.
 */
const PAGE = '/partner/inquiry'
const PICTURE = '/partner/prescription'

/** Answers the page where the hospital's doctor writes. */
export function ask(order: StoredOrder, user: Inquiry['user']) {
  // An order already asked about has '1' and is refused, so asking twice opens no second inquiry.
  // String() lets a missing status fail the comparison like any other value.
  if (String(order.divuduInquiryStatus) !== '0' || !isInShop(order)) refuse('该订单不需要问诊开方')
  changes(order)
  // The secret is both the key in `asked` and the id in the address, so the address is enough to
  // find the inquiry again.
  const secret = randomUUID()
  asked.set(secret, { order, user })
  order.divuduInquiryStatus = '1'
  order.patientName = user.username
  order.divuduImUrl = `${PAGE}?id=${secret}`
  show(order)
  return order.divuduImUrl
}

/** As the buyer has told it by now: the request may rest on an older form. */
const healthOf = ({ order, user, health = knownBy(order.cloudUserId, user) }: Inquiry) => onPaper(user, health)

function decide(secret: string, prescribes: boolean) {
  const inquiry = asked.get(secret) ?? gone('问诊不存在')
  const { order, user } = inquiry
  // A second decision does nothing and raises no error, for instance when /dev has decided while
  // the buyer still has the page open.
  if (order.divuduInquiryStatus !== '1') return
  if (prescribes) {
    prescribe(order, user)
    // Fixes the health answers at this moment. healthOf reads the current ones just as long as
    // this field is unset, so later changes by the buyer don't alter a prescription already
    // written.
    inquiry.health = knownBy(order.cloudUserId, user)
  }
  order.divuduInquiryStatus = prescribes ? '5' : '99'
  show(order)
  tellNext(order, prescribes ? '处方已开具，' : '')
  // Comes last, when the order already says '99' and its followers have been told.
  if (!prescribes) callSettlers(order)
}

/** Whom the buyer has named to the hospital. Whoever settles what it refuses checks that. */
export const userAskedFor = (order: StoredOrder) => [...asked.values()].find(inquiry => inquiry.order === order)?.user

const secretOf = ({ id }: StoredOrder) => [...asked].find(([, { order }]) => order.id === id)?.[0]
/**
 * Gives no address before the status is '5'. The picture uses the same secret as the page, found
 * again through the order's id.
 */
export const prescriptionPicture = (order: StoredOrder) => (order.divuduInquiryStatus === '5' ? `${PICTURE}?id=${secretOf(order)}` : undefined)

const decision = record({ id: filled, prescribes: flag })
// The body comes without a caller, so the secret in it is what names the inquiry. A repeated press
// is answered with true as well, as decide ignores it.
receiveOutside(PAGE, body => {
  const { id, prescribes } = decision(body)
  decide(id, prescribes === '1')
  return true
})

/** Only those whom an order concerns read what its address leads to. */
function askedFor(id: string, caller?: Person) {
  // An unknown secret, a visitor not signed in and somebody else's order all give undefined, so
  // the answer doesn't tell them apart.
  const found = asked.get(id)
  return found && caller && shopOrders.of(caller).includes(found.order) ? found : undefined
}

site(PAGE, ({ searchParams }, caller) => {
  const id = searchParams.get('id') ?? ''
  const found = askedFor(id, caller)
  if (!found) return { title: '问诊已结束', body: '<p class="card">请回到订单查看处方。</p>' }
  const { order, user } = found
  const health = healthOf(found)
  // Answers are escaped because they are put into HTML as text; the question names come from the
  // program's own table.
  const facts = everything.map(question => `<li>${questions[question].name}：${escape(answerText(question, health[question]))}</li>`)
  const button = (text: string, prescribes: string) => `<a class="button" href="#" data-decision="${prescribes}">${text}</a>`
  // With 'no-cors' the script can't read the answer to its request, so the closing text follows
  // from the button that was pressed.
  return {
    title: '澄江互联网医院　复诊开方',
    body: `<p class="card">${escape(user.username)}，您好。我是顾清扬医生，已收到您的资料：${escape(user.diagnosis)}。</p>
<ul>${facts.join('')}</ul>
<ul>${order.dtlList.map(({ drugName, spec, drugNum }) => `<li>${escape(drugName)}　${escape(spec)}　${countText(drugNum)}</li>`).join('')}</ul>
<div id="doctor"><p>演示：由您决定医生的答复。</p>${button('医生开具处方', '1')}${button('医生不予开方', '0')}</div>
<script>for (const link of document.querySelectorAll('[data-decision]')) link.onclick = async event => {
  event.preventDefault()
  await fetch('${PAGE}', { method: 'POST', mode: 'no-cors', body: JSON.stringify({ id: '${escape(id)}', prescribes: link.dataset.decision }) })
  document.querySelector('#doctor').innerHTML = '<p class="card">' + (link.dataset.decision === '1' ? '处方已开具，请回到订单查看。' : '暂不能为您开方，请回到订单联系药师。') + '</p>'
}</script>`,
  }
})

site(PICTURE, ({ searchParams }, caller) => {
  const found = askedFor(searchParams.get('id') ?? '', caller)
  if (!found) return undefined
  const { order, user } = found
  // Escapes the words itself, so callers pass them raw; escaping earlier would show the escapes in
  // the picture.
  const text = (x: number, y: number, words: string, size = 26) => `<text x="${x}" y="${y}" font-size="${size}">${escape(words)}</text>`
  // Each drug takes 90 units: the first stands at 400 with its usage at 436, the second at 490 and
  // 526.
  const drugs = order.dtlList.map(
    ({ drugName, spec, drugNum, drugPackage }, place) =>
      text(70, 400 + place * 90, `${place + 1}. ${drugName}　${spec}　${countText(drugNum, drugPackage)}`) + text(104, 436 + place * 90, '用法：遵医嘱', 22),
  )
  /** Pictures don't break lines by themselves. */
  const allergies = `过敏史：${answerText('allergies', healthOf(found).allergies)}`.match(/.{1,26}/gsu)!
  // The allergies come in pieces of at most 26 characters, 36 units apart: 30 characters make two
  // lines, at 270 and 306.
  const head = [
    text(215, 90, '澄江互联网医院　处方笺', 34),
    text(60, 170, `姓名：${user.username}`),
    text(400, 170, `日期：${timeStamp().slice(0, 10)}`),
    text(60, 220, `诊断：${user.diagnosis}`),
    ...allergies.map((words, line) => text(60, 270 + line * 36, words)),
  ]
  // Everything below the head moves down by this much; two allergy lines give 72. Positions in the
  // body leave it out, as the group's translate adds it.
  const lower = allergies.length * 36
  /** The line above the signatures. */
  const end = Math.max(970, 400 + drugs.length * 90)
  const body = [text(60, 320, 'Rp.', 40), ...drugs, text(60, end + 50, '医师：顾清扬'), text(400, end + 50, '审核药师：赵明华')]
  // Up to six drugs leave the line at 970, seven push it to 1030. With three drugs and one allergy
  // line the height is 970 + 130 + 36 = 1136.
  const height = end + 130 + lower
  return {
    picture: `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="${height}" font-family="sans-serif" fill="#333"><rect width="100%" height="100%" fill="#fff"/>${head.join('')}<g transform="translate(0 ${lower})"><path d="M40 260H760M40 ${end}H760" stroke="#333"/>${body.join('')}</g></svg>`,
  }
})

/** Orders that still lack a prescription follow the change. */
function changeWay() {
  // Switching on gives '0' to orders without a status; those asked, prescribed or refused keep
  // theirs. Switching off takes no status back.
  hospitalPrescribes.on = !hospitalPrescribes.on
  for (const order of shopOrders.all.filter(lacksPrescription)) if (hospitalPrescribes.on) order.divuduInquiryStatus ||= '0'
}

// Decided inquiries drop out of this list by their status, though they remain in `asked`.
devSection('合作医院问诊开方', () => [
  { text: `处方药订单：${hospitalPrescribes.on ? '由合作医院问诊开方' : '由顾客填写处方信息'}`, moves: { 切换: changeWay } },
  // Here its doctor reads all that is known of the patient; the page above is the buyer's.
  ...[...asked]
    .filter(([, { order }]) => order.divuduInquiryStatus === '1')
    .map(([secret, { order, user }]) => ({
      text: `${user.username}　${order.reserveOrderCode}　${knownText(user)}`,
      moves: { 开具处方: () => decide(secret, true), 不予开方: () => decide(secret, false) },
    })),
])
