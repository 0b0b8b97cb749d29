/*
 * Browser tests of who reads a patient's known allergies before ordering, prescribing or passing a
 * drug for her, and who is refused them. Phones of several roles are opened once and shared;
 * helpers change what she tells, drive the pages of doctor and pharmacist, and compare the list
 * shown there. State is carried from test to test: the '头孢过敏' that the doctor writes down in the
 * first is expected in later ones, and consultations stay open between them. The tests therefore
 * have to run in the order written, and one that changes her allergy has to leave what the next
 * expects.
 */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { saveDiagDrugOrder } from '@/features/advice/api'
import { addIhospSvcOrder, editOrderSvcDiagDrug, queryPatientIhospOrderNotFinish } from '@/features/consultations/api'
import {
  applyInquiry,
  createPatientInfo,
  getCommunicationById,
  queryPatientInfoExactList,
  shopCancelInterrogation,
  txAddDoctorPrescApp,
  type NewTask,
} from '@/features/counter/api'
import { doctorCancelInterrogation, getFileSubmitFromDoctor, getPrescInfo } from '@/features/desk/api'
import { addOrEditUserPatient, getUserPatientInfo } from '@/features/persons/api'
import { addDoctorPrescByPrescId } from '@/features/prescRecords/api'
import { makeUpOrderPrescription, queryOrderListOfUser } from '@/features/shopOrders/api'
import { addPatient } from '@/features/stocking/api'
import { daikexiadan, updateReserveOrderPayState } from '@/features/wishes/api'
import { queryKnownHealth } from '@/store/healthApi'
import { accounts, answer, arrivesAt, ask, expectErrors, goOnDuty, holdAnswer, look, openPage, outside, phoneOf, pickPictures, seen, tap, unread, useApp } from './app'
import { readPdf } from './readPdf'

// Whoever orders, advises, prescribes or passes a drug for somebody reads what they can't bear, whoever was told of it; and nobody else does.

useApp()

/**
 * The pages are undefined until beforeAll has run, whatever their type says. The helpers below
 * close over these variables, so they can be called from within tests but not while the file is
 * being loaded.
 */
let [shop, doctor, colleague, pharmacist, patient, stranger]: Page[] = []

beforeAll(async () => {
  // Promise.all keeps the order of its input, so this list and the variables on the left must stay
  // in step. Swapping two names here would hand a test the phone of another role.
  const users = ['shop', 'doctor', 'secondDoctor', 'pharmacist', 'patient', 'newcomer'] as const
  ;[shop, doctor, colleague, pharmacist, patient, stranger] = await Promise.all(users.map(user => phoneOf(user)))
  await goOnDuty(doctor, 'doctor')
  await goOnDuty(pharmacist, 'pharmacist')
})

const DESK = 'pages/mvrxDoctor/main'
const AMOXICILLIN = 'g25'
/**
 * Name and card number are what her records have in common. Shop, stranger and pharmacist write
 * down telephones and record ids of their own, yet with this pair they mean the same person.
 */
const HER = { userName: '王秀兰', idCard: '11010119680412002X' }
/** The shop has written down another telephone than hers, and hasn't asked her anything. */
const request = {
  clearFlag: '1',
  doctorId: '2001',
  patientId: 'cp1001',
  patientName: HER.userName,
  patientPhone: accounts.shop,
  patientIdcard: HER.idCard,
  patientUserId: '3001',
  patientSaid: '咽痛',
  diagnosisName: '急性咽炎',
  shopId: 's1',
  shopUserId: '3001',
  terminalType: 'APP',
  version: '6.012',
  patientCertificateType: '100001',
  wantDrugList: [{ drugId: AMOXICILLIN, drugNum: 1, packageUnit: '盒' }],
} satisfies NewTask

/**
 * Its comparison below takes the whole set: both sides are sorted, so the order on the page is
 * free, but an allergy too many, one missing or one shown twice fails. It polls, because news
 * reaches an open page with some delay.
 */
const list = (page: Page) => seen(page).getByRole('region', { name: '已知健康信息' }).last()
/** Reads in the list of all that is known of her. */
const knows = (page: Page, ...facts: string[]) => expect.poll(async () => (await list(page).locator('.allergy').allInnerTexts()).toSorted()).toEqual(facts.toSorted())
/** What she tells of herself. */
const tell = async (told: { patientAllergy?: string; medicalHistory?: string }) =>
  ask(patient, addOrEditUserPatient, { ...(await ask(patient, getUserPatientInfo, { id: 'up1' })), ...told })

