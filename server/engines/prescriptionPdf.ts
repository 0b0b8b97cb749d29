import fontkit from '@cantoo/fontkit'
import { readFileSync } from 'node:fs'
import { PDFDocument, rgb, type PDFFont, type PDFPage } from '@cantoo/pdf-lib'
import { toDate } from '@/common/dates'
import { ageText, sexText, type Sex } from '@/common/identity'
import { countText, usageText } from '@/common/usage'
import type { PrescDrugLine } from '@/features/prescription/records'

export interface PrescriptionForm {
  hospitalName: string
  deptName: string
  doctorName: string
  shopName: string
  prescCode: string
  prescDate: string
  patientName: string
  patientSex?: Sex
  patientAge?: number | string
  patientPhone: string
  patientIdcard?: string
  diagnosisName: string
  patientAllergy?: string
  medicalHistory?: string
  drugs: PrescDrugLine[]
  totalPrice?: number
}

// A5, the size of a hospital's prescription pad. The seals lie around SEAL_LINE; see src/platform/seal.
const [WIDTH, HEIGHT] = [419.53, 595.28]
const MARGIN = 34
const INNER = WIDTH - 2 * MARGIN
const SIGNATURES_TOP = 132
const LEADING = 1.7
const black = rgb(0.13, 0.13, 0.13)
const grey = rgb(0.45, 0.45, 0.45)

const chinese = readFileSync(new URL('../fonts/chinese.ttf', import.meta.url))

/** Breaks a text where a line is full, but no number and no Latin word: "150mg" must never read as "50mg". */
function wrap(text: string, font: PDFFont, size: number, width: number) {
  const isFull = (line: string) => font.widthOfTextAtSize(line, size) > width
  const lines = ['']
  for (const word of text.replace(/[\r\n\t]+/g, ' ').match(/[\p{Script=Latin}\p{Script=Greek}\p{N}.%‰°*×/-]+|./gu) ?? []) {
    for (const part of isFull(word) ? word : [word]) {
      if (isFull(lines.at(-1) + part)) lines.push('')
      lines[lines.length - 1] += part
    }
  }
  return lines
}

/** Writes down a page from its top, line by line. */
class Pen {
  y = HEIGHT - MARGIN

  constructor(
    readonly page: PDFPage,
    readonly font: PDFFont,
  ) {}

  write(text: string, { x = MARGIN, size = 9, align = 'left', color = black }: { x?: number; size?: number; align?: 'left' | 'center' | 'right'; color?: typeof black } = {}) {
    const room = WIDTH - MARGIN - x - this.font.widthOfTextAtSize(text, size)
    this.page.drawText(text, { x: x + { left: 0, center: room / 2, right: room }[align], y: this.y, size, font: this.font, color })
  }

  /** A paragraph of any length below the last line. */
  paragraph(text: string, size = 9) {
    for (const line of wrap(text, this.font, size, INNER)) {
      this.y -= size * 1.75
      this.write(line, { size })
    }
  }

  rule() {
    this.y -= 8
    this.page.drawLine({ start: { x: MARGIN, y: this.y }, end: { x: WIDTH - MARGIN, y: this.y }, thickness: 0.7, color: black })
  }
}

/** A drug's lines at a text size: the name with its count at the right, then how to take it. */
function drugLines({ drugName = '', drugSpec = '', drugNum, packageUnits = '', price, ...usage }: PrescDrugLine, place: number, font: PDFFont, size: number) {
  const name = wrap(`${place}. ${drugName}　${drugSpec}`, font, size, INNER - 90)
  const howTo = wrap(`用法：${usageText(usage) || '遵医嘱'}`, font, size, INNER - 90)
  return [
    ...name.map((text, line) => ({ text, right: line ? '' : countText(drugNum, packageUnits), indent: 0 })),
    ...howTo.map((text, line) => ({ text, right: line || !price ? '' : `单价 ￥${price}`, indent: size * 1.2 })),
  ]
}

