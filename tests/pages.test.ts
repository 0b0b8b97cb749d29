/*
 * Drives the app in a browser and checks how pages lie on top of each other, how the browser's
 * history follows them, and how panels, dialogs, the keyboard and empty answers behave on them.
 * Each test gets a phone of its own from the helpers in ./app, opens pages by path and looks at
 * the page in front through seen(page). Tests about history wait with backAt until the browser
 * stands at the wanted step before they go on. Where the right result is that nothing happens, a
 * test waits for a fixed time, since there is no event to wait for.
 */
import { PDFDocument } from '@cantoo/pdf-lib'
import { expect, test } from 'vitest'
import { arrivesAt, backAt, expectErrors, holdAnswer, openPage, openPhone, phoneOf, seen, useApp } from './app'

useApp()

test('a covered page keeps its state, and each back step leaves one page', async () => {
  const page = await phoneOf('shop')
  await openPage(page, 'pages/remotePresc/doctor')
  await seen(page).getByText('在线视频问诊').click()
  // The chosen tab is the state to be kept: it must still be selected when the doctor's page has
  // been opened and left again.
  await seen(page).getByRole('tab', { name: '感冒发热' }).click()
  // A double click taps the same doctor twice. One back step must then be enough to reach the
  // list, so the second tap must not have put another page on top.
  await seen(page).getByText('郭振宇').dblclick()
  await arrivesAt(page, '远程问诊-医生详情')
  await page.goBack()
  await arrivesAt(page, '视频问诊-医生列表')
  expect(await seen(page).getByRole('tab', { name: '感冒发热' }).getAttribute('aria-selected')).toBe('true')
  await seen(page).getByRole('button', { name: '返回' }).click()
  await arrivesAt(page, '远程问诊中心')
  await seen(page).getByRole('button', { name: '更多' }).click()
  await page.getByRole('dialog').waitFor()
  // An open dialog takes a back step of its own: this one closes it, and the page beneath must
  // stay where it is.
  await page.goBack()
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0)
  expect(await seen(page).getAttribute('aria-label')).toBe('远程问诊中心')
  await page.reload()
  await arrivesAt(page, '远程问诊中心')
  // The page was found again after the reload although the address carries no query.
  expect(page.url()).not.toContain('?')
})

test('two taps in a row open one page', async () => {
  const page = await phoneOf('shop')
  // Scripts come 300 ms late, so the first page is still loading when the second tap falls.
  // Without the delay the first page could be there too soon for the two to compete.
  await page.route(/\/assets\/.*\.js/, async route => {
    await new Promise(resolve => setTimeout(resolve, 300))
    await route.continue()
  })
  // The script below looks for the tiles once and doesn't wait, so they must be there before it
  // runs.
  await seen(page).getByRole('button', { name: '远程审方' }).waitFor()
  // Both clicks happen in one run of a script, so nothing the app does later can come between
  // them. Two clicks by the test would be separate calls with time between.
  await page.evaluate(() => {
    const tiles = [...document.querySelectorAll('button')]
    for (const name of ['远程审方', '问诊记录']) tiles.find(tile => tile.textContent?.trim() === name)!.click()
  })
  await backAt(page, 1)
  // A second page might still come after the first one, so the step is checked again when it has
  // had time to load. The first tap wins.
  await page.waitForTimeout(1500)
  await arrivesAt(page, '远程审方-药师选择')
  await backAt(page, 1)
})

test('a panel left open below another page doesn’t take its back step', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/me/edit')
  await seen(page).getByText('姓名').click()
  const panel = page.getByRole('dialog', { name: '编辑姓名' })
  await panel.waitFor()
  await openPage(page, 'pages/me/about')
  // The start page, the form with its open panel, and the page above it make three.
  await expect.poll(() => page.locator('.page').count()).toBe(3)
  await page.goBack()
  await expect.poll(() => page.locator('.page').count()).toBe(2)
  // The first back step took off the upper page and left the panel open. The next one must close
  // the panel alone, so the number of pages stays 2.
  expect(await panel.count()).toBe(1)
  await page.goBack()
  await expect.poll(() => panel.count()).toBe(0)
  expect(await page.locator('.page').count()).toBe(2)
})

test('a back step that joins the one by which the browser follows the app still counts', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/me/edit')
  await seen(page).getByText('姓名').click()
  // One step belongs to the form and one to the panel on it.
  await backAt(page, 2)
  await page.evaluate(() => {
    const { navigation } = window
    const follow = navigation.traverseTo
    // Stands in for one call: it puts the real method back and goes two steps instead of one, as
    // if the user's own back step had joined the app's. From step 2 that leads to 0, so the app
    // must take away the form along with the panel.
    navigation.traverseTo = () => {
      navigation.traverseTo = follow
      history.go(-2)
      return {} as NavigationResult
    }
  })
  await page.getByRole('dialog', { name: '编辑姓名' }).getByRole('button', { name: '取消' }).click()
  await arrivesAt(page, '首页')
  await backAt(page, 0)
})

