/*
 * Maps the paths of the account pages to titles, header settings and screens, and passes that
 * table to `pages`. A screen is a function around a dynamic import, so building the table loads no
 * screen's module; that waits until the function is called. The two legal documents have no
 * component of their own: `chainDocument` makes their entries from a file name and a title.
 */
import { agreementRoot } from '@/common/settings'
import { pages } from '@/platform/pages'

/** A document of the chain fills the page. */
const chainDocument = (name: string, title: string) => ({
  title,
  // Both documents share this component and differ only in `props`: for 'privacy', `src` ends in
  // `/agreement/privacy.html`. The title is given twice, to the route and to the frame.
  screen: () => import('@/components/WebFrame.vue'),
  props: { src: `${agreementRoot}/agreement/${name}.html`, title },
})

/**
 * Titles repeat, as '我的' and '个人资料' do, so only the path tells such pages apart.
 */
export default pages({
  'pages/doctorIM/me/index': { title: '我的', buttons: [{ glyph: 'xiaoxi', text: '消息' }], screen: () => import('./DoctorMe.vue') },
  'pages/me/about': { title: '关于我们', ownHeader: true, screen: () => import('./About.vue') },
  'pages/me/account': { title: '帐号安全', ownHeader: true, signIn: true, screen: () => import('./Security.vue') },
  'pages/me/collect': { title: '我的收藏', signIn: true, screen: () => import('./favourites/Favourites.vue') },
  'pages/me/components/agreement': chainDocument('agreement', '用户协议'),
  'pages/me/components/destroyConfirm': { title: '注销账号', signIn: true, screen: () => import('./DestroyAccount.vue') },
  'pages/me/components/feedBack': { title: '意见反馈', screen: () => import('./Feedback.vue') },
  'pages/me/components/findPassword': { title: '修改密码', signIn: true, screen: () => import('./ChangePassword.vue') },
  'pages/me/components/notice': { title: '通知', screen: () => import('./Notice.vue') },
  'pages/me/components/privacy': chainDocument('privacy', '隐私政策'),
  'pages/me/components/role': { title: '切换用户角色', signIn: true, screen: () => import('./RoleSwitch.vue') },
  'pages/me/edit': { title: '个人资料', ownHeader: true, signIn: true, screen: () => import('./Profile.vue') },
  'pages/me/index': { title: '我的', ownHeader: true, screen: () => import('./Me.vue') },
  'pages/me/set': { title: '个人资料', ownHeader: true, screen: () => import('./Settings.vue') },
  'pages/online-shop/personalCenter/userInfo/index': { title: '个人信息', signIn: true, screen: () => import('./CustomerProfile.vue'), props: { inShop: true } },
  'pages/vip/index': { title: '澄禾康悦会员中心', signIn: true, screen: () => import('./centre/MemberCentre.vue') },
})
