import fontkit, { type Font } from '@cantoo/fontkit'
import { readFileSync } from 'node:fs'
import { PDFDocument, rgb, type PDFFont, type PDFPage } from '@cantoo/pdf-lib'
import { toDate } from '@/common/dates'
import { prescHealth } from '@/common/health'
import type { Flag } from '@/common/records'
import { ageText, sexText, type Sex } from '@/common/identity'
import { countText, usageText } from '@/common/usage'
import type { PrescDrugLine } from '@/features/prescription/records'
import { refuse } from '../wiring/refusal'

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
  /** "0" where the doctor's word counts without a pharmacist's. */
  remoteAuthFlag?: Flag
  /** Its doctor has signed it at a partner's, and has no seal here. */
  isPartners?: boolean
  /** The shop brings it from there, perhaps days later: how long it counts is its doctor's word, not that of its seal here. */
  isHeld?: boolean
  drugs: PrescDrugLine[]
  totalPrice?: number
}

// A5, the size of a hospital's prescription pad. The seals lie around SIGNATURES_TOP, on the first page alone: one that needs
// more room is longer, so that nothing is prescribed on a page without them.
const [WIDTH, HEIGHT] = [419.53, 595.28]
const MARGIN = 34
const SIGNATURES_TOP = 132
const black = rgb(0.13, 0.13, 0.13)
const grey = rgb(0.45, 0.45, 0.45)

const chinese = readFileSync(new URL('../fonts/chinese.ttf', import.meta.url))
const signs = new Set((fontkit.create(chinese) as Font).characterSet)

/** A text in the signs that a font draws, without the marks that phones add unseen. */
const written = (text: string) =>
  text
    .normalize('NFC')
    .replace(/[\r\n\t]+/g, ' ')
    .replace(/[\p{Cc}\p{Cf}\uFE00-\uFE0F]/gu, '')

const isPrintable = (sign: string) => signs.has(sign.codePointAt(0)!)

/** Whose name has a sign without a shape needs drugs all the same: its place is kept, as printers do. */
const printed = (text: string) => [...written(text)].map(sign => (isPrintable(sign) ? sign : '〓')).join('')

/** Refuses what would be missing on paper, while whoever wrote it can still correct it. */
export function checkSigns({ diagnosisName = '', medicalHistory = '', patientAllergy = '' }: Partial<PrescriptionForm>) {
  for (const [name, text] of Object.entries({ 诊断: diagnosisName, 既往病史: medicalHistory, 过敏史: patientAllergy })) {
    const missing = [...written(text)].find(sign => !isPrintable(sign))
    if (missing) refuse(`${name}中的“${missing}”无法打印，请换一种写法`)
  }
}

/** Breaks a text where a line is full, but no number and no Latin word: "150mg" must never read as "50mg". */
function wrap(text: string, font: PDFFont, size: number, width: number) {
  const isFull = (line: string) => font.widthOfTextAtSize(line, size) > width
  const lines = ['']
  for (const word of printed(text).match(/[\p{Script=Latin}\p{Script=Greek}\p{N}.%‰°*×/-]+|./gu) ?? []) {
    for (const part of isFull(word) ? word : [word]) {
      if (isFull(lines.at(-1) + part)) lines.push('')
      lines[lines.length - 1] += part
    }
  }
  return lines
}

/** Writes down a page from its top, line by line. How long the page is shows at its end. */
class Pen {
  /** The height of the line, from the page's top. */
  y = -MARGIN
  private readonly marks: ((page: PDFPage) => void)[] = []

  constructor(readonly font: PDFFont) {}

  write(text: string, { x = MARGIN, size = 9, align = 'left', color = black }: { x?: number; size?: number; align?: 'left' | 'center' | 'right'; color?: typeof black } = {}) {
    const { y, font } = this
    const line = printed(text)
    const room = WIDTH - MARGIN - x - font.widthOfTextAtSize(line, size)
    this.marks.push(page => page.drawText(line, { x: x + { left: 0, center: room / 2, right: room }[align], y: page.getHeight() + y, size, font, color }))
  }

