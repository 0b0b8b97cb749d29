import { pages } from '@/platform/pages'

export default pages({
  'pages/thirdLogin/index': { title: '授权登录' },
  'pages/user/login': { title: '登录' },
  'pages/user/register': { title: '注册' },
  'pages/user/register-second': { title: '注册' },
  'pages/user/findPassword': { title: '找回密码' },
})