test.each([
  ['pages/drug-remind/drugCycle', '用药周期', /^开始时间/, '.van-calendar'],
  ['pages/vip/index', '澄禾康悦会员中心', '溪药康悦药房', '.van-image-preview'],
])('what opens over a page a second time stays until the back step: %s', async (path, title, opener, panel) => {
  const page = await phoneOf('patient')
  await openPage(page, path)
  await arrivesAt(page, title)
  // Runs with times at 2 and at 1, so the panel is opened twice on the same page.
  for (let times = 2; times; times--) {
    await seen(page).getByRole('button', { name: opener }).click()
    // The browser has followed: the second time by a step forward.
    await backAt(page, 2)
    await page.locator(panel).waitFor()
    await page.goBack()
    // Hidden is enough here, whether the panel stays in the document or is removed from it.
    await page.locator(panel).waitFor({ state: 'hidden' })
    await backAt(page, 1)
  }
  await arrivesAt(page, title)
})

test('a calendar may close while it scrolls', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/drug-remind/drugCycle')
  await seen(page)
    .getByRole('button', { name: /^开始时间/ })
    .click()
  await page.locator('.van-calendar').waitFor()
  // Scrolling and closing happen in one script. The browser reports a scroll later, so the
  // calendar hears of it when its close button has already been clicked.
  await page.evaluate(() => {
    document.querySelector('.van-calendar__body')!.scrollTop += 50
    document.querySelector<HTMLElement>('[role=dialog] [aria-label=关闭]')!.click()
  })
  await page.locator('.van-calendar').waitFor({ state: 'detached' })
})

test('an address of no page opens nothing, and a page that can’t be loaded says so', async () => {
  // This phone shows the login page, which is the one page that must remain after both addresses
  // below.
  const page = await openPhone('dead')
  await seen(page).getByPlaceholder('手机号').waitFor()
  await openPage(page, 'pages/nowhere')
  await page.waitForTimeout(300)
  // Neither does that of a page which needs what another one hands over.
  await openPage(page, 'pages/remotePresc/diagnose?patient=1')
  await page.getByText('此页面不能直接打开，请从上一步进入').waitFor()
  expect(await page.locator('.page').count()).toBe(1)

  // The connection is cut before the page is asked for, so that its code can't be fetched.
  await page.context().setOffline(true)
  await openPage(page, 'pages/user/findPassword')
  await page.getByText('打开失败，请检查网络后重试').waitFor()
  await page.context().setOffline(false)
  // Being offline leaves these messages behind; they are named here as expected.
  await expectErrors(/ERR_INTERNET_DISCONNECTED|Failed to fetch|WebSocket/)
  // A failed opening must not block the next one, which works without a reload.
  await openPage(page, 'pages/user/register')
  await seen(page).getByPlaceholder('请输入姓名').waitFor()
})

test.each([
  { asks: 'what an advice is', answer: /judgeImDiagDrugDtlPage/, place: '.card-frame:has-text("用药建议")', button: '查看详情' },
  { asks: 'what a doctor offers', answer: /getDoctorServiceTypeList/, place: ':scope', button: '医生服务' },
])('a tap that asks $asks opens nothing once the user has gone on', async ({ answer, place, button }) => {
  const page = await phoneOf('patient')
  await page.getByRole('button', { name: '消息' }).click()
  await seen(page).locator('.conversation-row', { hasText: '陈志远' }).click()
  await arrivesAt(page, '陈志远')
  // The answer is held before the tap, or it could arrive while the user is still in the chat. The
  // wait for the response is also set up before the tap, as it sees only responses that come after
  // it began.
  const release = await holdAnswer(page, answer)
  const asked = page.waitForResponse(answer)
  // ':scope' stands for the page element itself, so the second case looks for its button on the
  // whole page, while the first looks inside one card.
  await seen(page).locator(place).getByRole('button', { name: button }).first().click()
  await page.goBack()
  await arrivesAt(page, '消息')
  release()
  await asked
  // The answer is in by now. The pause gives a late dialog or page the time to show up.
  await page.waitForTimeout(300)
  expect(await page.getByRole('dialog').count()).toBe(0)
  expect(await seen(page).getAttribute('aria-label')).toBe('消息')
})

test('a dialog holds the keyboard, and gives it back to what opened it', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/me/set')
  const opener = seen(page).getByText('退出登录')
  await opener.press('Enter')
  const dialog = page.getByRole('alertdialog')
  await dialog.waitFor()
  // After each key exactly one button of the dialog must have the focus. If a Tab got through to
  // the page beneath, the count would be 0.
  for (const key of ['Tab', 'Tab', 'Tab', 'Shift+Tab', 'Shift+Tab']) {
    await page.keyboard.press(key)
    expect(await dialog.locator('button:focus').count()).toBe(1)
  }
  await dialog.getByRole('button', { name: '取消' }).press('Enter')
  await expect.poll(() => opener.evaluate(button => button === document.activeElement)).toBe(true)
})

