/*
 * Checks that whatever is shown, asked or kept as a draft belongs to the right person, drug or
 * request, where one user acts for several. The tests bring up two subjects side by side, switch
 * between them or end one from elsewhere through `ask`, and then look at what the page says.
 * Checks that a text is absent come after a wait for something that proves the page has loaded,
 * since an empty page would pass them too.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addIhospSvcOrder, beginOrderSvc, finishOrder, queryPatientIhospOrderNotFinish, type ServiceOrder } from '@/features/consultations/api'
import { getCommunicationById, txAddDoctorPrescApp, type NewTask } from '@/features/counter/api'
import { refusedOrderBySender } from '@/features/delivery/api'
import { duties } from '@/store/diagnoseDoctor'
import { answer, arrivesAt, ask, expectErrors, loseAnswer, openPage, phoneOf, seen, tap, useApp } from './app'

useApp()

/**
 * The keys are the patient ids that orders are filed with, and the names are what pages must show;
 * in the first test each name is also the forbidden one for the other person.
 */
const family = { up1: '王秀兰', up2: '王小明' }
/**
 * `Object.keys` is typed as plain strings; the cast lets each key index `family` and be passed to
 * `order`.
 */
const persons = Object.keys(family) as (keyof typeof family)[]

/**
 * Files an order through the API in the patient's name. Only the fields needed here are given,
 * hence the cast.
 */
const order = (patient: Page, userPatientId: keyof typeof family, doctorSrvId: string) =>
  ask(patient, addIhospSvcOrder, { doctorSrvId, doctorUserId: '2001', userPatientId, patientSaid: '最近总是口渴' } as ServiceOrder)

/** The words of a page, without its title: a talk is called by its user. */
const textOf = (page: Page) => seen(page).locator('.page-body').innerText()

test('each page that acts for a mother or her son names the one, and not the other', async () => {
  const [patient, doctor] = [await phoneOf('patient'), await phoneOf('doctor')]
  for (const person of persons) {
    // Two orders for each person, because the pages need different states: the first is left
    // unpaid for the payment page, the second is begun by the doctor for the pages about
    // treatment.
    const unpaid = await order(patient, person, 'svc-2001-2')
    const { orderId } = await order(patient, person, 'svc-2001-4')
    await ask(doctor, beginOrderSvc, { orderId })
    const pages: [Page, string][] = [
      [patient, `pages/patientIM/pay/index?orderId=${unpaid.orderId}`],
      [patient, `pages/patientIM/presc/detail?id=${orderId}`],
      [patient, `pages/patientIM/file/add?orderId=${orderId}`],
      [doctor, `pages/doctorIM/main/detail?id=${orderId}`],
      [doctor, `pages/doctorIM/jiezhen/writingRecords?orderId=${orderId}`],
      [doctor, `pages/doctorIM/jiezhen/check?orderId=${orderId}`],
      [doctor, `pages/doctorIM/jiezhen/test?orderId=${orderId}`],
      [doctor, `pages/doctorIM/jiezhen/drugRedmind?orderId=${orderId}&doctorId=2001`],
    ]
    const other = family[person === 'up1' ? 'up2' : 'up1']
    for (const [page, address] of pages) {
      await openPage(page, address)
      // The right name is awaited first; the other order of checks would let a page pass that
      // hasn't shown anything yet. The address is given as the message, to tell which page of the
      // loop failed.
      await expect.poll(() => textOf(page), { message: address }).toContain(family[person])
      expect(await textOf(page), address).not.toContain(other)
    }
  }
})

test('whoever ends something reads whose it is, and an assistant of two doctors for whom', async () => {
  const assistant = await phoneOf('assistant')
  await openPage(assistant, 'pages/doctorIM/main/index')
  await seen(assistant).getByRole('tab', { name: '接诊中' }).click()
  // Panels of tabs that aren't open stay in the document but are inert, so they are left out;
  // otherwise the first match could be a card nobody can tap.
  const mother = seen(assistant).locator('[role=tabpanel]:not([inert]) article', { hasText: '王秀兰' }).first()
  await mother.getByText('医生：陈志远').waitFor()
  await mother.getByRole('button', { name: '结束服务' }).click()
  await assistant
    .getByRole('alertdialog')
    .getByText(/王秀兰　\S+/)
    .waitFor()
  // Declining keeps the consultation going; only the wording of the question is under test.
  await answer(assistant, '继续服务')

  await openPage(assistant, 'pages/doctorIM/message/ass/editor?id=2001')
  await seen(assistant).getByText('为陈志远医生操作').waitFor()
  await seen(assistant).getByPlaceholder('请输入').fill('请按时复诊')
  await tap(assistant, /^发送到/)
  await seen(assistant).getByText('所有患者', { exact: true }).click()
  await tap(assistant, '完成')
  await tap(assistant, '发送消息')
  // The question has to open with the doctor's name and give a number of recipients that doesn't
  // start with zero, so an empty address book would fail. It is then answered with 再看看 rather than
  // with consent.
  await assistant
    .getByRole('alertdialog')
    .getByText(/^以陈志远医生的名义消息将发送给通讯录中的所有患者（[1-9]\d*位）/)
    .waitFor()
  await answer(assistant, '再看看')

  // To the doctor she writes in her own name.
  await openPage(assistant, 'pages/doctorIM/ass/myDoctor')
  await tap(assistant, /^陈志远/)
  await seen(assistant).getByRole('textbox', { name: '消息' }).fill('有患者在等您')
  await tap(assistant, '发送')
  await seen(assistant).getByRole('log').getByText('有患者在等您').waitFor()
  // Looked for only after her message stands in the log, so the page is complete and the missing
  // line isn't just late.
  expect(await seen(assistant).getByText('为陈志远医生操作').count()).toBe(0)
})