async function write(page: Page, texts: Record<string, string>) {
  for (const [label, text] of Object.entries(texts)) await seen(page).getByLabel(label, { exact: true }).fill(text)
}

async function takePatient() {
  // A doctor who already stands at the desk isn't sent there again, so the request has to turn up
  // on the open page by itself. Afterwards the prescription form is open, which is where prescribe
  // begins.
  if (!doctor.url().endsWith(DESK)) await openPage(doctor, DESK)
  // A request that another has taken the place of may stand there until the list arrives.
  await seen(doctor).getByRole('article').filter({ hasText: HER.userName }).getByRole('button', { name: '开始问诊' }).click()
  await doctor.getByRole('button', { name: '开方' }).click()
}
/**
 * The callback runs when the question about signing is already on the screen and before it is
 * answered. That is the gap in which a test can let the patient tell something new.
 */
async function prescribe(meanwhile = async () => {}) {
  await seen(doctor).locator('.drug-card').getByText(/用法/).click()
  for (const [row, choice] of Object.entries({ 用法: '饭后口服', 频次: '每日两次', 用量单位: '片' })) {
    await seen(doctor).getByText(row, { exact: true }).click()
    await doctor.getByRole('dialog', { name: row }).getByRole('button', { name: choice, exact: true }).click()
  }
  // The exact match matters here: '用量' is also the beginning of '用量单位', the row chosen just
  // before.
  await seen(doctor).getByLabel('用量', { exact: true }).fill('1')
  await tap(doctor, '完成')
  await tap(doctor, '提交处方')
  await doctor.getByRole('alertdialog').waitFor()
  await meanwhile()
  await answer(doctor, '签章并提交')
}
/**
 * Waiting for the day's count means that the doctor is back at the desk, so that the next
 * takePatient doesn't start in a talk that is still closing.
 */
async function endTalk() {
  await tap(doctor, '结束问诊')
  await answer(doctor, '结束问诊')
  await seen(doctor).getByText('今日开方数').waitFor()
}
/** The pharmacist reads her allergies, and passes what was asked for all the same. Answers the prescription that was read. */
async function review(taskId: string, ...facts: string[]) {
  await tap(pharmacist, '开始审方')
  await knows(pharmacist, ...facts)
  await look(pharmacist, 'review')
  // Fetched under the id of the task while it is still being reviewed. The id within the answer is
  // another one, that of the prescription, and it is what paperOf needs.
  const presc = await ask(pharmacist, getPrescInfo, { id: taskId })
  await tap(pharmacist, '审核通过并签名')
  await seen(pharmacist).getByText('今日审方数').waitFor()
  return presc
}
/**
 * The file comes as base64 text and has to be turned back into bytes before its words can be read.
 * This shows what is printed on the prescription, which may differ from the list on the screen.
 */
const paperOf = async (prescId: string) => (await readPdf(Buffer.from(await ask(pharmacist, getFileSubmitFromDoctor, { id: prescId }), 'base64'))).text

/** Has a prescription on paper reviewed, whose pharmacist reads these allergies. */
async function photograph(page: Page, ...facts: string[]) {
  // She must already be among the patients of whoever holds this phone, since her name is picked
  // from a list. Both callers create that record with createPatientInfo beforehand.
  await openPage(page, 'pages/remotePresc/ph?shopId=s1')
  await tap(page, '问药师：赵明华')
  await seen(page).getByText(HER.userName).click()
  await tap(page, '拍摄处方')
  await pickPictures(page, 'public/static/seed/article-01.png')
  await seen(page).getByAltText('处方照片').waitFor()
  await tap(page, '下一步')
  await tap(pharmacist, '开始审方')
  await knows(pharmacist, ...facts)
  await look(pharmacist, 'paper')
  await tap(pharmacist, '审核通过并签名')
  await seen(pharmacist).getByText('今日审方数').waitFor()
}

/** Of the consultation in which the doctor treats her. */
const orderId = async () => (await ask(doctor, queryPatientIhospOrderNotFinish, { buyerUserId: '1001', doctorId: '2001', pageNo: 1, pageSize: 1 }))![0].id
/**
 * The consultation is looked up anew at each call, as the first unfinished one between her and
 * this doctor. Without one the index fails, so a test that ends it would break the later ones that
 * open a tool.
 */
