/*
 * Plays video consultations between a shop's page and a doctor's page, and checks what both
 * screens show as well as the state that the server keeps. The two pages are opened once and
 * shared, so a test has to close its own call and leave the first doctor on duty, or the next
 * request() gets stuck. A test usually goes from request() to accept(), or to
 * beginInterrogationByTask sent with ask, then through expectPicture to an ending, and reads
 * stateOf() last. Lost answers, refusals and races are staged with routes on a page, which have to
 * be in place before the step that they disturb.
 */
import type { Page, Route } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import {
  changeCommunicationDoctor,
  getCommunicationById,
  getPrescRep,
  getTxSig,
  shopCancelInterrogation,
  shopCancelInterrogationConnected,
  txAddDoctorPrescApp,
  txAddDoctorRegisterApp,
} from '@/features/counter/api'
import {
  beginInterrogationByTask,
  doctorCancelInterrogation,
  doctorSubmitRegister,
  getPharmacistTaskIdForId,
  pharmacistSubmitForDoctorReduce,
  sendMessage,
} from '@/features/desk/api'
import { duties, getUserOnlineStatus } from '@/store/diagnoseDoctor'
import { accounts, answer, arrivesAt, ask, expectErrors, fetchHere, goOnDuty, loseAnswer, openPage, openPhone, phoneOf, seen, signIn, tap, useApp } from './app'
import { passPresc, prescribe } from './prescriptions'

// The video call between a shop and a doctor, each on a phone with a camera.

useApp()

/**
 * The keys match the names given to phoneOf, because calls made with ask name the user in their
 * payload: ids.clerk goes with phoneOf('clerk').
 */
const ids = { doctor: '2001', secondDoctor: '2005', clerk: '2004', pharmacist: '2101' }
/**
 * Both are set in beforeAll and live through the whole file, so a route, a notice or a faked clock
 * left on one of them is still there in the next test.
 */
let shop: Page
let doctor: Page

beforeAll(async () => {
  shop = await phoneOf('shop')
  doctor = await phoneOf('doctor')
  // Duty is taken up through the endpoint, without a click. Tests that end this doctor's duty take
  // it up again before they finish.
  await ask(doctor, duties.doctor.goOn, { id: ids.doctor, appId: 'APP' })
  await openPage(doctor, 'pages/mvrxDoctor/main')
})

/**
 * Requests carry the same patient name, so a count of 0 means that none of them is left in this
 * page's queue, and a click on the button needs exactly one match.
 */
const waits = (page: Page) => seen(page).getByRole('article').filter({ hasText: '张桂芳' })

/** The shop asks a doctor, or the registration clerk, for a patient, and waits. */
async function request(endpoint = txAddDoctorPrescApp, doctorId = ids.doctor) {
  // The request before it has left the doctor's queue.
  await expect.poll(() => waits(doctor).count()).toBe(0)
  // The returned id is the task under which the server keeps the consultation. It goes into the
  // page address below and later into stateOf() and the doctor's calls.
  const id = await ask(shop, endpoint, {
    clearFlag: '1',
    doctorId,
    shopId: 's1',
    patientId: 'cp1',
    patientUserId: '3001',
    shopUserId: '3001',
    patientName: '张桂芳',
    patientPhone: '13800000031',
    patientSaid: '头晕',
    diagnosisName: '高血压',
    wantDrugList: [{ drugId: 'g01', drugNum: 1 }],
    terminalType: 'APP',
    version: '6.012',
    patientCertificateType: '100001',
  })
  // The page depends on the endpoint: txAddDoctorPrescApp leads to txVideo/doctor, and
  // txAddDoctorRegisterApp, which the registration test passes, to txVideo/regDoctor.
  await openPage(shop, `pages/remotePresc/txVideo/${endpoint === txAddDoctorPrescApp ? 'doctor' : 'regDoctor'}?taskId=${id}`)
  // The text includes the number 0, so this also requires that nobody else is queued before the
  // patient. With another one waiting it would time out.
  await seen(shop).getByText('正在等待医生接诊，当前排队人数 0 人……').waitFor()
  return id
}

