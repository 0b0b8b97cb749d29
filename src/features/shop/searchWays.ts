import { $getFileByValue, $navigateTo, $simpleToast } from '@/common/ui'
import { pickAndUpload } from '@/components/upload'
import { webAddress } from '@/platform/address'
import { loading } from '@/platform/notices'
import { whileHere } from '@/platform/page'
import { scanCode } from '@/platform/scanner'
import { generalBasicOCR } from './api'

// Searches that begin with a code or a photo.

const RESULT = '/pages/online-shop/patient/search/result'
const WISH = '/pages/online-shop/patient/demand/photo'

/** A word on a photo, and how large it stands there. */
export interface PhotoWord {
  text: string
  size: number
}

/** Finds a drug by the code on its pack. */
export async function barCode() {
  const scanned = await scanCode({ barOnly: true })
  if (!scanned) return $simpleToast('条形码识别失败！')
  return $navigateTo(RESULT, { scanType: scanned.type || 'ean_13', scanCode: scanned.text })
}

/** Finds a drug by the words on its pack. Where nothing can be read, the photo becomes a wish. */
export async function scanData() {
  const isHere = whileHere()
  const [photo] = await pickAndUpload('药品图片')
  if (!photo) return undefined
  // The reader finds the file server under another name.
  const str = webAddress($getFileByValue(photo.realAccessUrl)).replace('Vitanest', 'ZIZO')
  const done = loading('识别中...')
  const found = await generalBasicOCR({ str })
    .then(
      reply => reply?.TextDetections,
      () => undefined,
    )
    .finally(done)
  if (!isHere()) return undefined
  if (!found) return $navigateTo(WISH, { showDrugInfo: '3', ...photo })
  const textArr = found.map(({ DetectedText, ItemPolygon: { Width, Height } }): PhotoWord => ({ text: DetectedText, size: Width * Height }))
  return $navigateTo(RESULT, { textArr })
}

/** Wishes for the drug or the prescription on a photo. */
export async function camera() {
  const isHere = whileHere()
  const [photo] = await pickAndUpload('药品/处方图片')
  return photo && isHere() && $navigateTo(WISH, { showDrugInfo: '1', ...photo })
}
