import { expect, onTestFinished, test } from 'vitest'
import { accounts, startServer } from './run'
import { hasWebKit, openWebKit } from './webKit'

// Half of the phones don't run Chromium. Where this engine can't be installed, the test is skipped.

test.skipIf(!hasWebKit)('in WebKit a patient signs in, comes back from a web page, pays an order, and reads long names', async () => {
  const { port, stop } = await startServer()
  onTestFinished(stop)
  const phone = await openWebKit(`http://webkit.localhost:${port}/`)
  const title = () => phone.run('return [...document.querySelectorAll(".page:not(.covered)")].at(-1)?.ariaLabel')
  const open = (path: string) => phone.run('location.hash = arguments[0]', `#/${path}`)

  await phone.fill('手机号', accounts.patient)
  await phone.fill('密码', '123456')
  await phone.tap('同意用户协议和隐私政策')
  await phone.tap('登录')
  await expect.poll(title).toBe('首页')

  // The page that opens in the place of the log-in has the home below it.
  await phone.tap('就诊人')
  await expect.poll(title).toBe('就诊人管理')
  await expect.poll(() => phone.run('return history.state.position')).toBe(1)
  await phone.back()
  await expect.poll(title).toBe('首页')

  // A picture that nobody else may see.
  const width = await phone.run(`
    const picture = new Image()
    const form = new FormData()
    const drawn = await new Promise(resolve => document.createElement('canvas').toBlob(resolve))
    form.append('file', new File([drawn], 'a.png', { type: 'image/png' }))
    const reply = await fetch('/common/file/upload', { method: 'POST', body: form })
    picture.src = (await reply.json()).data.realAccessUrl
    await picture.decode()
    return picture.naturalWidth`)
  expect(width).toBe(300)

  await open('pages/web-view/index?linkUrl=/mobile/privacy.html')
  await phone.inFrame('if (!document.querySelector("h1")) throw new Error("Still empty")')
  await phone.inFrame('location.href = "/mobile/agreement.html"')
  await phone.inFrame('if (document.title !== "用户协议") throw new Error("Still elsewhere")')
  await phone.tap('返回')
  await expect.poll(() => phone.run('return location.hash')).toBe('#/pages/home/index')
  await expect.poll(title).toBe('首页')

  await open('pages/online-shop/patient/order/index?id=g16')
  await phone.tap('立即支付')
  await phone.tap('支付')
  await expect.poll(title).toBe('订单详情')

  // The later taps of a row don't choose whoever has come to stand there.
  await open('pages/patientIM/newDoctor/beforeDiagnosis?id=52001')
  await phone.tapInRow('立即问诊', 4)
  await expect.poll(title).toBe('为谁咨询')
  await new Promise(resolve => setTimeout(resolve, 1000))
  expect(await title()).toBe('为谁咨询')

  // A long name behind its tag has a second line.
  await open('pages/online-medicine/index')
  await phone.tap('搜索')
  const hidden =
    'const name = [...document.querySelectorAll(".two-lines")].find(({ innerText }) => /布洛芬缓释胶囊/.test(innerText)); return name && name.scrollHeight - name.clientHeight'
  await expect.poll(() => phone.run(hidden)).toBe(0)
})