async function accept(page = doctor) {
  await waits(page).getByRole('button').click()
  await page.getByRole('region', { name: '视频问诊' }).waitFor()
}

/**
 * Asks the server and not the screen, so a test notices when the two disagree. It always goes
 * through the shop's page, even for states that the doctor brought about.
 */
const stateOf = async (id: string) => (await ask(shop, getCommunicationById, { id })).connectState

const otherSide = (page: Page) => page.getByRole('img', { name: '对方画面' }).locator('video')

/** New frames of the other side's picture arrive. */
async function expectPicture(page: Page) {
  // A frozen picture keeps its frame count, so a visible video element proves nothing. The first
  // poll lets the stream get going, the second needs growth: with 6 frames in the sample, a 7th
  // has to arrive. A reloaded page counts from zero again, which suits both polls.
  const frames = () => otherSide(page).evaluate((video: HTMLVideoElement) => video.getVideoPlaybackQuality().totalVideoFrames)
  await expect.poll(frames).toBeGreaterThan(5)
  const before = await frames()
  await expect.poll(frames).toBeGreaterThan(before)
}

test('both sides see each other, and a phone that reloads comes back into the call', async () => {
  const id = await request()
  await accept()
  await Promise.all([shop, doctor].map(expectPicture))
  // The shop may read that a doctor has accepted a moment before there is a room.
  const withoutRoom = async (route: Route) => {
    // route.fetch sends the request from the test process and not from the page, so the shop's
    // host name is exchanged for the loopback address.
    const reply = await (await route.fetch({ url: route.request().url().replace('shop.localhost', '127.0.0.1') })).json()
    // An undefined field is dropped when the reply is turned into JSON, so the shop gets a reply
    // that has no videoRoomId at all, while the rest stays as the server sent it.
    await route.fulfill({ json: { ...reply, data: { ...reply.data, videoRoomId: undefined } } })
  }
  // One altered reply is enough: the shop has to ask again, and the next answer comes through with
  // its room.
  await shop.route(`**${getCommunicationById.address}`, withoutRoom, { times: 1 })
  // Nor does it hear at first with which signature it may enter.
  await loseAnswer(shop, new RegExp(getTxSig.address))
  // The shop reloads first, so the prepared disturbances meet its return. After each reload both
  // pictures must move again, on the side that stayed as well.
  for (const page of [shop, doctor]) {
    await page.reload()
    await Promise.all([shop, doctor].map(expectPicture))
  }
  await expectErrors(/ERR_FAILED/)
  expect(await stateOf(id)).toBe('SUCCESS')

  // What the doctor has drafted of the prescription goes with the consultation.
  const isKept = () => doctor.evaluate(draft => JSON.stringify(localStorage).includes(draft), `presc ${id}`)
  expect(await isKept()).toBe(true)
  // Several buttons can carry this name during a call, and a click needs a single match, so the
  // last one is taken.
  await shop.getByRole('button', { name: '挂断' }).last().click()
  await shop.getByText('是否取消问诊').waitFor()
  await answer(shop, '取消问诊')
  await seen(doctor).getByText('待问诊').waitFor()
  expect(await stateOf(id)).toBe('CONNECTED_OFF')
  // Polled, because the doctor's queue may show before the draft is cleared from storage.
  await expect.poll(isKept).toBe(false)
  for (const page of [shop, doctor]) await expect.poll(() => page.getByRole('region', { name: '视频问诊' }).count()).toBe(0)
})

