import { PDFDict, PDFDocument, PDFHexString, PDFName } from '@cantoo/pdf-lib'
import { FRAME_WIDTH, SEAL, type Certificate, type SealPlace } from './records'

/** Draws a seal, a PNG picture, on a page. */
export async function drawSeal(pdf: PDFDocument, image: string | Uint8Array, { x, y, pageNum = 1 }: SealPlace & { pageNum?: number }) {
  const seal = await pdf.embedPng(image)
  const page = pdf.getPage(pageNum - 1)
  const unit = page.getWidth() / FRAME_WIDTH
  const { width, height } = seal.scaleToFit(SEAL.width * unit, SEAL.height * unit)
  page.drawImage(seal, { x: x * unit, y: y * unit - height / 2, width, height })
}

/** Puts the seal onto the pages. Each certificate has an entry of its own in the document's information. */
export async function stampSeal(pdfFile: string, image: string, site: (SealPlace & { pageNum: number })[], { serial, userName }: Certificate) {
  const pdf = await PDFDocument.load(pdfFile)
  for (const place of site) await drawSeal(pdf, image, place)
  const information = pdf.context.lookup(pdf.context.trailerInfo.Info, PDFDict)
  information.set(PDFName.of(`Seal-${serial}`), PDFHexString.fromText(`${userName} ${new Date().toISOString()}`))
  return pdf.saveAsBase64()
}