const openTool = async (name: string) => openPage(doctor, `pages/doctorIM/jiezhen/${name}?orderId=${await orderId()}`)

test('a shop that knows nothing of her allergy asks for amoxicillin, with a doctor and on paper', async () => {
  // The request has no patientAllergy at all. What the doctor reads next can therefore come from
  // nowhere but her own record.
  const taskId = await ask(shop, txAddDoctorPrescApp, request)
  await takePatient()
  await knows(doctor, '青霉素过敏')
  // Nobody's words stand in the doctor's field but what the shop was told.
  const allergy = seen(doctor).getByPlaceholder('填写过敏史')
  expect(await allergy.inputValue()).toBe('')
  // She tells more while the doctor writes, and the list lies under the head that stays beside the video.
  await seen(doctor)
    .locator('.page-body')
    .evaluate(body => body.scrollTo(0, 60))
  // The helper reads her record and lays the new words over it, so the fields not named are sent
  // back as they were. The words replace the former ones: the list then holds '青霉素过敏性休克' alone,
  // not both.
  await tell({ patientAllergy: '青霉素过敏性休克' })
  await knows(doctor, '青霉素过敏性休克')
  // This first tap is answered with the notice instead of a submission, because the list changed
  // out of sight. The same button, tapped again within prescribe, goes through.
  await tap(doctor, '提交处方')
  await doctor.getByRole('status').filter({ hasText: '患者的健康信息有更新，请查看后再提交' }).waitFor()
  await allergy.fill('头孢过敏')
  await look(doctor, 'task')
  await prescribe()
  // What the doctor typed has become a known allergy in its own right, so the pharmacist reads
  // two: hers and the doctor's.
  const { id: prescId } = await review(taskId, '青霉素过敏性休克', '头孢过敏')
  // The paper carries the doctor's field and doesn't put her own words in front of it, though both
  // stood in the list.
  expect(await paperOf(prescId)).toContain('过敏史：头孢过敏')

  // The next visit begins with what the shop was told, and with nobody else's words.
  const again = await ask(shop, addDoctorPrescByPrescId, { clearFlag: '1', prescId, patientUserId: '3001', terminalId: '', version: '' })
  expect(await ask(shop, getCommunicationById, { id: again })).toMatchObject({ patientAllergy: '' })
  await takePatient()
  await knows(doctor, '青霉素过敏性休克', '头孢过敏')
  // Ended without a prescription, which leaves the desk free for the next request.
  await endTalk()

  await ask(shop, createPatientInfo, { patientName: HER.userName, patientPhone: accounts.shop, patientIdcard: HER.idCard })
  await photograph(shop, '青霉素过敏性休克', '头孢过敏')
})