test('no request for one patient ends the consultation of another unasked', async () => {
  const [shop, doctor] = [await phoneOf('shop'), await phoneOf('doctor')]
  // The doctor goes on duty before the clerk's request for a video consultation is filed.
  await ask(doctor, duties.doctor.goOn, { id: '2001', appId: 'APP' })
  const request = { clearFlag: '1', doctorId: '2001', shopId: 's1', patientId: 'cp1', patientName: '张桂芳', wantDrugList: [{ drugId: 'g01', drugNum: 1 }] }
  const id = await ask(shop, txAddDoctorPrescApp, request as NewTask)
  // Reads the state from the server, not from the page, so it tells whether the first request was
  // really touched.
  const stateOf = async () => (await ask(shop, getCommunicationById, { id })).connectState
  await openPage(shop, `pages/remotePresc/txVideo/doctor?taskId=${id}`)
  await seen(shop).getByText('正在等待医生接诊').waitFor()

  await openPage(shop, 'pages/remotePresc/presc/thirdPresc')
  await tap(shop, '发起审方')
  await shop.getByText('张桂芳的问诊还未结束').waitFor()
  // Agreed for a request that came to nothing, it isn't for the next one: somebody else may wait by then.
  await shop.route(/submitPrescPharmacistAuthApp/, route => route.fulfill({ json: { resultCode: 1, resultMessage: '系统维护中' } }), { times: 1 })
  await answer(shop, '改用本次审方')
  await shop.getByText('系统维护中').waitFor()
  await tap(shop, '发起审方')
  await shop.getByText('张桂芳的问诊还未结束').waitFor()
  await answer(shop, '保留原问诊')
  await openPage(shop, 'pages/remotePresc/presc/recordPresc')
  await seen(shop)
    .getByRole('button', { name: /^王秀兰/ })
    .first()
    .click()
  await tap(shop, '一键复诊')
  await shop.getByText('张桂芳的问诊还未结束').waitFor()
  // Two attempts have raised the question so far and neither has gone through: one failed and one
  // was declined. The third question is still open, so the first request must still be waiting.
  expect(await stateOf()).toBe('WAIT_CONNECT')
  // Whose request got no answer isn't asked about that one when it is sent again.
  await loseAnswer(shop, /addDoctorPrescByPrescId/)
  await answer(shop, '改用本次问诊')
  await shop.getByText('您已发起新的请求，该问诊已取消').waitFor()
  await answer(shop)
  // The lost answer leaves a network error in the browser, which is declared here as expected.
  await expectErrors(/ERR_FAILED/)
  // This time no question may come up: the repeated request leads straight to waiting, and the old
  // one is found cancelled.
  await tap(shop, '一键复诊')
  await seen(shop).getByText('正在等待医生接诊').waitFor()
  expect(await stateOf()).toBe('REQUEST_CANCEL')
})

test('drugs that a doctor has given up stay away, about whomever they were', async () => {
  const doctor = await phoneOf('doctor')
  await openPage(doctor, 'pages/doctorIM/drugRedmind/index')
  // Picks one drug and waits until it is listed on the page again, so the next step can't overtake
  // the choice.
  const add = async (drug: string) => {
    await tap(doctor, '请添加药品')
    await tap(doctor, `增加${drug}数量`)
    await tap(doctor, '完成')
    await seen(doctor).getByText(drug).first().waitFor()
  }
  await tap(doctor, '去开药：王秀兰')
  await add('二甲双胍片')
  await tap(doctor, /^就诊人/)
  await tap(doctor, /^刘德海/)
  await seen(doctor).getByText('刘德海 男').waitFor()
  await add('氨氯地平片')
  // One question about giving up covers the drafts of both patients, although only the second is
  // on the page at that moment.
  await tap(doctor, '返回')
  await answer(doctor, '放弃')
  await arrivesAt(doctor, '用药建议')
  await tap(doctor, '去开药：王秀兰')
  // Submitting is only a way to get a sure sign that the form is ready: its complaint about the
  // missing diagnosis appears before the drugs are looked for.
  await tap(doctor, '提交')
  await doctor.getByText('请先填写诊断').waitFor()
  expect(await textOf(doctor)).not.toContain('二甲双胍片')
})

