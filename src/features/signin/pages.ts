/*
 * Ties the log-in, registration and password paths to titles and lazily imported screens.
 * `toLogin` finds its way back by the literal 'pages/user/login', so that key can't change alone.
 */
import { pages } from '@/platform/pages'

export default pages({
  'pages/thirdLogin/index': { title: '授权登录', signIn: true, screen: () => import('./ThirdLogin.vue') },
  'pages/user/login': { title: '登录', buttons: [{ text: '注册' }], screen: () => import('./Login.vue') },
  'pages/user/register': { title: '注册', screen: () => import('./Register.vue') },
  'pages/user/register-second': { title: '注册', screen: () => import('./RegisterSecond.vue') },
  'pages/user/findPassword': { title: '找回密码', screen: () => import('./FindPassword.vue') },
})