test('who asks for her on a phone of their own reads nothing of it, and whoever treats her there all', async () => {
  /** All that the stranger's phone is told. */
  const heard: Promise<string>[] = []
  // Both listeners have to be in place before the reload. A socket is announced when it opens, so
  // one opened earlier would go unheard. A body that can't be read counts as empty text, or a
  // single one would make the Promise.all at the end reject.
  stranger.on('response', response => void heard.push(response.text().catch(() => '')))
  stranger.on('websocket', socket => socket.on('framereceived', ({ payload }) => void heard.push(Promise.resolve(String(payload)))))
  await stranger.reload()
  await tell({ patientAllergy: '青霉素过敏', medicalHistory: '抑郁症' })
  const known = ['青霉素过敏', '头孢过敏']

  // A free service: the doctor writes no more than a diagnosis.
  const person = { ...HER, contactPhone: accounts.newcomer, sex: '2', patientRelation: 'PATIENT_RELATION_06', patientAllergy: '无' }
  // He states '无' for her. That adds no line and removes none: the doctor still reads the two
  // known allergies.
  const userPatientId = await ask(stranger, addOrEditUserPatient, person as never)
  const order = await ask(stranger, addIhospSvcOrder, { doctorSrvId: 'svc-2001-4', userPatientId, patientSaid: '咽痛' } as never)
  await openPage(doctor, `pages/doctorIM/main/detail?id=${order.orderId}`)
  await tap(doctor, '立即接诊')
  await arrivesAt(doctor, '李建国')
  await tap(doctor, '用药建议')
  await knows(doctor, ...known)
  await openPage(doctor, `pages/doctorIM/jiezhen/writingRecords?orderId=${order.orderId}`)
  await arrivesAt(doctor, '写病历')
  await knows(doctor, ...known)
  await seen(doctor).getByLabel('诊断').fill('急性咽炎')
  await tap(doctor, '完成')
  await doctor.getByText('操作成功').waitFor()
  await openPage(stranger, `pages/doctorImPublic/jiezhen/writingRecords?orderId=${order.orderId}`)
  await seen(stranger).getByText('急性咽炎').waitFor()
  await look(stranger, 'case')

  // At the counter of a shop.
  await ask(stranger, createPatientInfo, { patientName: HER.userName, patientPhone: accounts.newcomer, patientIdcard: HER.idCard })
  // The new record is found again by its card number, as the telephone that is searched for may
  // belong to several patients.
  const { dataList } = await ask(stranger, queryPatientInfoExactList, { keyword: accounts.newcomer, pageNo: 1, pageSize: 9, ignoreNoCardFlag: '1' })
  const own = {
    ...request,
    patientId: dataList!.find(({ idCard }) => idCard === HER.idCard)!.id,
    patientPhone: accounts.newcomer,
    patientUserId: '1002',
    patientAllergy: '无药物过敏史',
  }
  const taskId = await ask(stranger, txAddDoctorPrescApp, own)
  await takePatient()
  await knows(doctor, ...known)
  await prescribe()
  const { id: prescId } = await review(taskId, ...known)
  // The doctor's field was left alone, and the paper says so. Nothing from the list is copied onto
  // it, so what the stranger can open doesn't give the allergies away.
  expect(await paperOf(prescId)).toContain('过敏史：未填写')
  // He has told more of her since, which the same request takes back no more than anything else.
  const tellAs = (patientAllergy: string) => ask(stranger, addOrEditUserPatient, { ...person, id: userPatientId, patientAllergy } as never)
  // His word becomes a third line, '海鲜过敏', beside the two known ones. When he says '无' further
  // down, his own line goes and the others stay, which is why the photographed prescription is
  // checked against two again.
  await tellAs('海鲜过敏')
  await openPage(stranger, 'pages/remotePresc/presc/index')
  await seen(stranger)
    .getByRole('button', { name: /陈志远.*审核通过/ })
    .click()
  await tap(stranger, '一键复诊')
  await takePatient()
  await knows(doctor, ...known, '海鲜过敏')
  await tellAs('无')
  await endTalk()
  await answer(stranger)
  await photograph(stranger, ...known)

  // The partner hospital's doctor reads it, too.
  await ask(stranger, applyInquiry, { ...own, wantDrugList: [{ drugId: 'g01', drugNum: 1 }] } as never)
  expect(await outside()).toMatch(/王秀兰 → 合作医院.*过敏史：青霉素过敏.*waiting/)

  // Four ways to name her: by name and card, by her own record, by his record of her and by the
  // one from the counter. Having created the last two himself gives him no right to the list.
  for (const human of [HER, { id: 'up1' }, { id: userPatientId }, { id: own.patientId }]) await expect(ask(stranger, queryKnownHealth, human)).rejects.toThrow('无权')
  const told = (await Promise.all(heard)).join('\n')
  // The diagnosis has to be among what was heard. Without this check a recorder that caught
  // nothing would pass the next line as well.
  expect(told).toContain('急性咽炎')
  // Matching and expecting null, with up to 40 characters after the word, makes a failure show
  // where the leak stood. The illness told at the start of the test is searched for along with the
  // allergies.
  expect(told.match(/(青霉素|头孢过敏|抑郁).{0,40}/)).toBeNull()
})