test('what is being written about something ends with it, wherever that happens: nobody is asked about words that can’t go out any more', async () => {
  // Signing out names the kinds of unsent text in its question, which makes it a probe for drafts.
  // It is always cancelled and the page left again, so the user stays signed in and what was open
  // before is back.
  const signOutAsks = async (page: Page) => {
    await openPage(page, 'pages/me/set')
    await tap(page, '退出登录')
    const question = await page.getByRole('alertdialog').innerText()
    await answer(page, '取消')
    await page.goBack()
    return question
  }

  const doctor = await phoneOf('doctor')
  const running = (await ask(doctor, queryPatientIhospOrderNotFinish, { buyerUserId: '1001', doctorId: '2001', pageNo: 1, pageSize: 9 }))!
  // The same user has consultations for mother and son, so the right one is picked by the
  // patient's name.
  const son = running.find(({ userName }) => userName === family.up2)!
  await openPage(doctor, `pages/doctorIM/main/detail?id=${son.id}`)
  await tap(doctor, '继续服务')
  await seen(doctor).getByRole('textbox', { name: '消息' }).fill('每次5.1单位')
  expect(await signOutAsks(doctor)).toContain('尚未提交的消息')
  await tap(doctor, '检查')
  await seen(doctor).getByLabel('备注').fill('空腹')
  await doctor.goBack()
  // Leaving the form doesn't drop what was typed in it: the question now lists the message and the
  // examination together.
  expect(await signOutAsks(doctor)).toContain('尚未提交的消息、检查单')
  // Ended through the API and not on the page, which has to notice by itself; with the
  // consultation both drafts lose their purpose.
  await ask(doctor, finishOrder, { orderMstId: son.id })
  await seen(doctor).getByText('请选择要沟通的咨询').waitFor()
  expect(await signOutAsks(doctor)).not.toContain('尚未提交')

  const clerk = await phoneOf('shop')
  await tap(clerk, '我的配送')
  await seen(clerk).getByRole('tab', { name: '待收货' }).click()
  await seen(clerk).getByRole('article').filter({ hasText: '李建国' }).first().getByRole('button').click()
  // For whom the drugs are is known at the door, and what they can't bear with it.
  await seen(clerk).getByLabel('患者身份证号').fill('11010119680412002x')
  await seen(clerk).getByRole('region', { name: '已知健康信息' }).getByText('青霉素过敏').waitFor()
  expect(await signOutAsks(clerk)).toContain('尚未提交的配送单')
  // Refuses the very delivery that is open on the clerk's page, again past that page, so its draft
  // has to vanish without a tap.
  await ask(clerk, refusedOrderBySender, { orderId: 'PS20261002', refusedRemarks: '青霉素过敏', refusedTime: '2027-01-03 10:00', temperature: '' })
  await seen(clerk).getByText('已关闭').waitFor()
  expect(await signOutAsks(clerk)).not.toContain('尚未提交')
})

test('the dose of a plan is that of its drug and its person, and waits while another one is chosen', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/drug-remind/add')
  const dose = seen(page).getByLabel('用药剂量')
  // Exchanges one part of the plan: `from` is the entry as it reads now, either the invitation to
  // add or the present choice, and `to` is picked from the list it opens.
  const choose = async (from: string | RegExp, to: RegExp) => {
    await tap(page, from)
    await tap(page, to)
    await arrivesAt(page, '添加用药计划')
  }
  await choose('添加药品', /二甲双胍片/)
  await dose.fill('2')
  await choose('添加家人', /王秀兰/)
  // The dose was typed before anybody was chosen, so the first person takes it over. From then on
  // it is kept for the pair of drug and person: 2 belongs to 二甲双胍片 with 王秀兰.
  expect(await dose.inputValue()).toBe('2')
  await choose(/王秀兰/, /钱福生/)
  expect(await dose.inputValue()).toBe('')
  await dose.fill('1')
  await choose(/二甲双胍片/, /阿卡波糖片/)
  expect(await dose.inputValue()).toBe('')
  // Both parts are changed back one at a time, passing through a pair that never had a dose. The 2
  // must return at the end, not the 1 typed for 钱福生.
  await choose(/钱福生/, /王秀兰/)
  await choose(/阿卡波糖片/, /二甲双胍片/)
  expect(await dose.inputValue()).toBe('2')
})
