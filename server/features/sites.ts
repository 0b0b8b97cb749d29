/*
 * Serves small HTML pages at the addresses that the app's settings and links point to. Each page
 * is bound to a path with site, whose callback returns a title and an HTML body and may read the
 * requested URL. Query values that the server puts into a body go through escape first, while
 * texts from the tables and from this code are inserted as they are. What stands behind the # of
 * an address does not reach the server, so pages that depend on it carry a script that reads it in
 * the browser.
 */
import { readFileSync } from 'node:fs'
import { agreementRoot, bookingUrl, deepLinkPrefix, followUpTenant, hotlines, shareDrugRemindUrl, shareUrl, thirdLoinPath } from '@/common/settings'
import { broadcasts, lectures, LONG_PRESCRIPTIONS } from '../tables/articles'
import { escape, site } from '../wiring/sites'

// The documents, the landing pages of shared links, and plain pages in place of the partners' sites.

const pathOf = (address: string) => new URL(address, 'http://local').pathname

const documents = { agreement: '用户协议', privacy: '隐私政策' }
for (const [name, title] of Object.entries(documents)) {
  // Read once at startup, relative to the working directory: a missing file stops the start, and
  // an edited one shows after a restart. Each document is served from two folders, which makes
  // four addresses in all.
  const body = readFileSync(`server/sites/${name}.html`, 'utf8')
  for (const folder of ['agreement', 'mobile']) site(pathOf(`${agreementRoot}/${folder}/${name}.html`), () => ({ title, body }))
}

/** A shared link opens the page that its deep link names. */
function landingPage({ search }: URL) {
  // Takes what follows the prefix in the query: '?x=' + prefix + '/a' gives '/a' and the link
  // '/#/a'. Without the prefix the path is empty and the link opens the app's start page. Nothing
  // is decoded, so the prefix must stand in the query literally.
  const [, path = ''] = search.split(deepLinkPrefix)
  return {
    title: '澄禾健康',
    body: `<p class="card">在线问诊、药师咨询、就近购药。</p><a class="button" href="/#${escape(path)}">在应用中打开</a>`,
  }
}
for (const address of [shareUrl, shareDrugRemindUrl, thirdLoinPath]) site(pathOf(address), landingPage)

// The product's parameters are in the hash, so the browser completes the link: '#/?id=7' loses its
// '#/' and '?id=7' is appended. The doubled backslash is needed because the template literal uses
// up one of them.
site('/weixinH5/share/imDrug/index.html', () => ({
  title: '药品详情',
  body: `<p class="card">药品的规格、价格和说明书请在应用中查看。</p><a class="button">在应用中打开</a>
<script>document.querySelector('a').href = '/#/pages/online-shop/patient/product/detail' + location.hash.replace(/^#\\//, '')</script>`,
}))

site(LONG_PRESCRIPTIONS, () => ({
  title: '慢病患者长处方',
  body: '<h1>慢病患者长处方，一次最多可以开多久</h1><p>病情稳定、需要长期用药的慢病患者，医生可以开具四周以上的长处方，最长不超过十二周。</p><p>取药后请按时服用，并按医生的要求定期复诊。</p>',
}))

/**
 * Needs an entry for each broadcastStatus in the table, or the page shows "undefined" in its
 * place.
 */
const progress: Record<string, string> = { BROADCAST_CREATE: '预告', BROADCAST_UNDERWAY: '图文直播中', BROADCAST_FINISH: '图文回放' }

/** All lectures, or the one whose id the address carries. */
site('/weixinH5/vzk-mkbs/index.html', () => {
  // Every broadcast needs an entry in lectures under its id, or the whole page fails. slice(0, 16)
  // keeps year-month-day hour:minute and drops the seconds; names separated by commas get a line
  // each. The id on the details element is what the script below compares.
  const lecture = ({ id, broadcastSubject, broadcastCoverImgUrl, broadcastStatus, broadcastUserInfo = '', broadcastStartDate = '' }: (typeof broadcasts)[number]) =>
    `<details id="${id}"><summary><img src="${broadcastCoverImgUrl}" alt="" width="100%"><b>${broadcastSubject}</b><br><small>${progress[broadcastStatus]}　点开看内容</small></summary>
<p>${broadcastStartDate.slice(0, 16)}<br>${broadcastUserInfo.replaceAll(',', '<br>')}</p><ol>${lectures[id].map(text => `<li>${text}</li>`).join('')}</ol></details>`
  // With an id in the hash, as in '#/?id=7', the script opens that lecture and hides the rest.
  // Without one it loops over an empty list, and all stay visible and closed.
  return {
    title: '名医直播',
    body: `${broadcasts.map(lecture).join('')}
<style>details{margin-bottom:24px}summary{cursor:pointer;list-style:none}details[open] small{display:none}img{border-radius:12px}</style>
<script>const id = new URLSearchParams(location.hash.split('?')[1]).get('id')
for (const lecture of id ? document.querySelectorAll('details') : []) lecture.hidden = !(lecture.open = lecture.id === id)</script>`,
  }
})

/**
 * A missing or empty number leaves the paragraph out.
 */
const visitor = (phone: string | null) => (phone ? `<p>手机号：${escape(phone)}</p>` : '')

site(pathOf(bookingUrl), ({ searchParams }) => ({
  title: '预约挂号',
  body: `<p class="card">请选择医院、科室和就诊时间。</p>${visitor(searchParams.get('mobilePhone'))}`,
}))

const questions: [question: string, answer: string][] = [
  ['饭前吃和饭后吃有什么区别？', '饭前是指餐前半小时左右，饭后是指餐后半小时内。说明书写明的，请按说明书。'],
  ['忘了吃药怎么办？', '想起来时离下一次还远，就补上这一次；已经接近下一次，就跳过，不要一次吃双份。'],
  ['药片可以掰开吃吗？', '名称里有“缓释”“控释”“肠溶”的药片，除非说明书允许，不能掰开、嚼碎。'],
  ['家里的药过期了怎么办？', '过期的药不要再吃，也不要随手丢弃，可以送到附近的澄禾大药房回收。'],
  ['吃药后哪些情况要马上就医？', '出现皮疹、面部肿胀、呼吸困难或心慌时，请立即停药并就医。'],
]

site(`/hug-web/c/user/${followUpTenant}/1003`, ({ searchParams }) => {
  // One address serves two pages: exactly '8' leads to the pharmacist's questions, and any other
  // or missing urlType to the follow-up plan.
  if (searchParams.get('urlType') !== '8') return { title: '用药随访', body: `<p class="card">这里显示您的随访计划。</p>${visitor(searchParams.get('mobileNo'))}` }
  const drug = searchParams.get('msgTitle')
  return {
    title: '在线药师咨询',
    body: `${drug ? `<p class="card">咨询药品：${escape(drug)}</p>` : ''}<h2>大家常问</h2>${questions.map(([question, answer]) => `<details><summary>${question}</summary><p>${answer}</p></details>`).join('')}
<p class="card">没有找到答案？请拨打药师热线 ${hotlines[0]}。</p><style>summary{padding:12px 0;cursor:pointer}details{border-bottom:1px solid #e5ebe7}</style>`,
  }
})