test('ten seconds without a network interrupt a call and don’t end it', async () => {
  const id = await request()
  await accept()
  await Promise.all([shop, doctor].map(expectPicture))
  // A handle keeps the stream object itself alive in the page. A plain evaluate would return a
  // serialised copy, with which identity can't be compared later.
  const former = await otherSide(doctor).evaluateHandle((video: HTMLVideoElement) => video.srcObject)
  await shop.context().setOffline(true)
  await doctor.getByText('对方连接中断').waitFor()
  await shop.getByText('网络状况不佳').waitFor()
  // Real time has to pass here, counted from when both sides have noticed the break, so the outage
  // lasts a little over ten seconds.
  await new Promise(resolve => setTimeout(resolve, 10_000))
  await shop.context().setOffline(false)
  for (const [page, news] of [
    [doctor, '对方连接中断'],
    [shop, '网络状况不佳'],
  ] as const)
    await page.getByText(news).waitFor({ state: 'detached' })
  await expectErrors(/ERR_INTERNET_DISCONNECTED/)
  // A new connection carries the pictures from here on.
  await expect.poll(() => otherSide(doctor).evaluate((video: HTMLVideoElement, stream) => video.srcObject !== stream, former)).toBe(true)
  await Promise.all([shop, doctor].map(expectPicture))
  expect(await stateOf(id)).toBe('SUCCESS')
  await ask(doctor, doctorCancelInterrogation, { id })
  // Closes the notice of the doctor's ending, which would otherwise stay on the shared page.
  await shop.getByRole('button', { name: '确定' }).click()
})

/** The shop hangs up; its word reaches the server after a step of the doctor's. */
async function hangUpAfter(step: () => Promise<unknown>, { address }: { address: string }, news: string | RegExp) {
  // The handler holds the shop's request back until the step is done and the shop has shown its
  // news. The server thus handles the doctor's step first, although the shop had already hung up.
  await shop.route(`**${address}`, async route => {
    await step()
    // The text may stand in several places, hence first(). Playwright ignores exact for a regular
    // expression, so such a pattern needs its own anchor, as /医生取消问诊$/ has.
    await shop.getByText(news, { exact: true }).first().waitFor()
    await route.continue()
  })
  await shop.getByRole('button', { name: '挂断' }).last().click()
  await answer(shop, '取消问诊')
  await seen(shop).getByText('挂断').waitFor({ state: 'detached' })
  // Comes after the shop has left the call, because the handler must be through with the held
  // request before it is removed.
  await shop.unrouteAll()
}

test('a doctor who accepts while the shop hangs up is told, and no call remains', async () => {
  const id = await request()
  await hangUpAfter(() => ask(doctor, beginInterrogationByTask, { id }), shopCancelInterrogation, '视频问诊')
  // The acceptance came first, so the late cancel ends a connected call. A request withdrawn
  // before anyone accepts ends as REQUEST_CANCEL, as a later test shows.
  expect(await stateOf(id)).toBe('CONNECTED_OFF')
  expect(await shop.getByRole('region', { name: '视频问诊' }).count()).toBe(0)
})

test('when both hang up at once the shop goes back once', async () => {
  // Two pages are laid below the call. One step back lands on 问诊记录, while a second step, one for
  // each hang-up, would go past it and fail the heading check at the end.
  await openPage(shop, 'pages/remotePresc/doctor')
  await openPage(shop, 'pages/remotePresc/presc/recordPresc')
  const id = await request()
  await ask(doctor, beginInterrogationByTask, { id })
  await shop.getByRole('region', { name: '视频问诊' }).waitFor()
  // The listener is set before the hang-up begins, or the response could pass unheard.
  const answered = shop.waitForResponse(`**${shopCancelInterrogationConnected.address}`)
  // Not awaited yet: the doctor's notice has to be confirmed while this helper is still waiting
  // for the call page to go.
  const left = hangUpAfter(() => ask(doctor, doctorCancelInterrogation, { id }), shopCancelInterrogationConnected, /医生取消问诊$/)
  await shop.getByText('医生取消问诊').waitFor()
  await answered
  await shop.getByRole('button', { name: '确定' }).click()
  await left
  expect(await seen(shop).getByRole('heading', { level: 1 }).textContent()).toBe('问诊记录')
})

