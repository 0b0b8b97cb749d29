import { getDocument, OPS } from 'pdfjs-dist/legacy/build/pdf.mjs'

/** What a one-page PDF holds: its texts with their height on the page, its pictures, and its information. */
export async function readPdf(content: Uint8Array) {
  const pdf = await getDocument({ data: new Uint8Array(content), verbosity: 0 }).promise
  const page = await pdf.getPage(1)
  const { items } = await page.getTextContent()
  const { fnArray } = await page.getOperatorList()
  const { info } = await pdf.getMetadata()
  const texts = items.flatMap(item => ('str' in item ? [{ text: item.str, y: item.transform[5] as number }] : []))
  return {
    pages: pdf.numPages,
    texts,
    text: texts.map(({ text }) => text).join('|'),
    pictures: fnArray.filter(operation => operation === OPS.paintImageXObject).length,
    seals: Object.entries((info as { Custom?: Record<string, string> }).Custom ?? {}),
  }
}
