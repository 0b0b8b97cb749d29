/*
 * Builds prescription PDFs from one sample form and reads them back, so that the checks hold for
 * the finished document and not for the calls that drew it. Cases spread the shared form and
 * override what they are about, which leaves it unchanged for the next one. The glyph check opens
 * the PDF itself and compares outlines with the font file. Seal images and font are read relative
 * to the working directory.
 */
import fontkit, { type Font } from '@cantoo/fontkit'
import { decodePDFRawStream, PDFDict, PDFDocument, PDFName, PDFRawStream } from '@cantoo/pdf-lib'
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import type { PrescDrugLine } from '@/features/prescription/records'
import { stampSeal } from '@/platform/seal/stamp'
import { readPdf } from '../../tests/readPdf'
import { checkSigns, prescriptionPdf, type PrescriptionForm } from './prescriptionPdf'

/**
 * Two at 32.80 make the form's 65.60: the PDF prints the total it is given and doesn't add it up.
 */
const drug: PrescDrugLine = {
  dimDrugId: 'g01',
  drugName: '二甲双胍片',
  drugSpec: '0.5g*48片',
  drugNum: 2,
  packageUnits: '盒',
  price: '32.80',
  drugMethod: '饭后口服',
  dosage: '1',
  dosageUnit: '片',
  frequency: '每日三次',
  firstDoubleFlag: '1',
}
const form: PrescriptionForm = {
  hospitalName: '澄江市人民医院',
  deptName: '内分泌科',
  doctorName: '陈志远',
  shopName: '澄禾大药房',
  prescCode: '20270101000001',
  prescDate: '2027-01-01 09:30:00',
  patientName: '龚䶮喆',
  patientSex: '2',
  patientAge: 58,
  patientPhone: '13800000001',
  diagnosisName: '2型糖尿病',
  drugs: [drug],
  totalPrice: 65.6,
}

test('a prescription says what was prescribed to whom, and carries both seals', async () => {
  const seal = (id: string) => readFileSync(`public/static/seed/seal-${id}.png`).toString('base64')
  const certificate = (serial: string, userName: string) => ({ serial, userName, account: '', endDate: '' })
  const plain = Buffer.from(await prescriptionPdf(form)).toString('base64')
  const once = await stampSeal(plain, seal('2001'), [{ pageNum: 1, x: 70, y: 100 }], certificate('A1', '陈志远'))
  // The second seal goes onto the output of the first, so this also shows that stamping again
  // keeps the earlier one.
  const twice = Buffer.from(await stampSeal(once, seal('2101'), [{ pageNum: 1, x: 200, y: 100 }], certificate('B2', '赵明华')), 'base64')
  const { pages, text, pictures, seals } = await readPdf(twice)
  expect(pages).toBe(1)
  for (const part of ['龚䶮喆', '女', '58岁', '2型糖尿病', '二甲双胍片', '×2盒', '饭后口服，一次1片，每日三次，首剂量加倍', '￥65.60', '20270101000001', '过敏史：未填写'])
    expect(text).toContain(part)
  expect(pictures).toBe(2)
  expect((await readPdf(await prescriptionPdf({ ...form, patientAllergy: '无' }))).text).toContain('过敏史：无')
  expect(text).toContain('本处方经医师、药师签章后生效')
  // Both the reviewer's label and the note at the foot must drop the word.
  expect((await readPdf(await prescriptionPdf({ ...form, remoteAuthFlag: '0' }))).text).not.toContain('药师')
  const partners = await readPdf(await prescriptionPdf({ ...form, isPartners: true }))
  expect(partners.text).toContain('陈志远（已签名）')
  expect(partners.text).toContain('本处方经药师签章后生效，当日有效')
  expect((await readPdf(await prescriptionPdf({ ...form, isPartners: true, isHeld: true }))).text).not.toContain('当日有效')
  expect(seals).toEqual([
    ['Seal-A1', expect.stringMatching(/^陈志远 20/)],
    ['Seal-B2', expect.stringMatching(/^赵明华 20/)],
  ])
})

test.each([
  [5, 8, 'A5'],
  [5, 60, 'longer'],
  [12, 8, 'longer'],
])('%i drugs after a history of %i lines stand on the sealed page, above the signatures', async (count, lines, size) => {
  // Some three repeats of these 13 signs fill a printed line at size 9, so 60 of them take about
  // twenty lines.
  const history = '慢性阻塞性肺疾病急性加重期'.repeat(lines)
  const { pages, texts } = await readPdf(await prescriptionPdf({ ...form, medicalHistory: history, drugs: Array.from({ length: count }, () => drug) }))
  expect(pages).toBe(1)
  const heights = ['电 子 处 方', 'Rp.', `${count}. 二甲双胍片`, '以下空白', '审核药师'].map(part => texts.find(({ text }) => text.includes(part))!.y)
  expect(heights).toEqual(heights.toSorted((one, other) => other - one))
  // The page grows so that the closing mark stays at least 142 points above its bottom; the
  // signatures stand at 118.
  expect(heights[3] - heights[4]).toBeGreaterThan(10)
  // The title stands 70 points below the top edge: at about 525 on A5, and past 595 only once the
  // page is longer than 665.
  expect(heights[0] < 595 ? 'A5' : 'longer').toBe(size)
})

test('what doctors write has its shape in the document', async () => {
  const signs = '℃℉ÅⅤⅩⅣⅫⅳ½¼¾⅓①⑳≥≤≈±×÷→↑↓√✓№‰°′″μΩαβγ²³⁺⁻₂₃㎎㎏㎡㎝㏄♀♂éü䶮喆𬭎'
  const pdf = await PDFDocument.load(await prescriptionPdf({ ...form, diagnosisName: signs }))
  const fonts = pdf.context.enumerateIndirectObjects().map(([, object]) => object instanceof PDFDict && object.lookup(PDFName.of('FontFile2')))
  const font = fonts.find(found => found instanceof PDFRawStream)!
  const [embedded, whole] = [decodePDFRawStream(font).decode(), readFileSync('server/fonts/chinese.ttf')].map(file => fontkit.create(file) as Font)
  // A subset numbers its glyphs anew, so signs are looked up by outline and not by id.
  const shapes = Array.from({ length: embedded.numGlyphs }, (_, id) => embedded.getGlyph(id)?.path.toSVG())
  // NFC, because the document composes its text likewise. A sign without an outline becomes
  // 'nothing', which matches no shape and is therefore reported.
  expect([...signs.normalize('NFC')].filter(sign => !shapes.includes(whole.glyphForCodePoint(sign.codePointAt(0)!)?.path.toSVG() || 'nothing'))).toEqual([])
})

test('a sign that can’t be printed is named to whoever writes it; in a name its place is kept', async () => {
  expect(() => checkSigns({ diagnosisName: '高热39.5℃\u200b\n惊厥', medicalHistory: 'e\u0301' })).not.toThrow()
  expect(() => checkSigns({ diagnosisName: '高血压', patientAllergy: '青霉素한' })).toThrow('过敏史中的“한”无法打印')
  expect((await readPdf(await prescriptionPdf({ ...form, patientName: '金한' }))).text).toContain('金〓')
})