test('a keyboard that lies over the page leaves the field in sight that it writes into', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/middle/index?type=linkPhIM')
  const field = seen(page).getByRole('textbox', { name: '消息' })
  await field.click()
  /** Safari doesn't make the page smaller: it tells which part of it is seen. */
  const show = (offsetTop: number, height: number) =>
    page.evaluate(
      part => {
        // The values are set on the object itself and hide the browser's own. They must be
        // configurable, or the next call of show couldn't define them again.
        for (const [name, value] of Object.entries(part)) Object.defineProperty(visualViewport, name, { configurable: true, value })
        visualViewport!.dispatchEvent(new Event('resize'))
      },
      { offsetTop, height },
    )
  const place = async () => {
    const { y, height } = (await field.boundingBox())!
    return [Math.round(y), Math.round(y + height)]
  }
  const [top, bottom] = await place()
  // The seen part now ends at 60 + 340 = 400. The whole height is 667, so the field at the lower
  // edge has to move up by 667 - 400 = 267.
  await show(60, 340)
  expect(await place()).toEqual([top - 267, bottom - 267])
  // The heading must not slip above the seen part, which begins at 60.
  expect((await seen(page).getByRole('heading', { name: '赵明华' }).boundingBox())!.y).toBeGreaterThanOrEqual(60)
  await show(0, 667)
  expect(await place()).toEqual([top, bottom])

  // The buttons that stay at a form's end would lie over its last fields.
  await openPage(page, 'pages/online-shop/patient/demand/firstSubmit')
  const last = seen(page).getByRole('textbox', { name: '需求描述' })
  await last.click()
  await show(0, 340)
  // Asks which element lies at two points, 5 pixels inside the upper and the lower edge. If a
  // button covered either point, the browser would name that button instead of the field.
  const isWhole = (element: Element) => {
    const { x, top, bottom } = element.getBoundingClientRect()
    return [top + 5, bottom - 5].every(y => document.elementFromPoint(x + 9, y) === element)
  }
  expect(await last.evaluate(isWhole)).toBe(true)
})

test('a server that answers with nothing has empty lists, and no errors', async () => {
  const page = await phoneOf('doctor')
  // Set after the phone is opened, so opening it still got real answers. Requests outside these
  // two interfaces, such as those for scripts, go through as before.
  await page.route(/\/(Vitanest|MVRX)\/api\//, route => route.fulfill({ json: { resultCode: 0, data: null } }))
  const pages = {
    'pages/doctorIM/drugRedmind/selectPatient': '共 0 位患者',
    'pages/doctorIM/main/index': '暂无数据',
    'pages/doctorIM/file/detail?id=up1&isJZR=true': '暂无就诊人,请联系患者添加',
    'pages/doctorIM/me/patient/list?id=2001': '暂无患者',
    'pages/doctorIM/me/patient/detail?id=1001': '暂无数据',
    'pages/doctorIM/me/patient/group/detail?id=grp-1': '暂无患者,请添加',
    'pages/doctorIM/me/patient/phDetail?id=1001': '暂无数据',
    'pages/patientIM/newDoctor/beforeDiagnosis?id=52001': '暂无数据',
    'pages/remotePresc/doctorList?shopId=s1': '暂无数据',
  }
  for (const [path, text] of Object.entries(pages)) {
    await openPage(page, path)
    await seen(page).getByText(text).waitFor()
    // Looked at once the text for an empty list is there.
    expect(await page.getByText('出错了').count()).toBe(0)
  }
})

test('the viewer shows each page of a document', async () => {
  const page = await phoneOf('patient')
  const document = await PDFDocument.create()
  for (const text of ['one', 'two']) document.addPage([300, 400]).drawText(text, { x: 40, y: 200, size: 90 })
  // The file is uploaded from within the page, so the request goes out from the app's own origin.
  // Its bytes travel there as a plain array of numbers and are made into a file again.
  const address = await page.evaluate(
    async content => {
      const form = new FormData()
      form.append('file', new File([new Uint8Array(content)], 'a.pdf', { type: 'application/pdf' }))
      return (await (await fetch('/common/file/upload', { method: 'POST', body: form })).json()).data.realAccessUrl as string
    },
    [...(await document.save())],
  )
  // Only a page of the app may name the file; it is found again after a reload.
  await page.addInitScript(
    pages => sessionStorage.setItem('openPages', JSON.stringify({ shapes: 1, owner: '1001 NORMAL', tab: 0, pages })),
    [{ path: 'phone/document', query: { address } }],
  )
  await page.reload()
  const sheets = seen(page).locator('canvas')
  // One canvas for each of the two pages drawn above.
  await expect.poll(() => sheets.count()).toBe(2)
  /** Which part of a sheet is black, in per cent. */
  const ink = await sheets.evaluateAll(drawn =>
    (drawn as HTMLCanvasElement[]).map(canvas => {
      const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
      // A pixel has four values, and the first, its red, is looked at. Each hit therefore counts
      // for four: 300 dark pixels of 10000 give 100 * 300 * 4 / 40000 = 3. A share below half a
      // per cent is rounded to 0.
      return Math.round((100 * data.filter((value, index) => index % 4 === 0 && value < 100).length * 4) / data.length)
    }),
  )
  // The sheet with the least black decides, so one sheet can't make up for the other.
  expect(Math.min(...ink)).toBeGreaterThan(0)
})