test('the call ends on whichever side, and says why', async () => {
  const begin = async () => {
    const id = await request()
    await ask(doctor, beginInterrogationByTask, { id })
    await shop.getByRole('region', { name: '视频问诊' }).waitFor()
    return id
  }
  // Each row holds how the consultation starts, how it ends and what the shop then reads. The
  // first ends a running call, the second a request that is still waiting, and both leave
  // SERVICE_CANCEL on the server.
  const endings: [begin: () => Promise<string>, end: (id: string) => Promise<unknown>, text: string][] = [
    [begin, id => ask(doctor, doctorCancelInterrogation, { id }), '医生取消问诊'],
    [request, () => ask(doctor, duties.doctor.goOff, { id: ids.doctor }), '医生离线,请重新发起'],
  ]
  for (const [start, end, text] of endings) {
    // Needed in each round, since an ending may have taken the doctor off duty. The same call
    // after the loop does this for the tests that follow.
    await ask(doctor, duties.doctor.goOn, { id: ids.doctor, appId: 'APP' })
    const id = await start()
    await end(id)
    await shop.getByText(text).waitFor()
    await shop.getByRole('button', { name: '确定' }).click()
    await seen(shop).getByText('挂断').waitFor({ state: 'detached' })
    expect(await shop.getByRole('region', { name: '视频问诊' }).count()).toBe(0)
    expect(await stateOf(id)).toBe('SERVICE_CANCEL')
  }
  await ask(doctor, duties.doctor.goOn, { id: ids.doctor, appId: 'APP' })
})

test('a request that could not be taken back stays', async () => {
  const id = await request()
  const hangUp = async () => {
    await seen(shop).getByRole('button', { name: '挂断' }).click()
    await shop.getByText('确定要取消问诊吗?').waitFor()
    await answer(shop, '取消问诊')
  }
  // The refusal is made up in the browser and never reaches the server, so the request has to be
  // found there still in WAIT_CONNECT.
  await shop.route(`**${shopCancelInterrogation.address}`, route => route.fulfill({ json: { resultCode: 1, resultMessage: '服务器繁忙' } }))
  await hangUp()
  await shop.getByText('服务器繁忙').waitFor()
  await shop.unrouteAll()
  expect(await stateOf(id)).toBe('WAIT_CONNECT')
  // Going back must ask the same question as the button, and 继续等待 must keep the request alive, so
  // that it can be withdrawn properly afterwards.
  await shop.goBack()
  await shop.getByText('确定要取消问诊吗?').waitFor()
  await answer(shop, '继续等待')
  await hangUp()
  await seen(shop).getByText('挂断').waitFor({ state: 'detached' })
  expect(await stateOf(id)).toBe('REQUEST_CANCEL')
})

test('after a minute the shop may change the doctor', async () => {
  const other = await phoneOf('secondDoctor')
  await ask(other, duties.doctor.goOn, { id: ids.secondDoctor, appId: 'APP' })
  // The clock is replaced before the waiting page opens, so that the page's timers are set on it
  // and a minute can be skipped with fastForward.
  await shop.clock.install()
  const first = await request()
  await shop.clock.fastForward(60_000)
  await shop.getByText('医生还未接诊，是否继续？').waitFor()
  await shop.getByRole('button', { name: '切换医生' }).click()
  // Where the answer gets lost, the patient waits there already.
  await loseAnswer(shop, new RegExp(changeCommunicationDoctor.address))
  await shop.getByRole('button', { name: '问医生：马建平' }).click()
  await shop.getByText('切换成功').waitFor()
  await expectErrors(/ERR_FAILED/)
  expect(await stateOf(first)).toBe('REQUEST_CANCEL')

  // The change gives the patient a new task with the second doctor while the first one is
  // cancelled, so its id has to be read from that doctor's queue.
  const [task] = await ask(other, duties.doctor.queryWaiting, { id: ids.secondDoctor })
  // The question is raised once more and left unanswered. When the doctor accepts, it must go by
  // itself and not lie over the call.
  await shop.clock.fastForward(60_000)
  await shop.getByText('医生还未接诊，是否继续？').waitFor()
  await ask(other, beginInterrogationByTask, { id: task.id })
  await shop.getByRole('region', { name: '视频问诊' }).waitFor()
  expect(await shop.getByText('医生还未接诊，是否继续？').count()).toBe(0)
  await ask(other, doctorCancelInterrogation, { id: task.id })
  await shop.getByRole('button', { name: '确定' }).click()
})

