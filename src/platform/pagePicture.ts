import { UserError } from './userError'

// Draws a part of the page as a picture, as it looks on the screen.

const dataAddress = (content: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error!)
    reader.readAsDataURL(content)
  })

const SIZES = ['width', 'height', 'inline-size', 'block-size', 'min-inline-size', 'min-block-size']

/** A copy that needs nothing from around it: its looks and its pictures are its own. */
async function aloneStanding(element: Element) {
  const copy = element.cloneNode(false) as HTMLElement
  const looks = getComputedStyle(element)
  for (const name of looks) if (!SIZES.includes(name)) copy.style.setProperty(name, looks.getPropertyValue(name))
  // Texts take a hair more room in a picture; they may have it, and need no other line.
  const { width, height } = looks
  Object.assign(copy.style, { transition: 'none', animation: 'none' }, element instanceof HTMLImageElement ? { width, height } : { minWidth: width, minHeight: height })
  if (element instanceof HTMLImageElement && copy instanceof HTMLImageElement) {
    copy.loading = 'eager'
    copy.src = element.naturalWidth ? await dataAddress(await (await fetch(element.currentSrc)).blob()) : ''
  }
  for (const child of element.childNodes) copy.append(child instanceof Element ? await aloneStanding(child) : child.cloneNode())
  return copy
}

type Place = [x: number, y: number, width: number, height: number]

const placesOfPictures = (element: HTMLElement) => {
  const { left, top } = element.getBoundingClientRect()
  return [...element.querySelectorAll('img')]
    .filter(({ naturalWidth }) => naturalWidth)
    .map(picture => {
      const { x, y, width, height } = picture.getBoundingClientRect()
      return [x - left, y - top, width, height].map(length => Math.floor(length * devicePixelRatio)) as Place
    })
}
/** Where a picture has been drawn, not all is of one colour. */
const isFilled = (context: CanvasRenderingContext2D, place: Place) => new Set(new Uint32Array(context.getImageData(...place).data.buffer)).size > 1

export async function pictureOf(element: HTMLElement, name: string) {
  const { offsetWidth: width, offsetHeight: height } = element
  const copy = await aloneStanding(element)
  Object.assign(copy.style, { margin: '0', width: `${width}px` })
  const markup = new XMLSerializer().serializeToString(copy)
  const image = new Image()
  image.src = `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><foreignObject width="100%" height="100%">${markup}</foreignObject></svg>`)}`
  await image.decode()
  const canvas = Object.assign(document.createElement('canvas'), { width: width * devicePixelRatio, height: height * devicePixelRatio })
  const context = canvas.getContext('2d')!
  const places = placesOfPictures(element)
  // WebKit draws the frame a moment before the pictures in it are ready.
  for (let tries = 0; tries < 20; tries++) {
    if (tries) await new Promise(resolve => setTimeout(resolve, 50))
    context.drawImage(image, 0, 0, canvas.width, canvas.height)
    if (places.every(place => isFilled(context, place))) break
  }
  const content = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve))
  if (!content) throw new UserError('图片无法生成')
  return new File([content], name, { type: content.type })
}
