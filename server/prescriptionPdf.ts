/*
 * Draws a prescription as a single A5 page and returns the PDF's bytes. prescriptionPdf embeds the
 * Chinese font and hands one Pen from step to step; its y is the shared state that says how far
 * down the page the writing has come. PDF counts y from the bottom edge, so going down means
 * subtracting. The signature block has a fixed place, and the drugs get whatever room is left
 * above it.
 */
import { readFileSync } from 'node:fs'
import fontkit from '@pdf-lib/fontkit'
import { PDFDocument, rgb, type PDFFont, type PDFPage } from 'pdf-lib'
import { sexText, type Sex } from '@/common/identity'
import type { PrescDrugLine } from '@/features/counter/records'
import { usageParts } from '@/features/prescription/records'

/**
 * What gets printed. A missing sex, age or identity number is left out, while a missing allergy or
 * history prints as 无. totalPrice is left out only when undefined, so 0 prints as ￥0.00.
 */
export interface PrescriptionForm {
  hospitalName: string
  deptName: string
  doctorName: string
  shopName: string
  prescCode: string
  prescDate: string
  patientName: string
  patientSex?: Sex
  patientAge?: number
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
/**
 * 419.53 - 68 = 351.53 points for a full line.
 */
const INNER = WIDTH - 2 * MARGIN
/**
 * Height above the bottom edge of the rule over the signatures; the drug list has to end above it.
 */
const SIGNATURES_TOP = 132
const black = rgb(0.13, 0.13, 0.13)
const grey = rgb(0.45, 0.45, 0.45)

const chinese = readFileSync(new URL('fonts/chinese.ttf', import.meta.url))

/** Breaks a text where a line is full. */
function wrap(text: string, font: PDFFont, size: number, width: number) {
  const lines = ['']
  // Breaks between any two characters, as Chinese has no spaces to break at. An empty text still
  // yields one empty line.
  for (const character of text.replace(/[\r\n\t]+/g, ' ')) {
    if (font.widthOfTextAtSize(lines.at(-1) + character, size) > width) lines.push('')
    // Added even when a single character is wider than the line, so no character is lost.
    lines[lines.length - 1] += character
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

  /**
   * Leaves y alone, so two calls in a row can fill the left and the right of one line. room is
   * what the text leaves free from x to the right margin: a text 100 wide at x 34 leaves 251.53,
   * so right alignment starts it at 285.53. Nothing is wrapped here.
   */
  write(text: string, { x = MARGIN, size = 9, align = 'left', color = black }: { x?: number; size?: number; align?: 'left' | 'center' | 'right'; color?: typeof black } = {}) {
    const room = WIDTH - MARGIN - x - this.font.widthOfTextAtSize(text, size)
    this.page.drawText(text, { x: x + { left: 0, center: room / 2, right: room }[align], y: this.y, size, font: this.font, color })
  }

  /** A paragraph of any length below the last line. */
  paragraph(text: string, size = 9) {
    for (const line of wrap(text, this.font, size, INNER)) {
      // Goes down before writing, so y ends on the baseline of the last line written. At size 9 a
      // step is 15.75 points.
      this.y -= size * 1.75
      this.write(line, { size })
    }
  }

  rule() {
    this.y -= 8
    this.page.drawLine({ start: { x: MARGIN, y: this.y }, end: { x: WIDTH - MARGIN, y: this.y }, thickness: 0.7, color: black })
  }
}

/** The drugs' lines at a text size: the name with its count at the right, then how to take it. */
function drugLines(drugs: PrescDrugLine[], font: PDFFont, size: number) {
  return drugs.flatMap(({ drugName = '', drugSpec = '', drugNum, packageUnits = '', price, ...usage }, index) => {
    // The 90 points kept free at the right hold the count or the unit price. The indent of howTo,
    // 12 points at size 10, comes out of them too.
    const name = wrap(`${index + 1}. ${drugName}　${drugSpec}`, font, size, INNER - 90)
    const howTo = wrap(`用法：${usageParts(usage, '一次').join('，') || '遵医嘱'}`, font, size, INNER - 90)
    // Only the first line of each wrapped block carries something at the right; line is 0 there. A
    // missing or zero price prints no unit price.
    return [
      ...name.map((text, line) => ({ text, right: line ? '' : `×${drugNum}${packageUnits}`, indent: 0 })),
      ...howTo.map((text, line) => ({ text, right: line || !price ? '' : `单价 ￥${price}`, indent: size * 1.2 })),
    ]
  })
}

/** Draws a prescription on one page, with room for the doctor's and the pharmacist's seal. */
export async function prescriptionPdf(form: PrescriptionForm) {
  const pdf = await PDFDocument.create()
  // pdf-lib needs fontkit registered before it can embed a font of one's own. The subset keeps
  // just the characters used.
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
  // Age is compared with undefined, so a baby of 0 still gets its 0岁. Empty parts fall out in the
  // filter below.
  const patient = [`姓名：${form.patientName}`, sex && `性别：${sex}`, form.patientAge !== undefined && `年龄：${form.patientAge}岁`, `科室：${form.deptName}`]
  pen.paragraph(patient.filter(Boolean).join('　　'))
  pen.paragraph([`电话：${form.patientPhone}`, form.patientIdcard && `身份证号：${form.patientIdcard}`].filter(Boolean).join('　　'))
  pen.paragraph(`取药门店：${form.shopName}`)
  pen.paragraph(`过敏史：${form.patientAllergy || '无'}　　既往病史：${form.medicalHistory || '无'}`)
  pen.paragraph(`临床诊断：${form.diagnosisName}`)
  pen.rule()

  pen.y -= 20
  pen.write('Rp.', { size: 14 })
  writeDrugs(pen, form.drugs)
  writeSignatures(pen, form)
  return pdf.save()
}

/** A long list is written smaller, so that it never leaves the page. */
function writeDrugs(pen: Pen, drugs: PrescDrugLine[]) {
  pen.y -= 4
  // Ends 10 points above the signatures' rule, at 142.
  const room = pen.y - SIGNATURES_TOP - 10
  let size = 10
  let lines = drugLines(drugs, pen.font, size)
  // The extra line is the closing 以下空白. Lines are wrapped anew at each size, as smaller text may
  // need fewer of them. If the five paragraphs above take one line each, room is 242.53: 13 lines
  // fit at size 10 (14 × 17 = 238), while 14 need 255 and go to 9.5 (15 × 16.15 = 242.25).
  while ((lines.length + 1) * size * 1.7 > room && size > 2) lines = drugLines(drugs, pen.font, (size -= 0.5))
  for (const { text, right, indent } of lines) {
    pen.y -= size * 1.7
    pen.write(text, { x: MARGIN + indent, size })
    pen.write(right, { size, align: 'right' })
  }
  pen.y -= size * 1.7
  pen.write('（以下空白）', { size: size * 0.9, align: 'center', color: grey })
}

function writeSignatures(pen: Pen, { doctorName, totalPrice }: PrescriptionForm) {
  // Set outright, whatever the length of the drug list. rule goes down 8 first, so its line lies
  // exactly at SIGNATURES_TOP.
  pen.y = SIGNATURES_TOP + 8
  pen.rule()
  pen.y -= 14
  // y stays at 118 for the doctor, the pharmacist and the amount, which share one line.
  pen.write(`医师：${doctorName}`, { x: 62 })
  pen.write('审核药师：', { x: 177 })
  if (totalPrice !== undefined) pen.write(`药品金额：￥${totalPrice.toFixed(2)}`, { align: 'right' })
  // The rule lands at 46 and the note at 34, which is the bottom margin.
  pen.y = 54
  pen.rule()
  pen.y -= 12
  pen.write('注：本处方经医师、药师签章后生效，当日有效。请遵医嘱用药，如有不适请及时就医。', { size: 7, color: grey })
}