test('a registered patient waits on for the outpatient doctor', async () => {
  const clerk = await phoneOf('clerk')
  await ask(clerk, duties.doctor.goOn, { id: ids.clerk, appId: 'APP' })
  const registration = await request(txAddDoctorRegisterApp, ids.clerk)
  await ask(clerk, beginInterrogationByTask, { id: registration })
  await shop.getByRole('region', { name: '视频问诊' }).waitFor()
  // The clerk names the outpatient doctor, which ends the clerk's call and puts the patient into
  // that doctor's queue. The shop makes no second request.
  await ask(clerk, doctorSubmitRegister, { doctorId: ids.doctor, taskId: registration })
  await shop.getByText('挂号成功，请等待门诊医生接诊').waitFor()
  await seen(shop).getByText('正在等待医生接诊').waitFor()
  expect(await shop.getByRole('region', { name: '视频问诊' }).count()).toBe(0)

  // A phone that missed the news still knows the former task alone.
  await openPage(shop, `pages/remotePresc/txVideo/regDoctor?taskId=${registration}`)
  await accept()
  await Promise.all([shop, doctor].map(expectPicture))
  // dispatchEvent fires the click without checking whether the button can be reached, so it works
  // even where the call's picture lies over it.
  await seen(doctor).getByRole('button', { name: '结束问诊' }).dispatchEvent('click')
  await answer(doctor, '结束问诊')
  await shop.getByText('医生取消问诊').waitFor()
  await shop.getByRole('button', { name: '确定' }).click()
})

test('the shop sees the draft, waits for the pharmacist, and rates the doctor', async () => {
  const pharmacist = await phoneOf('pharmacist')
  await ask(pharmacist, duties.pharmacist.goOn, { id: ids.pharmacist, appId: 'APP' })
  const id = await request()
  await ask(doctor, beginInterrogationByTask, { id })
  await shop.getByRole('region', { name: '视频问诊' }).waitFor()
  const draft = { diagnosisName: '高血压病2级', drugs: [{ drugName: '氨氯地平片', drugNum: 2, packageUnits: '盒' }] }
  // The draft travels as a JSON string, with the task's id in cid. Its drug is shown as name,
  // number and unit put together: 氨氯地平片, 2 and 盒 give 氨氯地平片×2盒.
  await ask(doctor, sendMessage, { toUserId: '3001', message: JSON.stringify({ cmd: '151', content: { cid: id, message: draft } }) })
  await shop.getByText('氨氯地平片×2盒').waitFor()

  const inReview = shop.getByText('药师正在审核处方')
  await prescribe(doctor, id)
  await inReview.waitFor()
  // A shop that doesn't learn of a verdict must not take the prescription for none, and end it with the call.
  const refuseVerdict = () => shop.route(`**${getPrescRep.address}`, route => route.fulfill({ json: { resultCode: 1, resultMessage: '服务器繁忙' } }))
  await refuseVerdict()
  // A reload makes the shop rebuild its view while the verdict can't be read, and it still has to
  // say that the pharmacist is checking.
  await shop.reload()
  await inReview.waitFor()
  await shop.unrouteAll()

  await ask(pharmacist, getPharmacistTaskIdForId, { id, userId: ids.pharmacist })
  // Status 0 goes with a refusal here, and the remark is what the shop reads as its reason. The
  // consultation stays open, so the doctor can prescribe again for the same id.
  await ask(pharmacist, pharmacistSubmitForDoctorReduce, { taskId: id, prescId: `p${id}`, pharmacistAuthStatus: 0, pharmacistAuthRemarks: '剂量过大' })
  await shop.getByText('药师审核未通过,未通过原因：剂量过大').waitFor()
  await shop.getByRole('button', { name: '确定' }).click()
  await inReview.waitFor({ state: 'detached' })
  await prescribe(doctor, id)
  await inReview.waitFor()

  // This time the verdict can't be read at the moment it is given: the shop must show the failure
  // and not claim success, and learn the result through 重新加载.
  await refuseVerdict()
  await passPresc(pharmacist, id)
  await seen(shop).getByText('服务器繁忙').waitFor()
  expect(await shop.getByText('开方成功').count()).toBe(0)
  await shop.unrouteAll()
  await seen(shop).getByRole('button', { name: '重新加载' }).click()
  await seen(shop).getByText('处方审核通过').waitFor()
  expect(await shop.getByRole('region', { name: '视频问诊' }).count()).toBe(0)
  await seen(shop).getByRole('radio', { name: '中评' }).click()
  await seen(shop).getByRole('button', { name: '完成' }).click()
  await shop.getByText('评价成功').waitFor()
  await arrivesAt(shop, '问诊记录')
})

