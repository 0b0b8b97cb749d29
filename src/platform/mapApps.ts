/*
 * Opens a destination in a map app by building one link for each candidate app and following the
 * chosen one. The platform decides which list is built and whether apps that aren't installed are
 * left out beforehand or reported after the choice. Coordinates arrive in GCJ-02 and are converted
 * for the Baidu links alone.
 */
import gcoord from 'gcoord'
import { systemInfo } from './device'
import { actionSheet, alert } from './ownQuestions'
import { installedApps, leaveApp } from './outside'
import type { Position } from './position'

/** Where to go, in GCJ-02. */
export interface Destination extends Position {
  /** What Android's map apps call the place; those of iOS show the title and the text. */
  name?: string
  title?: string
  text?: string
}

interface MapApp {
  label: string
  link: string
  installed: boolean
}

function androidApps({ latitude, longitude, name = '' }: Destination, caller: string): MapApp[] {
  const [baiduLongitude, baiduLatitude] = toBaidu(longitude, latitude)
  return [
    { label: '百度地图', link: `baidumap://map/marker?location=${baiduLatitude},${baiduLongitude}&title=${name}&src=${caller}`, installed: installedApps.baiduMap },
    { label: '高德地图', link: `androidamap://viewMap?sourceApplication=${caller}&poiname=${name}&lat=${latitude}&lon=${longitude}&dev=0`, installed: installedApps.amap },
  ]
}

function iosApps({ latitude, longitude, title = '', text = '' }: Destination, caller: string): MapApp[] {
  const [baiduLongitude, baiduLatitude] = toBaidu(longitude, latitude)
  // Encoded, so that a space or an `&` in the title or text can't break the link's query.
  const [place, description] = [title, text].map(encodeURIComponent)
  return [
    { label: 'Apple地图', link: `https://maps.apple.com/?q=${place}&ll=${latitude},${longitude}&spn=0.008766,0.019441`, installed: true },
    {
      label: '百度地图',
      link: `baidumap://map/marker?location=${baiduLatitude},${baiduLongitude}&title=${place}&content=${description}&&src=${caller}`,
      installed: installedApps.baiduMap,
    },
    { label: '高德地图', link: `iosamap://viewMap?sourceApplication=${caller}&poiname=${place}&lat=${latitude}&lon=${longitude}&dev=0`, installed: installedApps.amap },
  ]
}

/**
 * gcoord takes and returns longitude first, while the links put latitude first, so callers swap
 * the pair. Six decimals are about 0.1 m, and fixed notation keeps exponents out of the link.
 */
const toBaidu = (longitude: number, latitude: number) => gcoord.transform([longitude, latitude], gcoord.GCJ02, gcoord.BD09).map(value => value.toFixed(6))

/** Leads to a place with a map app of the phone. Android tells which are there; elsewhere the user finds out. */
export async function openInMapApp(destination: Destination, caller: string) {
  const isAndroid = systemInfo().platform === 'android'
  const apps = isAndroid ? androidApps(destination, caller).filter(({ installed }) => installed) : iosApps(destination, caller)
  // Only Android's filtered list can be empty, as the other one has an entry that counts as
  // installed. A `geo:` link names no app and leaves the choice to the system.
  if (!apps.length) {
    const { latitude, longitude, name = '' } = destination
    return openLink({ label: '地图', link: `geo:${latitude},${longitude}?q=${encodeURIComponent(name)}` })
  }
  // A single app is opened without a question; closing the sheet without a choice ends it quietly.
  const chosen = apps.length > 1 ? await actionSheet(apps, '选择地图应用', { textOf: ({ label }) => label }) : apps[0]
  if (!chosen) return undefined
  // The message can come only from the unfiltered list, since Android's entries have all passed
  // the filter.
  return chosen.installed ? openLink(chosen) : alert('本机未安装指定的地图应用')
}

/**
 * With an empty platform, as in a desktop browser, the page doesn't navigate and the link goes to
 * `leaveApp` alone.
 */
function openLink({ label, link }: Pick<MapApp, 'label' | 'link'>) {
  if (systemInfo().platform) location.href = link
  return leaveApp('app', { link }, `打开${label}`)
}
