import { now } from '@/common/clock'
import { UserError } from '@/platform/userError'

/** What a shop's QR code tells: the shop, and until when the code is good. */
export interface ShopQrPayload {
  shopId?: string | number
  expTime?: number
}

/** Reads a shop's code: the payload alone, or any text with "qrcode=" before it. Throws the words for the user. */
export function readShopCode(text: string, at = now().getTime()): string {
  const payload = (text.split('qrcode=')[1] || text).replace(/[\r\n]/g, '')
  let code: ShopQrPayload | null
  try {
    code = JSON.parse(atob(payload))
  } catch {
    throw new UserError('不是门店的二维码')
  }
  if (code?.expTime && code.expTime < at) throw new UserError('二维码过期')
  if (!code?.shopId) throw new UserError('不是门店的二维码')
  return String(code.shopId)
}
