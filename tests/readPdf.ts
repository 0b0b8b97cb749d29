import { getDocument, OPS } from 'pdfjs-dist/legacy/build/pdf.mjs'

/** What a PDF holds: its texts with their height on their page, the pictures of the first page, and its information. */
export async function readPdf(content: Uint8Array) {
  const pdf = await getDocument({ data: new Uint8Array(content), verbosity: 0 }).promise
  const pages = await Promise.all(Array.from({ length: pdf.numPages }, (_, index) => pdf.getPage(index + 1)))
  const contents = await Promise.all(pages.map(page => page.getTextContent()))
  const { fnArray } = await pages[0].getOperatorList()
  const { info } = await pdf.getMetadata()
  const texts = contents.flatMap(({ items }, page) =>
    items.flatMap(item => ('str' in item ? [{ text: item.str, page: page + 1, size: item.transform[0] as number, y: item.transform[5] as number }] : [])),
  )
  return {
    pages: pdf.numPages,
    texts,
    text: texts.map(({ text }) => text).join('|'),
    pictures: fnArray.filter(operation => operation === OPS.paintImageXObject).length,
    seals: Object.entries((info as { Custom?: Record<string, string> }).Custom ?? {}),
  }
}
