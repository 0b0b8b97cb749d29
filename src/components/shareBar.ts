import { deepLinkPrefix, shareUrl } from '@/common/settings'
import { $getFileByValue } from '@/common/ui'
import { showAbove } from '@/platform/above'
import { formatAddress, webAddress } from '@/platform/address'
import { systemInfo } from '@/platform/device'
import { leaveApp } from '@/platform/outside'
import type { PageLink } from '@/platform/pages'
import AppShare from './AppShare.vue'

export interface ShareTarget {
  /** The app that takes the share; "phIM" is the user's own pharmacist. */
  strProvider: 'weixin' | 'phIM'
  strScene: 'WXSceneSession' | 'WXSenceTimeline' | 'phIM'
  name: string
  img: string
}

export interface SharePayload {
  strShareUrl: string
  strShareTitle: string
  strShareSummary?: string
  /** A picture of the file server, which may be on its way; the app's own when there is none. */
  strShareImageUrl?: string | Promise<string>
}

const weixin = (session: string, timeline: string): ShareTarget[] => [
  { strProvider: 'weixin', strScene: 'WXSceneSession', name: session, img: '/static/imgs/sharemenu/wechatfriend.png' },
  { strProvider: 'weixin', strScene: 'WXSenceTimeline', name: timeline, img: '/static/imgs/sharemenu/wechatmoments.png' },
]

/** Hands a web page to WeChat; answers whether it was shared. */
async function shareToWeixin({ strScene, name }: ShareTarget, { strShareUrl, strShareTitle, strShareSummary = '', strShareImageUrl }: SharePayload) {
  const page = { url: webAddress(strShareUrl), title: strShareTitle, text: strShareSummary }
  if (systemInfo().platform && 'share' in navigator) {
    return navigator.share(page).then(
      () => true,
      () => false,
    )
  }
  const picture = webAddress($getFileByValue(await strShareImageUrl) || '/static/imgs/sharepc.png')
  await leaveApp('share', { ...page, picture, scene: strScene }, `分享到${name}：${strShareTitle}`)
  return true
}

/** Asks whether a page goes to a chat or to the timeline, and shares it. */
export function shareBar(payload: SharePayload) {
  const close = showAbove(AppShare, {
    show: true,
    title: '分享',
    cancelText: '取消分享',
    shareData: weixin('微信好友', '微信朋友圈'),
    'onUpdate:show': () => close(),
    onLinkItem: async (target: ShareTarget) => (await shareToWeixin(target, payload)) && close(),
  })
}

/** Hands a picture to a chat of WeChat. */
export async function sharePicture(picture: File) {
  const shared = { files: [picture] }
  if (systemInfo().platform && navigator.canShare?.(shared)) await navigator.share(shared).catch(() => {})
  else await leaveApp('share', { picture: picture.name, scene: 'WXSceneSession' }, '分享图片给微信好友')
}

/**
 * Offers a page of the app to WeChat, and with `toPharmacist` to the user's own pharmacist too. The link leads to a web page
 * that opens the app there. After WeChat the sheet stays for a second choice.
 */
export function sharePage([path, query]: PageLink, look: Omit<SharePayload, 'strShareUrl'>, toPharmacist?: () => unknown) {
  const payload = { ...look, strShareUrl: `${shareUrl}?type=linkUrl&url=${deepLinkPrefix}${formatAddress(path, query)}` }
  const close = showAbove(AppShare, {
    show: true,
    // The sheet's own targets are all three.
    shareData: toPharmacist ? undefined : weixin('微信', '朋友圈'),
    'onUpdate:show': () => close(),
    onLinkItem(target: ShareTarget) {
      if (target.strProvider === 'weixin') return shareToWeixin(target, payload)
      close()
      return toPharmacist?.()
    },
  })
}
