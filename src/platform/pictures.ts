import { showAbove } from './above'
import { downloadFile } from './http'
import { load } from './load'
import { $simpleToast } from './notices'
import { actionSheet } from './ownQuestions'
import { whileHere } from './page'
import { addLayer } from './stack'
import { UserError } from './userError'

export interface PictureChoice {
  count?: number
  sources?: ('camera' | 'album')[]
  /** The longer side in px and the quality of the sent copy; without it the picture is sent as it was taken. */
  compress?: { side: number; quality: number }
  /** Lays the whole picture on a white sheet of this size, in px. */
  sheet?: { width: number; height: number }
  /** Larger ones are refused. */
  mostKB?: number
}

/** Lets the user take or choose pictures; an empty list when nothing was chosen. */
export async function choosePictures({ count = 1, sources = ['camera', 'album'], compress, sheet, mostKB = Infinity }: PictureChoice = {}): Promise<File[]> {
  const asker = (window.event?.target as Element | undefined)?.closest('button')
  const source = sources.length > 1 ? await actionSheet(['拍摄', '从相册选择']) : sources[0] === 'camera' ? '拍摄' : '从相册选择'
  if (!source) return []
  const chosen = await chooseFiles({ accept: 'image/*', multiple: count > 1, camera: source === '拍摄', asker })
  const files = chosen.slice(0, count)
  if (chosen.length > count) $simpleToast(`最多选${count}张，后面${chosen.length - count}张没有加入`, 'bottom', 4000)
  if (files.some(({ size }) => size / 1024 > mostKB)) throw new UserError('图片过大，请重新上传')
  return Promise.all(files.map(file => (sheet || compress ? redraw(file, sheet, compress) : checked(file))))
}

export const chooseFiles = ({ accept = '', multiple = false, camera = false, asker = undefined as Element | null | undefined } = {}) =>
  new Promise<File[]>(resolve => {
    const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple, hidden: true })
    if (camera) input.setAttribute('capture', 'environment')
    const answer = (files: File[]) => {
      input.remove()
      document.removeEventListener('click', askAgain, true)
      resolve(files)
    }
    // Older browsers don't tell that nothing was chosen. The next tap on the same button does.
    const askAgain = ({ target }: Event) => asker?.contains(target as Node) && answer([])
    input.onchange = () => answer([...(input.files ?? [])])
    input.oncancel = () => answer([])
    // Outside of the document Safari may forget the field while the user takes a photo.
    document.body.append(input)
    document.addEventListener('click', askAgain, true)
    input.click()
  })

const read = (file: File) =>
  createImageBitmap(file).catch(() => {
    throw new UserError('图片无法读取，请换一张')
  })

/** Nobody could look at what this phone can't read. */
async function checked(file: File) {
  const picture = await read(file)
  picture.close()
  return file
}

async function redraw(file: File, sheet?: PictureChoice['sheet'], { side, quality } = { side: Infinity, quality: 0.9 }) {
  const picture = await read(file)
  const scale = sheet ? Math.min(sheet.width / picture.width, sheet.height / picture.height) : Math.min(1, side / Math.max(picture.width, picture.height))
  const [width, height] = [Math.round(picture.width * scale), Math.round(picture.height * scale)]
  const canvas = Object.assign(document.createElement('canvas'), sheet ?? { width, height })
  const context = canvas.getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, (canvas.width - width) / 2, (canvas.height - height) / 2, width, height)
  const blob = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/jpeg', quality))
  return blob ? new File([blob], file.name.replace(/\.\w+$/, '') + '.jpg', { type: blob.type }) : file
}

/** Shows pictures on the whole screen, beginning with the one at `start`. */
export async function previewPictures(addresses: string[], start = 0) {
  const isHere = whileHere()
  const viewer = await load(() => import('./ImagePreview'))
  if (!viewer || !isHere()) return
  const names = { 'aria-label': '图片', overlayProps: { 'aria-label': '关闭' } }
  // The layer takes the back step. The viewer would take the browser's steps forward for one, too.
  const removeLayer = addLayer(() => close())
  const close = showAbove(
    viewer.ImagePreview,
    { show: true, images: addresses, startPosition: start, closeOnPopstate: false, onClosed: () => close(), 'onUpdate:show': () => close(), ...names },
    removeLayer,
  )
}

/** Saves a picture or document among the phone's files. */
export function saveFile(file: Blob, name: string) {
  const address = URL.createObjectURL(file)
  Object.assign(document.createElement('a'), { href: address, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(address), 10_000)
}

export const NOT_SAVED = '保存失败， 请稍后重试'

/** Saves a server's picture there. */
export const savePicture = async (address: string, name: string) =>
  saveFile(
    await downloadFile(address).catch(() => {
      throw new UserError(NOT_SAVED)
    }),
    name,
  )