/** Draws a prescription, usually on one page, with room for the doctor's and the pharmacist's seal. */
export async function prescriptionPdf(form: PrescriptionForm) {
  const pdf = await PDFDocument.create()
  pdf.registerFontkit(fontkit)
  const font = await pdf.embedFont(chinese, { subset: true })
  pdf.setTitle(`处方 ${form.prescCode}`)
  const pen = new Pen(pdf.addPage([WIDTH, HEIGHT]), font)

  pen.y -= 12
  pen.write(form.hospitalName, { size: 13, align: 'center' })
  pen.y -= 24
  pen.write('电 子 处 方', { size: 17, align: 'center' })
  pen.y -= 22
  pen.write(`处方编号：${form.prescCode}`, { size: 8.5 })
  pen.write(`开具日期：${form.prescDate}`, { size: 8.5, align: 'right' })
  pen.rule()

  const sex = sexText(form.patientSex, '')
  const age = ageText({ idCard: form.patientIdcard, age: form.patientAge }, toDate(form.prescDate))
  const patient = [`姓名：${form.patientName}`, sex && `性别：${sex}`, age && `年龄：${age}`, `科室：${form.deptName}`]
  pen.paragraph(patient.filter(Boolean).join('　　'))
  pen.paragraph([`电话：${form.patientPhone}`, form.patientIdcard && `身份证号：${form.patientIdcard}`].filter(Boolean).join('　　'))
  pen.paragraph(`取药门店：${form.shopName}`)
  pen.paragraph(`过敏史：${form.patientAllergy || '无'}　　既往病史：${form.medicalHistory || '无'}`)
  pen.paragraph(`临床诊断：${form.diagnosisName}`)
  pen.rule()

  pen.y -= 20
  pen.write('Rp.', { size: 14 })
  writeDrugs(pen, form)
  writeSignatures(pen, form)
  return pdf.save()
}

/** A long list is written smaller, and goes on overleaf before it gets too small to read. */
function writeDrugs(pen: Pen, { drugs, prescCode, patientName }: PrescriptionForm) {
  const linesAt = (size: number) => drugs.map((drug, index) => drugLines(drug, index + 1, pen.font, size))
  let end = SIGNATURES_TOP + 10
  pen.y -= 4
  const size = [10, 9.5, 9, 8.5, 8, 7.5].find(size => pen.y - (linesAt(size).flat().length + 1) * size * LEADING >= end) ?? 7

  const note = (text: string) => {
    pen.y -= size * LEADING
    pen.write(text, { size: size * 0.9, align: 'center', color: grey })
  }
  for (const lines of linesAt(size)) {
    if (pen.y - (lines.length + 1) * size * LEADING < end) {
      note('（续下页）')
      pen = new Pen(pen.page.doc.addPage([WIDTH, HEIGHT]), pen.font)
      pen.write(`处方编号：${prescCode}　　姓名：${patientName}　　（续）`)
      pen.rule()
      end = MARGIN
    }
    for (const { text, right, indent } of lines) {
      pen.y -= size * LEADING
      pen.write(text, { x: MARGIN + indent, size })
      pen.write(right, { size, align: 'right' })
    }
  }
  note('（以下空白）')
}

function writeSignatures(pen: Pen, { doctorName, totalPrice }: PrescriptionForm) {
  pen.y = SIGNATURES_TOP + 8
  pen.rule()
  pen.y -= 14
  pen.write(`医师：${doctorName}`, { x: 62 })
  pen.write('审核药师：', { x: 177 })
  if (totalPrice !== undefined) pen.write(`药品金额：￥${totalPrice.toFixed(2)}`, { align: 'right' })
  pen.y = 54
  pen.rule()
  pen.y -= 12
  pen.write('注：本处方经医师、药师签章后生效，当日有效。请遵医嘱用药，如有不适请及时就医。', { size: 7, color: grey })
}

/** A photographed prescription on a page of its own proportions. */
export async function photoPdf(photo: Uint8Array, isPng: boolean) {
  const pdf = await PDFDocument.create()
  const picture = isPng ? await pdf.embedPng(photo) : await pdf.embedJpg(photo)
  const height = (WIDTH * picture.height) / picture.width
  pdf.addPage([WIDTH, height]).drawImage(picture, { x: 0, y: 0, width: WIDTH, height })
  return pdf.saveAsBase64()
}
