/*
 * Sets up a video call between a shop and a pharmacist, cuts the network of one side, then the
 * other, then both, and checks after each cut that both see a moving picture again. Counted video
 * frames decide whether a picture moves; the screenshots and log lines are there for a person to
 * read. The one kind in the list is photo, which settles the choices inside the test. The steps
 * build on one another, since the same call lives through all three cuts.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { txAddDoctorRegisterApp, txAddPharmacistPrescApp } from '@/features/counter/api'
import { beginInterrogationByTask, doctorSubmitRegister } from '@/features/desk/api'
import { duties } from '@/store/diagnoseDoctor'
import { allowErrors, ask, openPage, phoneOf, seen, useApp } from './app'

useApp()
// This pattern matches an error with any text at all, because phones cut off from the network
// report plenty of them.
allowErrors(/./)
const ids = { doctor: '2001', clerk: '2004', pharmacist: '2101' }
const body = (doctorId: string) => ({ clearFlag: '1', doctorId, shopId: 's1', patientId: 'cp1', patientUserId: '3001', shopUserId: '3001', patientName: '张桂芳', patientPhone: '13800000031', patientSaid: '头晕', diagnosisName: '高血压', wantDrugList: [{ drugId: 'g01', drugNum: 1 }], terminalType: 'APP', version: '6.012', patientCertificateType: '100001' }) as never
const otherSide = (page: Page) => page.getByRole('img', { name: '对方画面' }).locator('video')
/**
 * More than 5 frames show that a picture arrived. The count then has to rise further, because a
 * frozen video keeps its old total and would pass the first check. A failed reading counts as 0,
 * so the poll goes on while the video is being replaced.
 */
async function expectPicture(page: Page) {
  const frames = () => otherSide(page).evaluate((video: HTMLVideoElement) => video.getVideoPlaybackQuality().totalVideoFrames).catch(() => 0)
  await expect.poll(frames, { timeout: 30_000 }).toBeGreaterThan(5)
  const before = await frames()
  await expect.poll(frames).toBeGreaterThan(before)
}
const window_ = (page: Page) => page.getByRole('region', { name: /视频问诊|视频审方/ })
/**
 * The whole browser context goes offline, with every page in it, and the promise settles once the
 * network is back.
 */
const off = async (page: Page, ms: number) => {
  await page.context().setOffline(true)
  await new Promise(resolve => setTimeout(resolve, ms))
  await page.context().setOffline(false)
}
/**
 * The clerk goes on duty before the shop registers, then begins the task and passes it on to the
 * doctor. The task keeps its id throughout, and that id is returned for opening the call.
 */
async function reg(shop: Page) {
  const clerk = await phoneOf('clerk')
  await ask(clerk, duties.doctor.goOn, { id: ids.clerk, appId: 'APP' })
  const id = await ask(shop, txAddDoctorRegisterApp, body(ids.clerk))
  await ask(clerk, beginInterrogationByTask, { id })
  await ask(clerk, doctorSubmitRegister, { doctorId: ids.doctor, taskId: id })
  return id
}
const shot = (page: Page, name: string) => page.screenshot({ path: `/tmp/calls-shots/${name}.png` })

// The three cuts last 90 s and the fixed waits after them 9 s, which is 99 s before any time for
// connecting. Hence the limit of 240 s at the end.
for (const kind of ['photo'] as const)
  test(`${kind}: shop`, async () => {
    const [shop, desk] = [await phoneOf('shop'), await phoneOf(kind === 'photo' ? 'pharmacist' : 'doctor')]
    const who = kind === 'photo' ? 'pharmacist' : 'doctor'
    // Going on duty precedes the shop's request, which names this pharmacist.
    await ask(desk, duties[kind === 'photo' ? 'pharmacist' : 'doctor'].goOn, { id: ids[who], appId: 'APP' })
    await openPage(desk, kind === 'photo' ? 'pages/mvrxPh/main' : 'pages/mvrxDoctor/main')
    const id =
      kind === 'photo'
        ? await ask(shop, txAddPharmacistPrescApp, { ...(body('') as object), pharmacistId: ids.pharmacist, prescPhotoSrc: '/files/x.png' } as never)
        : await reg(shop)
    // The shop waits in the call before the desk presses start.
    await openPage(shop, `pages/remotePresc/txVideo/${kind === 'photo' ? 'ph' : 'regDoctor'}?taskId=${id}`)
    await seen(desk).getByRole('button', { name: /开始/ }).click()
    await window_(desk).waitFor()
    await Promise.all([shop, desk].map(expectPicture))
    console.log(kind, 'connected')
    // the shop is lost for 30 s
    await off(shop, 30_000)
    await desk.waitForTimeout(3000)
    await shot(desk, `${kind}-desk-back`)
    await shot(shop, `${kind}-shop-back`)
    // After the shop's absence the desk is asked whether to go on, and the picture returns once
    // that is answered.
    if (kind === 'photo') await desk.getByRole('button', { name: '继续视频' }).click()
    else await seen(desk).getByRole('button', { name: /继续/ }).click()
    await Promise.all([shop, desk].map(expectPicture))
    console.log(kind, 'back after the shop was lost')
    await off(desk, 30_000)
    await desk.waitForTimeout(1000)
    await shot(desk, `${kind}-desk-back2`)
    // Nothing is pressed after the desk's own absence: the call has to recover by itself.
    await Promise.all([shop, desk].map(expectPicture))
    console.log(kind, 'back after the desk was lost')
    // both at once
    await Promise.all([off(shop, 30_000), off(desk, 30_000)])
    await desk.waitForTimeout(5000)
    await shot(desk, `${kind}-desk-both`)
    await shot(shop, `${kind}-shop-both`)
    // The question may or may not come after a common loss. If it hasn't come in 5 s that is
    // logged, and the pictures decide.
    if (kind === 'photo') await desk.getByRole('button', { name: '继续视频' }).click({ timeout: 5000 }).catch(() => console.log('no question'))
    else await seen(desk).getByRole('button', { name: /继续/ }).click({ timeout: 5000 }).catch(() => console.log('no row'))
    await Promise.all([shop, desk].map(expectPicture))
    console.log(kind, 'back after both were lost')
    await shop.context().close()
    await desk.context().close()
  }, 240_000)