test('a log-out ends the duty and its call, even when the desk’s own word for it is lost', async () => {
  const other = await phoneOf('secondDoctor')
  // The test about changing the doctor left this one on duty, so that duty is ended and the page
  // reloaded before goOnDuty starts afresh.
  await ask(other, duties.doctor.goOff, { id: ids.secondDoctor })
  await other.reload()
  await goOnDuty(other, 'doctor')
  await seen(other).getByText('在线', { exact: true }).waitFor()
  await request(txAddDoctorPrescApp, ids.secondDoctor)
  await accept(other)
  await other.getByRole('button', { name: '缩小' }).click()

  // With the desk's own call cut off, the end of the duty can come only from the log-out, and the
  // shop's news below shows that it did.
  await other.route(`**${duties.doctor.goOff.address}`, route => route.abort())
  await openPage(other, 'pages/me/set')
  await seen(other).getByRole('button', { name: '退出登录' }).click()
  await answer(other, '退出登录')
  await seen(other).getByText('账号密码登录').waitFor()
  expect(await other.getByRole('region', { name: '视频问诊' }).count()).toBe(0)
  await expectErrors(/ERR_FAILED/)
  await shop.getByText('医生取消问诊').waitFor()
  await answer(shop)
  await seen(shop).getByText('挂断').waitFor({ state: 'detached' })
})

test('a duty goes over to the phone on which the doctor takes it up, and a log-out there ends it, but no call of another phone', async () => {
  const id = await request()
  await accept()
  await doctor.getByRole('button', { name: '缩小' }).click()
  const tablet = await openPhone('tablet')
  // It last heard of the doctor before they went on duty on the phone.
  await tablet.route(`**${getUserOnlineStatus.address}`, route => route.fulfill({ json: { resultCode: 0, data: { onlineStatusDb: '0' } } }))
  await signIn(tablet, accounts.doctor)
  await openPage(tablet, 'pages/mvrxDoctor/main')
  await seen(tablet).getByRole('button', { name: '点击上线接诊' }).waitFor()
  await tablet.unroute(`**${getUserOnlineStatus.address}`)
  // The wait for the response starts together with the tap, so a fast answer isn't missed, and the
  // route with the made-up status is gone by then.
  await Promise.all([tablet.waitForResponse(`**${duties.doctor.goOn.address}`), tap(tablet, '点击上线接诊')])
  await seen(tablet).getByText('在线', { exact: true }).waitFor()
  await openPage(tablet, 'pages/me/set')
  await seen(tablet).getByRole('button', { name: '退出登录' }).click()
  await Promise.all([tablet.waitForResponse(`**${duties.doctor.goOff.address}`), answer(tablet, '退出登录')])
  // The server has answered the tablet's goOff by now, so moving pictures show that the call on
  // the first phone outlived it.
  await expectPicture(shop)
  await seen(doctor).getByRole('button', { name: '结束问诊' }).dispatchEvent('click')
  await answer(doctor, '结束问诊')
  // Once its call is over, the first phone shows 离线, because the duty had gone to the tablet and
  // ended there.
  await seen(doctor).getByText('离线', { exact: true }).waitFor()
  await shop.getByText('医生取消问诊').waitFor()
  await answer(shop)
  expect(await stateOf(id)).toBe('SERVICE_CANCEL')
  await ask(doctor, duties.doctor.goOn, { id: ids.doctor, appId: 'APP' })
})