test('a doctor who advises, prescribes or confirms reads at once what she tells, and she her own words alone', async () => {
  await openTool('drugRedmind')
  await arrivesAt(doctor, '用药建议')
  // The former word again, too.
  for (const patientAllergy of ['磺胺过敏', '青霉素过敏']) {
    await tell({ patientAllergy })
    await knows(doctor, patientAllergy, '头孢过敏')
  }
  // Nor does it matter that the doctor is looking for a drug meanwhile.
  await tap(doctor, '请添加药品')
  await arrivesAt(doctor, '添加方案')
  await tell({ patientAllergy: '磺胺过敏' })
  await doctor.goBack()
  await knows(doctor, '磺胺过敏', '头孢过敏')
  await tell({ patientAllergy: '青霉素过敏' })
  await look(doctor, 'advice')
  await patient.getByRole('button', { name: '消息' }).click()
  await seen(patient).locator('.conversation-row', { hasText: '陈志远' }).click()
  // The anchors make this her own words and nothing more: a message that also named the doctor's
  // '头孢过敏' would not match.
  await seen(patient)
    .getByText(/^过敏史：青霉素过敏$/)
    .first()
    .waitFor()
  // She has asked there for the same drugs again, which the doctor may confirm without opening a page.
  await openPage(doctor, 'pages/tabbar/doctor')
  await seen(doctor).locator('.conversation-row', { hasText: HER.userName }).first().click()
  await arrivesAt(doctor, HER.userName)
  const renewal = seen(doctor).locator('.card-frame', { hasText: '申请续方' }).last()
  // The same comparison as in knows, but within the card in the chat, which isn't the region that
  // knows looks at.
  await expect.poll(async () => (await renewal.locator('.allergy').allInnerTexts()).toSorted()).toEqual(['头孢过敏', '青霉素过敏'].toSorted())
  await look(doctor, 'renewal')
  await openPage(doctor, 'pages/doctorIM/drugRedmind/prescribeDrugs?doctorId=2001')
  await arrivesAt(doctor, '开药')
  await seen(doctor).getByText('就诊人').click()
  await seen(doctor).getByText(HER.userName).first().click()
  await knows(doctor, '青霉素过敏', '头孢过敏')
  await look(doctor, 'prescribe')
})

test('what she tells while her doctor looks at the drugs below is read before they are advised', async () => {
  await openTool('drugRedmind')
  await seen(doctor).getByLabel('诊断').fill('原发性高血压')
  await tap(doctor, '请添加药品')
  await tap(doctor, '增加氨氯地平片数量')
  await tap(doctor, '完成')
  await knows(doctor, '青霉素过敏', '头孢过敏')
  // A screen 400 high, scrolled down to the service fee, puts the list out of sight. News that
  // arrives now hasn't been seen, so the next tap on '完成' brings the notice instead of sending the
  // advice.
  await doctor.setViewportSize({ width: 375, height: 400 })
  await seen(doctor).getByText('服务费').scrollIntoViewIfNeeded()
  await tell({ patientAllergy: '青霉素过敏，氨氯地平过敏' })
  await knows(doctor, '青霉素过敏，氨氯地平过敏', '头孢过敏')
  await tap(doctor, '完成')
  await doctor.getByRole('status').filter({ hasText: '患者的健康信息有更新，请查看后再提交' }).waitFor()
  // Who has it in sight is not held back.
  await doctor.setViewportSize({ width: 375, height: 667 })
  // With the list in view while the news arrives, the same tap goes through at once and leads back
  // to the chat.
  await list(doctor).scrollIntoViewIfNeeded()
  await tell({ patientAllergy: '青霉素过敏' })
  await knows(doctor, '青霉素过敏', '头孢过敏')
  await tap(doctor, '完成')
  await arrivesAt(doctor, HER.userName)
})

test('who orders drugs for her without having met her reads it, but for representatives', async () => {
  const seller = await phoneOf('seller')
  // They all enter her as a patient of their own first, by card number. The representative goes
  // through the same steps but is left out of the check, and is refused when asking the server
  // directly.
  for (const page of [colleague, shop, pharmacist, seller]) {
    await ask(page, addPatient, { patientName: HER.userName, idCard: HER.idCard, mobilePhone: accounts.patient })
    await openPage(page, 'pages/stocking/add')
    await tap(page, /添加患者/)
    await tap(page, /^王秀兰/)
    await arrivesAt(page, '添加备货通知')
    if (page !== seller) await knows(page, '青霉素过敏', '头孢过敏')
  }
  await look(colleague, 'stocking')
  await expect(ask(seller, queryKnownHealth, HER)).rejects.toThrow('无权')

  // The pharmacist tells who takes the drugs of an order.
  const bought = (await ask(patient, queryOrderListOfUser, { current: 1, size: 50, dealState: 'WAIT_SHIP' })).records!.find(({ otcFlag }) => otcFlag)!
  await openPage(pharmacist, `pages/online-shop/doctor/demand/prescription?orderId=${bought.id}`)
  await arrivesAt(pharmacist, '用药信息')
  // Typing name and card number is enough: the list is expected before anything is submitted.
  await write(pharmacist, { 真实姓名: HER.userName, 身份证号: HER.idCard })
  await knows(pharmacist, '青霉素过敏', '头孢过敏')
  await look(pharmacist, 'bought')
})

