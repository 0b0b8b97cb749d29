/*
 * Maps the paths under which doctors write to patients, post and manage articles, and those where
 * patients read, to a title, a screen and, where needed, buttons, `signIn` and `props`. Each
 * screen is a function around a dynamic import, so its component is loaded when that function is
 * called, not together with this table. Screens that serve several paths are declared once and
 * reused.
 */
import { pages } from '@/platform/pages'

/**
 * Serves three paths: the two `selectArticle` ones pass `pick: true`, while `myArticle` passes no
 * props.
 */
const articles = () => import('./Articles.vue')
const sendForm = () => import('./SendForm.vue')
/**
 * Of its three paths just the one under `trends` passes `ofPost: true`; the two for messages go
 * without it.
 */
const scope = () => import('./RecipientScope.vue')
const people = () => import('./RecipientPicker.vue')
/**
 * The doctor's path passes `own: true` and asks for sign-in. The patient's `trendDetail` does
 * neither, and it is where `postPage` leads when a forwarded post carries nothing with a page of
 * its own.
 */
const post = () => import('./PostDetail.vue')

/**
 * Some keys are written out again, with a leading slash, in `postPage`, `ownPostPage` and
 * `articlePage`; a path renamed here has to be renamed there too, or those links lead nowhere.
 */
export default pages({
  'pages/doctorIM/message/send': { title: '消息群发', buttons: [{ text: '历史' }], signIn: true, screen: sendForm },
  'pages/doctorIM/message/his': { title: '历史群发', signIn: true, screen: () => import('./SendHistory.vue') },
  'pages/doctorIM/message/selectArticle': { title: '选择文章', signIn: true, screen: articles, props: { pick: true } },
  'pages/doctorIM/message/myArticle': { title: '我的文章', signIn: true, screen: articles },
  'pages/doctorIM/message/articleDetail': { title: '文章详情', screen: () => import('./ArticleDetail.vue') },
  'pages/doctorIM/message/patient': { title: '选择患者', buttons: [{ text: '完成' }], signIn: true, screen: scope },
  'pages/doctorIM/message/selectPatient': { title: '选择收件人', buttons: [{ text: '完成' }], signIn: true, screen: people },
  'pages/doctorIM/message/detail': { title: '消息详情', buttons: [{ text: '重新编辑' }], signIn: true, screen: () => import('./SendDetail.vue') },
  'pages/doctorIM/message/editor': { title: '编辑消息', signIn: true, screen: () => import('./SendAgain.vue') },
  'pages/doctorIM/message/ass/index': { title: '消息群发-选择医生', signIn: true, screen: () => import('./SendFor.vue') },
  'pages/doctorIM/message/ass/selectPatient': { title: '选择收件人', buttons: [{ text: '完成' }], signIn: true, screen: people },
  'pages/doctorIM/message/ass/selectArticle': { title: '消息群发-文章', signIn: true, screen: articles, props: { pick: true } },
  'pages/doctorIM/message/ass/patient': { title: '消息群发-选择患者', buttons: [{ text: '完成' }], signIn: true, screen: scope },
  'pages/doctorIM/message/ass/editor': { title: '消息群发-编辑', signIn: true, screen: sendForm },
  'pages/doctorIM/mkbs/list': { title: '我的直播', signIn: true, screen: () => import('./OwnLives.vue') },
  'pages/doctorIM/trends/main': { title: '我的动态', signIn: true, screen: () => import('./OwnPosts.vue') },
  'pages/doctorIM/trends/detail': { title: '动态详情', signIn: true, screen: post, props: { own: true } },
  'pages/doctorIM/trends/send': { title: '发动态', signIn: true, screen: () => import('./PostForm.vue') },
  'pages/doctorIM/trends/patient': { title: '收件人', buttons: [{ text: '完成' }], signIn: true, screen: scope, props: { ofPost: true } },
  'pages/doctorIM/trends/type': { title: '选择', buttons: [{ text: '确认' }], signIn: true, screen: () => import('./AttachmentPick.vue') },
  'pages/patientIM/trends/main': { title: '医生动态', buttons: [{ glyph: 'wodeyisheng', text: '我的关注' }], screen: () => import('./PostFeed.vue') },
  'pages/patientIM/newDoctor/trendDetail': { title: '动态详情', screen: post },
  'pages/patientIM/doctorRemind/detail': { title: '医生提醒', signIn: true, screen: () => import('./ReminderDetail.vue') },
})