  /** A paragraph of any length below the last line, with a few words at the end of its first one. */
  paragraph(text: string, { size = 9, x = MARGIN, end = '' } = {}) {
    const width = WIDTH - MARGIN - x - (end ? this.font.widthOfTextAtSize(printed(end), size) + 2 * size : 0)
    for (const [place, line] of wrap(text, this.font, size, width).entries()) {
      this.y -= size * 1.75
      this.write(line, { size, x })
      if (!place) this.write(end, { size, align: 'right' })
    }
  }

  rule() {
    const y = (this.y -= 8)
    this.marks.push(page => page.drawLine({ start: { x: MARGIN, y: page.getHeight() + y }, end: { x: WIDTH - MARGIN, y: page.getHeight() + y }, thickness: 0.7, color: black }))
  }

  draw(page: PDFPage) {
    for (const mark of this.marks) mark(page)
  }
}

/** Draws a prescription on one page, with room for the doctor's and the pharmacist's seal. */
export async function prescriptionPdf(form: PrescriptionForm) {
  const pdf = await PDFDocument.create()
  pdf.registerFontkit(fontkit)
  pdf.setTitle(`处方 ${form.prescCode}`)
  const pen = new Pen(await pdf.embedFont(chinese, { subset: true }))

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
  const health = Object.entries(prescHealth.facts(form)).map(([question, answer]) => `${question}：${answer}`)
  pen.paragraph(health.join('　　'))
  pen.paragraph(`临床诊断：${form.diagnosisName}`)
  pen.rule()

  pen.y -= 20
  pen.write('Rp.', { size: 14 })
  pen.y -= 4
  form.drugs.forEach((drug, index) => writeDrug(pen, drug, index + 1))
  pen.y -= 17
  pen.write('（以下空白）', { align: 'center', color: grey })

  const height = Math.max(HEIGHT, SIGNATURES_TOP + 10 - pen.y)
  writeSignatures(pen, height, form)
  pen.draw(pdf.addPage([WIDTH, height]))
  return pdf.save()
}

/** The name with its count, then how to take it. */
function writeDrug(pen: Pen, { drugName = '', drugSpec = '', drugNum, packageUnits, price, ...usage }: PrescDrugLine, place: number) {
  pen.paragraph(`${place}. ${drugName}　${drugSpec}`, { size: 10, end: countText(drugNum, packageUnits) })
  pen.paragraph(`用法：${usageText(usage)}`, { size: 10, x: MARGIN + 12, end: price && `单价 ￥${price}` })
}

function writeSignatures(pen: Pen, height: number, { doctorName, totalPrice, remoteAuthFlag, isPartners, isHeld }: PrescriptionForm) {
  const isReviewed = remoteAuthFlag !== '0'
  const seals = [!isPartners && '医师', isReviewed && '药师'].filter(Boolean)
  pen.y = SIGNATURES_TOP + 8 - height
  pen.rule()
  pen.y -= 14
  pen.write(`医师：${doctorName}${isPartners ? '（已签名）' : ''}`, { x: 62 })
  if (isReviewed) pen.write('审核药师：', { x: 177 })
  if (totalPrice !== undefined) pen.write(`药品金额：￥${totalPrice.toFixed(2)}`, { align: 'right' })
  pen.y = 54 - height
  pen.rule()
  pen.y -= 12
  pen.write(`注：本处方经${seals.join('、')}签章后生效${isHeld ? '' : '，当日有效'}。请遵医嘱用药，如有不适请及时就医。`, { size: 7, color: grey })
}

/** A photographed prescription on a page of its own proportions. */
export async function photoPdf(photo: Uint8Array, isPng: boolean) {
  const pdf = await PDFDocument.create()
  const picture = isPng ? await pdf.embedPng(photo) : await pdf.embedJpg(photo)
  const height = (WIDTH * picture.height) / picture.width
  pdf.addPage([WIDTH, height]).drawImage(picture, { x: 0, y: 0, width: WIDTH, height })
  return pdf.saveAsBase64()
}
