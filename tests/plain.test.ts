/*
 * Walks through consulting, buying again, treating as an assistant and selling, with two or more
 * phones that see each other's actions through the server. What one side does is awaited on the
 * other before the story goes on, so the order of the steps carries the test. PLAIN is set after
 * the imports have been evaluated, so it reaches code that reads it later, not code that reads it
 * while being loaded.
 */
import { test } from 'vitest'
import { answer, arrivesAt, hears, openPage, phoneOf, seen, tap, write } from './app'
// The road at the counter goes here, too, with its phones and its server.
import './road.test'

// The main roads on a server that knows nothing of what the app asks beside the chain's own addresses and fields; see agreed.ts.

process.env.PLAIN = '1'

test('a patient consults a doctor, who treats them and ends it', async () => {
  const [patient, doctor] = [await phoneOf('patient'), await phoneOf('doctor')]
  await openPage(patient, 'pages/patientIM/IM/apply/index?doctorId=2001&doctorSrvId=svc-2001-2')
  await seen(patient).getByLabel('病情描述').fill('近一周头晕')
  await tap(patient, '提交')
  await tap(patient, '立即支付')
  await patient.getByRole('button', { name: '支付', exact: true }).click()
  await tap(patient, /去咨询/)
  await arrivesAt(patient, '陈志远')
  // Written before the doctor has accepted. The doctor must find this message on entering the
  // chat.
  await write(patient, '早上最明显')

  await seen(doctor).getByText('暂无消息').waitFor()
  await tap(doctor, /咨询订单/)
  // Panels of other tabs stay in the document but are inert. Leaving them out keeps the search on
  // the tab in front, and the patient's name picks the right card.
  await seen(doctor).locator('[role=tabpanel]:not([inert]) article', { hasText: '王秀兰' }).getByRole('button', { name: '立即接诊' }).click()
  await hears(doctor, '早上最明显')
  await write(doctor, '先量血压')
  await hears(patient, '先量血压')

  await tap(doctor, '病历')
  await seen(doctor).getByLabel('诊断').fill('高血压')
  await tap(doctor, '完成')
  await hears(patient, '医生填写了王秀兰的病历')
  await tap(doctor, '用药建议')
  // The advice has a diagnosis of its own, apart from the one in the record above.
  await seen(doctor).getByLabel('诊断').fill('伴高血压')
  await seen(doctor).getByRole('list', { name: '常用建议' }).getByRole('button').first().click()
  await seen(doctor).getByText('¥102.40').waitFor()
  await tap(doctor, '完成')
  // The price the doctor saw must also arrive in the patient's chat, so it is looked for in the
  // log and not elsewhere on the page.
  await seen(patient).getByRole('log').getByText('¥102.40').waitFor()
  await tap(doctor, '结束问诊')
  await answer(doctor, '结束服务')
  for (const page of [doctor, patient]) await hears(page, '问诊已结束')
})

test('a patient asks for drugs again, and buys in the chat what the doctor confirms there', async () => {
  const [patient, doctor] = [await phoneOf('patient'), await phoneOf('doctor')]
  await openPage(patient, 'pages/patientIM/drugRemind/remindhistory?doctorId=2001')
  await tap(patient, '再次购买')
  await arrivesAt(patient, '陈志远')
  // This text later tells that the doctor has opened the very conversation which the repeated
  // purchase began.
  await write(patient, '快吃完了')
  await tap(doctor, /咨询订单/)
  await seen(doctor).getByRole('tab', { name: '接诊中' }).click()
  await seen(doctor).locator('[role=tabpanel]:not([inert]) article', { hasText: '医生确认后开具' }).getByRole('button', { name: '继续服务' }).click()
  await hears(doctor, '快吃完了')
  await tap(doctor, '确认')
  await hears(patient, '医生已确认续方')
  // The chat may hold several cards with this button; the last one is the newest.
  await seen(patient).getByRole('button', { name: '查看详情' }).last().click()
  await tap(patient, '预约药品')
  await tap(patient, /配送方式/)
  await patient.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await tap(patient, '提交预约单')
  await patient.getByRole('button', { name: '支付', exact: true }).click()
  await seen(patient).getByText('支付成功').waitFor()
})

test('an assistant treats a patient in the doctor’s place, and begins a session after it', async () => {
  const [patient, assistant] = [await phoneOf('newcomer'), await phoneOf('assistant')]
  await openPage(patient, 'pages/patientIM/presc/index')
  await tap(patient, '咨询医生')
  await write(patient, '在吗')
  await tap(assistant, /咨询订单/)
  await tap(assistant, '立即接诊')
  await hears(assistant, '在吗')
  await write(assistant, '您好')
  await hears(patient, '您好')
  await tap(assistant, '结束问诊')
  await answer(assistant, '结束服务')
  // The end must show on both phones before the assistant begins anew.
  for (const page of [assistant, patient]) await seen(page).getByText('本次会话已结束').waitFor()
  await tap(assistant, '重新发起会话')
  await answer(assistant)
  // The field for messages is there again, so the new session can be written in.
  await seen(assistant).getByRole('textbox', { name: '消息' }).waitFor()
})

test('a customer buys a drug, whose pharmacist finds the order, and a representative reads what was sold', async () => {
  const customer = await phoneOf('patient')
  await openPage(customer, 'pages/online-shop/patient/order/index?id=g16')
  await tap(customer, '立即支付')
  await customer.getByRole('button', { name: '支付', exact: true }).click()
  // Limited to the order's status, as the same words could stand elsewhere on the page.
  await seen(customer).getByRole('region', { name: '订单状态' }).getByText('待发货').waitFor()

  const pharmacist = await phoneOf('pharmacist')
  await tap(pharmacist, '订单管理')
  // Tied to the entry with the drug's name, so another order that waits for delivery can't satisfy
  // it.
  await seen(pharmacist).locator('article', { hasText: '布洛芬缓释胶囊' }).getByText('待发货').waitFor()

  const seller = await phoneOf('seller')
  // The button's name must hold the drug and, after it, the figure for yesterday's sales.
  await tap(seller, /达格列净片.*昨日销售/)
  await arrivesAt(seller, '销售管理')
  await seen(seller).locator('.front').getByText('达格列净片').waitFor()
})
