import { watch } from 'vue'
import { systemInfo } from '@/platform/device'
import { downloadFile } from '@/platform/http'
import { alert, loading } from '@/platform/notices'
import { leaveApp } from '@/platform/outside'
import { pause } from '@/platform/pause'
import { isPaying } from '@/platform/payment'
import { bringNewest } from '@/platform/phoneFiles'
import { UserError } from '@/platform/userError'
import { isHalfWritten, isReplaced, reload } from '@/platform/version'
import { currentCall } from '@/platform/video'
import { post } from './api'
import { getRecentAppVersionInfo as address } from './endpoints/base'
import type { Flag } from './records'
import { appVersion, updateKey } from './settings'
import { $simpleToast } from './ui'

// Keeps the app up to date: the server names a package, its signature is checked, the phone installs it. Nobody has to wait for that.

export interface AppRelease {
  hasNewVersion: Flag
  /** A whole app for the phone's installer, or the app's own pages and scripts, all or those that changed. */
  versionType?: 'PRIMARY_INSTALL' | 'ALL_RESOURCE' | 'DIF_RESOURCE'
  updatePackageUrl?: string
  /** The app's page in the store. */
  updatePackageUrlIos?: string
}

export const getRecentAppVersionInfo = post<{ appId: string; appOs: string; appVersion: string }, AppRelease>(address)

/** The package that this run has installed: a server that still offers it must not restart the app for ever. */
const INSTALLED = 'installedPackage'

let running = false

/** Installs a newer version of the app. Rejects with the reason when there is nothing to install. */
export async function startCheckAppV() {
  if (running) return
  running = true
  try {
    await install(await newestRelease())
  } finally {
    running = false
  }
}

async function newestRelease() {
  const release = await getRecentAppVersionInfo({ appId: 'NORMAL', appOs: systemInfo().platform, appVersion }).catch(() => {
    throw new UserError('出错了')
  })
  if (release?.hasNewVersion !== '1') throw new UserError('当前已经是最新版本')
  return release
}

async function install({ versionType, updatePackageUrl, updatePackageUrlIos }: AppRelease) {
  if (versionType === 'PRIMARY_INSTALL') {
    if (systemInfo().platform !== 'ios') return updatePackageUrl && downApk(updatePackageUrl)
    return updatePackageUrlIos && leaveApp('install', { address: updatePackageUrlIos }, '打开应用商店更新应用')
  }
  if (!updatePackageUrl) throw new UserError('更新地址为空')
  if (versionType !== 'ALL_RESOURCE' && versionType !== 'DIF_RESOURCE') return
  if (sessionStorage.getItem(INSTALLED) === updatePackageUrl) throw new UserError('当前已经是最新版本')
  return downWgt(updatePackageUrl)
}

async function downApk(address: string) {
  if (!(await fetchPackage(address, '下载安装包文件...', '下载安装包失败！'))) return
  await untilIdle()
  await leaveApp('install', { address }, '安装新版本应用')
}

async function downWgt(address: string) {
  if (await fetchPackage(address, '更新资源文件...', '更新资源失败！')) await installWgt(address)
}

/** The files of the new version come onto the phone whole, or not at all. A half-written page isn't ended: the next start takes them, too. */
async function installWgt(address: string) {
  const done = loading('安装资源文件...', false)
  const failure = await bringNewest().then(
    () => undefined,
    error => error.name,
  )
  done()
  if (failure) return void (await alert(`安装应用资源文件失败[${failure}]：网络不稳定，请稍后重试`))
  sessionStorage.setItem(INSTALLED, address)
  if (!(await isReplaced())) throw new UserError('当前已经是最新版本')
  do {
    await untilIdle()
    if (isHalfWritten()) return
    $simpleToast('应用资源更新完成！马上重启系统 ')
    await pause(2000)
  } while (!isIdle())
  await reload()
}

const isIdle = () => !currentCall.value && !isPaying.value

/** No restart ends a video call or a payment. */
const untilIdle = () =>
  new Promise<void>(resolve => {
    const stop = watch(
      isIdle,
      idle => {
        if (!idle) return
        resolve()
        queueMicrotask(() => stop())
      },
      { immediate: true },
    )
  })

async function fetchPackage(address: string, text: string, failure: string) {
  const done = loading(text, false)
  const genuine = await Promise.all([downloadFile(address), downloadFile(`${address}.sig`)])
    .then(([file, signature]) => isGenuine(file, signature))
    .catch(() => false)
  done()
  if (!genuine) await alert(failure)
  return genuine
}

async function isGenuine(file: Blob, signature: Blob) {
  const bytes = Uint8Array.from(atob(updateKey), character => character.charCodeAt(0))
  const key = await crypto.subtle.importKey('spki', bytes, { name: 'ECDSA', namedCurve: 'P-256' }, false, ['verify'])
  return crypto.subtle.verify({ name: 'ECDSA', hash: 'SHA-256' }, key, await signature.arrayBuffer(), await file.arrayBuffer())
}