test('amoxicillin for her: whoever can order it, on whichever way, reads first what she can’t bear', async () => {
  const [former, assistant] = await Promise.all([phoneOf('doctorWithoutSeal'), phoneOf('assistant')])
  const line = { drugId: AMOXICILLIN, drugNum: 1, drugMethod: '口服', dosageUnit: '粒', frequency: '每日两次' }
  /** Nobody gives her the same twice. */
  let dosage = 0
  // Every call raises the dosage, so the orders carry 1, 2, 3 and so on, and no two are alike even
  // for the same drug and patient.
  const advice = () => ({ ...unread, diagnosisName: '急性咽炎', svcFee: 0, dtList: [{ ...line, dosage: ++dosage }] })
  // Both ways have the same two methods, so the loop below can run through either. The id they
  // take differs: that of the order here, that of the doctor in the other.
  const inConsultation = {
    read: (page: Page, id: string) => openPage(page, `pages/doctorIM/jiezhen/drugRedmind?orderId=${id}`),
    order: (page: Page, id: string) => ask(page, editOrderSvcDiagDrug, { ...advice(), orderId: id }),
  }
  const alone = {
    async read(page: Page, doctorId: string) {
      await openPage(page, `pages/doctorIM/drugRedmind/prescribeDrugs?doctorId=${doctorId}`)
      await arrivesAt(page, '开药')
      await seen(page).getByText('就诊人').click()
      await seen(page).getByText(HER.userName).first().click()
    },
    order: (page: Page, doctorId: string) => ask(page, saveDiagDrugOrder, { ...advice(), doctorId, ihospUserPatientId: 'up1' }),
  }
  // Looser than knows: the penicillin allergy must be among the lines, whatever else is there. The
  // message names the row of the table that failed.
  const reads = (page: Page, message: string) => expect.poll(() => list(page).locator('.allergy').allInnerTexts(), { message }).toContain('青霉素过敏')
  await tell({ patientAllergy: '青霉素过敏' })
  const id = await orderId()
  // Each row reads first and orders afterwards, as the title of the test demands. The const
  // assertion keeps the rows as tuples; otherwise page, way and id would merge into one union type
  // and the calls wouldn't compile.
  for (const [who, page, way, about] of [
    ['her doctor', doctor, inConsultation, id],
    ['his assistant', assistant, inConsultation, id],
    ['her doctor, outside of it', doctor, alone, '2001'],
    ['his assistant, outside of it', assistant, alone, '2001'],
    ['who treated her once', former, alone, '2002'],
    ['her assistant', assistant, alone, '2002'],
  ] as const) {
    await way.read(page, about)
    await reads(page, who)
    await way.order(page, about)
  }
  await look(former, 'former')
  // These three call the server directly, without a page that could hold them back, so the refusal
  // has to come from there. The wording depends on which check strikes first, hence the
  // alternatives.
  for (const page of [colleague, stranger, patient]) {
    await expect(inConsultation.order(page, id)).rejects.toThrow(/无权|不存在/)
    for (const doctorId of ['2001', '2005']) await expect(alone.order(page, doctorId)).rejects.toThrow(/无权|权限|请先选择就诊人/)
  }

  // Her pharmacist sells it at once, and she tells only then that it is for her.
  const drug = { dimDrugId: AMOXICILLIN, drugNum: 1, sellPrice: 20, shopId: 's1' }
  const offer = {
    receiveUserName: HER.userName,
    receivePhone: accounts.patient,
    shopId: 's1',
    postage: 0,
    deliveryType: 'SELF_RAISE',
    payMethod: 'OFFLINE_PAYMENT',
    dtlList: [drug],
  }
  await ask(pharmacist, daikexiadan, { cloudUserId: '1001', ...offer } as never)
  // Takes the first order that waits for payment as the one just made, so no other unpaid one may
  // stand before it.
  const reserveOrderId = (await ask(patient, queryOrderListOfUser, { current: 1, size: 1, dealState: 'WAIT_PAY' })).records![0].id
  await ask(pharmacist, updateReserveOrderPayState, { id: reserveOrderId, payState: 'FINISH_PAYMENT' })
  await openPage(pharmacist, `pages/online-shop/doctor/demand/orderDetail?reserveId=${reserveOrderId}`)
  await seen(pharmacist).getByText('待完善用药信息').waitFor()
  const taker = { username: HER.userName, idCard: HER.idCard, contactPhone: accounts.patient, diagnosis: '急性咽炎' }
  // Sent from her phone while the pharmacist's page is already open. The allergy has to appear
  // there without the page being opened again.
  await ask(patient, makeUpOrderPrescription, { ...unread, reserveOrderId, ...taker, cloudImgAttachmentROList: [] })
  await reads(pharmacist, 'who sold it')
  await look(pharmacist, 'sold')
  expect(await outside()).toMatch(/阿莫西林.*用药人王秀兰.*青霉素过敏.*发货/)
})

