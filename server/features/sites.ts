import { readFileSync } from 'node:fs'
import { agreementRoot, bookingUrl, deepLinkPrefix, followUpTenant, shareDrugRemindUrl, shareUrl, thirdLoinPath } from '@/common/settings'
import { LONG_PRESCRIPTIONS } from '../tables/articles'
import { escape, site } from '../wiring/sites'

// The documents, the landing pages of shared links, and plain pages in place of the partners' sites.

const pathOf = (address: string) => new URL(address, 'http://local').pathname

const documents = { agreement: '用户协议', privacy: '隐私政策' }
for (const [name, title] of Object.entries(documents)) {
  const body = readFileSync(`server/sites/${name}.html`, 'utf8')
  for (const folder of ['agreement', 'mobile']) site(pathOf(`${agreementRoot}/${folder}/${name}.html`), () => ({ title, body }))
}

/** A shared link opens the page that its deep link names. */
function landingPage({ search }: URL) {
  const [, path = ''] = search.split(deepLinkPrefix)
  return {
    title: '澄禾健康',
    body: `<p class="card">在线问诊、药师咨询、就近购药。</p><a class="button" href="/#${escape(path)}">在应用中打开</a>`,
  }
}
for (const address of [shareUrl, shareDrugRemindUrl, thirdLoinPath]) site(pathOf(address), landingPage)

site('/weixinH5/share/imDrug/index.html', () => ({
  title: '药品详情',
  body: `<p class="card">药品的规格、价格和说明书请在应用中查看。</p><a class="button">在应用中打开</a>
<script>document.querySelector('a').href = '/#/pages/online-shop/patient/product/detail' + location.hash.replace(/^#\\//, '')</script>`,
}))

site(LONG_PRESCRIPTIONS, () => ({
  title: '慢病患者长处方',
  body: '<h1>慢病患者长处方，一次最多可以开多久</h1><p>病情稳定、需要长期用药的慢病患者，医生可以开具四周以上的长处方，最长不超过十二周。</p><p>取药后请按时服用，并按医生的要求定期复诊。</p>',
}))

site('/weixinH5/vzk-mkbs/index.html', () => ({
  title: '名医直播',
  body: `<p class="card" id="live">这里列出全部直播。</p>
<script>const id = new URLSearchParams(location.hash.split('?')[1]).get('id'); if (id) document.querySelector('#live').textContent = '直播间 ' + id + '：直播开始后在这里播放。'</script>`,
}))

const visitor = (phone: string | null) => (phone ? `<p>手机号：${escape(phone)}</p>` : '')

site(pathOf(bookingUrl), ({ searchParams }) => ({
  title: '预约挂号',
  body: `<p class="card">请选择医院、科室和就诊时间。</p>${visitor(searchParams.get('mobilePhone'))}`,
}))

site(`/hug-web/c/user/${followUpTenant}/1003`, ({ searchParams }) => {
  const drug = searchParams.get('msgTitle')
  const asksPharmacist = searchParams.get('urlType') === '8'
  return {
    title: asksPharmacist ? '在线药师咨询' : '用药随访',
    body: `<p class="card">${asksPharmacist ? '药师将在这里解答您的用药问题。' : '这里显示您的随访计划。'}</p>${visitor(searchParams.get('mobileNo'))}${drug ? `<p>咨询药品：${escape(drug)}</p>` : ''}`,
  }
})