test('a shop that goes on with its call on another phone leaves it on the first, which ends nothing', async () => {
  const id = await request()
  await accept()
  await expectPicture(shop)
  const tablet = await openPhone('counter')
  await signIn(tablet, accounts.shop)
  // The same task is opened on a second device, which takes the shop's place in the call. The
  // first must leave without cancelling, hence the SUCCESS below.
  await openPage(tablet, `pages/remotePresc/txVideo/doctor?taskId=${id}`)
  await Promise.all([tablet, doctor].map(expectPicture))
  await shop.getByText('问诊已在您的其他设备上继续').waitFor()
  await answer(shop)
  await seen(shop).getByText('挂断').waitFor({ state: 'detached' })
  expect(await stateOf(id)).toBe('SUCCESS')
  await tablet.getByRole('button', { name: '挂断' }).last().click()
  await answer(tablet, '取消问诊')
  await seen(doctor).getByText('待问诊').waitFor()
})

test('a doctor who ends the call isn’t told that the other side left', async () => {
  const ended = await request()
  await accept()
  await Promise.all([shop, doctor].map(expectPicture))
  // The watch starts before the call ends and runs alongside. Its timeout is turned into false, so
  // that the hoped-for silence of three seconds doesn't count as a failure.
  const told = doctor
    .getByText('用户离开房间')
    .waitFor({ timeout: 3000 })
    .then(
      () => true,
      () => false,
    )
  await seen(doctor).getByRole('button', { name: '结束问诊' }).dispatchEvent('click')
  await answer(doctor, '结束问诊')
  await shop.getByText('医生取消问诊').waitFor()
  await answer(shop)
  expect([await told, await stateOf(ended)]).toEqual([false, 'SERVICE_CANCEL'])
})

test('who ends a consultation is led back, also when the answer to it comes after the news and gets lost', async () => {
  await request()
  await accept()
  await doctor.route(
    `**${doctorCancelInterrogation.address}`,
    async route => {
      const heard = doctor.waitForResponse(`**${getCommunicationById.address}`)
      await fetchHere(route)
      await heard
      await route.abort()
    },
    { times: 1 },
  )
  await seen(doctor).getByRole('button', { name: '结束问诊' }).dispatchEvent('click')
  await answer(doctor, '结束问诊')
  await seen(doctor).getByText('今日开方数').waitFor()
  await expectErrors(/ERR_FAILED/)
  await answer(shop)
})

test('a phone without a camera still sees the other, who notices also during the review when it is gone for good', async () => {
  // The override lasts as long as the loaded document, so the shop mustn't be reloaded before the
  // call. void keeps the function from being returned to the test.
  await shop.evaluate(() => void (navigator.mediaDevices.getUserMedia = () => Promise.reject(new Error('no devices'))))
  const id = await request()
  await accept()
  await expectPicture(shop)
  // Without a camera on the shop's side, a still image takes the place of the video that
  // otherSide() looks for.
  await doctor.getByRole('img', { name: '对方画面' }).locator('img').waitFor()

  // The small window goes where the finger moves it, and grows at a tap.
  await doctor.getByRole('button', { name: '开方' }).click()
  const small = doctor.getByRole('region', { name: '视频问诊' })
  const before = (await small.boundingBox())!
  // The grip is 20 pixels inside the corner and keeps that distance. Let go at x 100 and 220 below
  // the former top, the window's corner lies at x 80 and 200 lower, with its width unchanged.
  await doctor.mouse.move(before.x + 20, before.y + 20)
  await doctor.mouse.down()
  await doctor.mouse.move(100, before.y + 220, { steps: 4 })
  await doctor.mouse.up()
  expect(await small.boundingBox()).toMatchObject({ x: 80, y: before.y + 200, width: before.width })
  await small.click()
  expect((await small.boundingBox())!.width).toBe(375)

  await prescribe(doctor, id)
  await doctor.reload()
  await seen(doctor).getByText('等待药师审方').waitFor()
  // The shop vanishes without hanging up, so the doctor's side has to find out by itself, hence
  // the long timeout. The shared page is closed for good, which is why this test stands last.
  await shop.context().close()
  await doctor.getByText('用户离开房间').waitFor({ timeout: 30_000 })
  await seen(doctor).getByText('待问诊').waitFor()
})