test('nothing is ordered for somebody of whom nothing could be read', async () => {
  // Fills in the whole form and taps '完成', but doesn't say what comes of it. The caller checks
  // that, because the same steps are meant to fail in two different ways.
  const order = async () => {
    await openTool('check')
    await arrivesAt(doctor, '开检查')
    await seen(doctor).getByText('项目：').click()
    await seen(doctor).getByRole('radio', { name: 'CT' }).click()
    await doctor.goBack()
    await seen(doctor).getByText('CT').waitFor()
    await tap(doctor, '完成')
  }
  const says = (text: string) => doctor.getByRole('status').filter({ hasText: text }).waitFor()
  await doctor.route(/queryKnownHealth/, route => route.abort())
  await order()
  await says('未能读取患者的健康信息，请重试')
  await doctor.unroute(/queryKnownHealth/)
  // The form is still filled in. Once the list has been read through its own retry button, a
  // second tap on '完成' sends the same order.
  await list(doctor).getByRole('button', { name: '未能读取患者的健康信息，点此重试' }).click()
  await knows(doctor, '青霉素过敏', '头孢过敏')
  await tap(doctor, '完成')
  await says('操作成功')
  // Nor where it isn't known yet who the patient is.
  await doctor.route(/getOrderInfo/, route => route.abort())
  await order()
  await says('正在读取患者的健康信息，请稍候')
  await doctor.unroute(/getOrderInfo/)
  await expectErrors(/net::ERR/)
})

test('a shop that means the son takes nothing from his mother, and he keeps what was told before he had a number', async () => {
  const SON = { userName: '王小明', idCard: '320101201409160032' }
  await openPage(doctor, 'pages/doctorIM/drugRedmind/prescribeDrugs?doctorId=2001')
  await arrivesAt(doctor, '开药')
  await seen(doctor).getByText('就诊人').click()
  await seen(doctor).getByText(SON.userName).first().click()
  await list(doctor).getByText('未填写').waitFor()
  // Read before he has a card number and kept for later: the last step sends this very record
  // again with the number added.
  const own = await ask(patient, getUserPatientInfo, { id: 'up2' })
  await ask(patient, addOrEditUserPatient, { ...own, patientAllergy: '花生过敏' })
  await knows(doctor, '花生过敏')

  await openPage(shop, 'pages/remotePresc/addPatient?type=doctor')
  await seen(shop).getByPlaceholder('姓名').fill(SON.userName)
  await seen(shop).getByPlaceholder('手机号').fill(accounts.patient)
  // The son's name with his mother's card number. The shop is asked to correct it, so nothing told
  // about him can end up with her.
  await seen(shop).getByPlaceholder('身份证号').fill(HER.idCard)
  await tap(shop, '下一步')
  await shop.getByRole('dialog', { name: '该身份证号已登记为王秀兰，不是王小明' }).getByRole('button', { name: '返回修改' }).click()
  // Whether the shop or the doctor calls the request off, its '无' must not wipe out what she has
  // told herself. The list and her own record are both checked for that.
  for (const end of ['shop', 'doctor']) {
    const id = await ask(shop, txAddDoctorPrescApp, { ...request, patientAllergy: '无' })
    if (end === 'shop') await ask(shop, shopCancelInterrogation, { id, userId: id })
    else await ask(doctor, doctorCancelInterrogation, { id })
    expect(await ask(shop, queryKnownHealth, HER)).toContainEqual({ question: 'allergies', has: '1', words: '青霉素过敏' })
  }
  expect((await ask(patient, getUserPatientInfo, { id: 'up1' })).patientAllergy).toBe('青霉素过敏')

  // What the shop is told of him under his number reaches the doctor as soon as his mother knows it, too.
  await ask(shop, txAddDoctorPrescApp, { ...request, patientId: '', patientName: SON.userName, patientIdcard: SON.idCard, patientAllergy: '虾过敏' })
  // Until now the shop's '虾过敏' hung on a card number that his record didn't have. Adding it joins
  // the two, and the page the doctor opened at the start shows both allergies.
  await ask(patient, addOrEditUserPatient, { ...own, patientAllergy: '花生过敏', idCard: SON.idCard })
  await knows(doctor, '花生过敏', '虾过敏')
})

