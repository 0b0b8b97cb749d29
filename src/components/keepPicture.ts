import { messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { actionSheet } from '@/platform/ownQuestions'
import { pictureOf } from '@/platform/pagePicture'
import { NOT_SAVED, saveFile } from '@/platform/pictures'
import { sharePicture } from './shareBar'

/** Offers a card with a code as a picture: to keep, or to send to somebody. */
export async function keepPicture(card: HTMLElement, name: string) {
  const chosen = await actionSheet(['保存图片', '分享二维码'])
  if (chosen === undefined) return
  try {
    const picture = await pictureOf(card, `${name}.png`)
    if (chosen === '分享二维码') return await sharePicture(picture)
    saveFile(picture, picture.name)
    $simpleToast('保存成功')
  } catch (error) {
    console.warn(messageOf(error))
    $simpleToast(NOT_SAVED)
  }
}