test('what she tells while her doctor looks for drugs, or is about to sign, is read before it counts', async () => {
  await ask(shop, txAddDoctorPrescApp, request)
  await takePatient()
  await knows(doctor, '青霉素过敏', '头孢过敏')
  await seen(doctor).getByText('添加药品').click()
  await arrivesAt(doctor, '选择药品')
  await tell({ patientAllergy: '青霉素过敏，磺胺过敏' })
  // The list that is read again on the way back comes late.
  const release = await holdAnswer(doctor, /queryKnownHealth/)
  await doctor.goBack()
  await arrivesAt(doctor, '视频接诊')
  const isNews = () => doctor.getByRole('status').filter({ hasText: '患者的健康信息有更新，请查看后再提交' }).waitFor()
  await tap(doctor, '提交处方')
  await isNews()
  // The tap above was refused although the new list hadn't arrived yet. After its release the page
  // must show the new words and not stay with the old ones.
  release()
  await knows(doctor, '青霉素过敏，磺胺过敏', '头孢过敏')

  await prescribe(async () => {
    await tell({ patientAllergy: '花粉过敏' })
    await knows(doctor, '花粉过敏', '头孢过敏')
  })
  // The doctor had already confirmed the signature, yet the news that came behind the question
  // stops the submission once more.
  await isNews()
  // Whoever had the drugs before them would tap again without having read it.
  const isInSight = (fact: Element) => {
    // Asks the browser what lies one pixel inside the corner of the line. If something covers it,
    // that is found instead; if it is off the screen, nothing is found. Both give false, so being
    // on the page isn't enough.
    const { left, top } = fact.getBoundingClientRect()
    return fact.contains(document.elementFromPoint(left + 1, top + 1))
  }
  await expect.poll(() => list(doctor).getByText('花粉过敏').evaluate(isInSight)).toBe(true)

  // Nor does anybody go on to the drugs before the question has come: it would stand above them.
  const readLate = await holdAnswer(doctor, /queryKnownHealth/)
  await tap(doctor, '提交处方')
  // A trial click checks that the button could be tapped without tapping it. Running into the
  // timeout is the proof that the page is blocked while the list is still on its way.
  await expect(seen(doctor).getByText('添加药品').click({ trial: true, timeout: 1000 })).rejects.toThrow('Timeout')
  readLate()
  await answer(doctor, '取消')
  await endTalk()
  // Puts back the allergy that the next test starts from.
  await tell({ patientAllergy: '青霉素过敏' })
})

test('where the server has no list, everybody reads what the record at hand says', async () => {
  // An answer of 404 is treated differently from a broken connection: the pages fall back on the
  // record they hold instead of refusing to order. The route stays in place to the end of the
  // test.
  await doctor.route(/queryKnownHealth/, route => route.fulfill({ status: 404 }))
  const reads = (words: string) => seen(doctor).getByText(words).first().waitFor()
  await openTool('drugRedmind')
  await reads('过敏史：青霉素过敏')
  await openPage(doctor, 'pages/doctorIM/drugRedmind/prescribeDrugs?doctorId=2001')
  await arrivesAt(doctor, '开药')
  await seen(doctor).getByText('就诊人').click()
  await seen(doctor).getByText(HER.userName).first().click()
  await reads('过敏史：青霉素过敏')
  // The complaint is about the missing diagnosis, not about health information, so the absent list
  // doesn't hold the doctor back.
  await tap(doctor, '提交')
  await doctor.getByRole('status').filter({ hasText: '请先填写诊断' }).waitFor()
  // This request does carry an allergy, since the words given to the shop are all that the desk
  // can show without the list.
  await ask(shop, txAddDoctorPrescApp, { ...request, patientAllergy: '头孢过敏' })
  await takePatient()
  await reads('头孢过敏')
  await prescribe()
  await reads('等待药师审方')
  await expectErrors(/404/)
})
