/*
 * Builds the list of functions that the home page offers to a doctor, an assistant or a
 * pharmacist. A fixed table pairs each function with the kinds of user who see it, and a computed
 * list filters that table by the flags of the own profile and the user store, so it follows a
 * change of user. Opening an entry navigates directly or first asks for a doctor or a kind of
 * message.
 */
import { computed } from 'vue'
import { $navigateTo } from '@/common/ui'
import { useOwnProfile } from '@/features/doctors/useOwnProfile'
import { useServedDoctors } from '@/features/doctors/useServedDoctors'
import { actionSheet } from '@/platform/notices'
import type { PlainAddress } from '@/platform/pages'
import { useUser } from '@/store/user'

/** What waits for a doctor: paid consultation orders, and patients in the shops. */
export type Waiting = 'orders' | 'queue'

interface DoctorFunction {
  name: string
  glyph: string
  color: string
  open: () => unknown
  badge?: Waiting
}

/**
 * 'adviser' serves as a mark in the table only: the kind computed below is one of the other four,
 * and advisers are matched separately.
 */
type Kind = 'doctor' | 'adviser' | 'assistant' | 'pharmacist' | 'pharmacistAssistant'

const GREEN = '#3ba864'
const BLUE = '#4a90d9'
const ORANGE = '#f2a33a'
const VIOLET = '#8b7bd8'
const RED = '#ea6f45'
const TEAL = '#2fa8a0'

/**
 * Returns a function, so that building the table doesn't navigate yet.
 */
const to = (page: PlainAddress) => () => $navigateTo(page)

/** What the signed-in doctor, assistant or pharmacist can do in the app, in the order of the home page. */
export function useDoctorFunctions() {
  const user = useUser()
  const { isPh, isAdviser } = useOwnProfile()
  const { chooseDoctor } = useServedDoctors()

  async function adviseDrugs() {
    // Doctors advise under their own user id, assistants under that of a doctor they serve. An
    // assistant who serves nobody or has left the page gets undefined here, and nothing opens.
    const doctorId = user.isAssistant ? (await chooseDoctor())?.doctorId : user.userId
    if (doctorId) await $navigateTo('/pages/doctorIM/drugRedmind/index', { doctorId })
  }

  async function sendToMany() {
    // Assistants have a page of their own for this and skip the choice between messages and
    // articles.
    if (user.isAssistant) return void $navigateTo('/pages/doctorIM/message/ass/index')
    const chosen = await actionSheet(['图文消息', '文章'])
    if (chosen) await $navigateTo(chosen === '文章' ? '/pages/doctorIM/message/selectArticle' : '/pages/doctorIM/message/send')
  }

  // Each entry is followed by the kinds that see it. Filtering keeps the order, so moving a row
  // moves it on the home page.
  const functions: [DoctorFunction, ...Kind[]][] = [
    [{ name: '我的二维码', glyph: 'erweima', color: TEAL, open: to('/pages/doctorIM/me/inviteCode') }, 'doctor'],
    [{ name: '用药建议', glyph: 'yaopin1', color: ORANGE, open: adviseDrugs }, 'adviser', 'assistant'],
    [{ name: '咨询订单', glyph: 'dingdanzixun', color: BLUE, open: to('/pages/doctorIM/main/index'), badge: 'orders' }, 'doctor', 'assistant'],
    [{ name: '在线找药', glyph: 'zaixianyaofang', color: GREEN, open: to('/pages/online-shop/patient/main') }, 'doctor', 'pharmacist'],
    [{ name: '我的直播', glyph: 'yuying', color: RED, open: to('/pages/doctorIM/mkbs/list') }, 'doctor'],
    [{ name: '消息群发', glyph: 'xiaoxiqunfa', color: VIOLET, open: sendToMany }, 'doctor', 'assistant'],
    [{ name: '动态发布', glyph: 'yishengdongtai', color: TEAL, open: to('/pages/doctorIM/trends/main') }, 'doctor', 'assistant'],
    [{ name: '视频问诊', glyph: 'shipin', color: BLUE, open: to('/pages/mvrxDoctor/main'), badge: 'queue' }, 'doctor'],
    [{ name: '愿望单', glyph: 'yuanwangdan', color: RED, open: to('/pages/online-shop/doctor/demand/index') }, 'pharmacist', 'pharmacistAssistant'],
    [{ name: '订单管理', glyph: 'dingdanguanli', color: BLUE, open: to('/pages/online-shop/doctor/demand/OrderManagement') }, 'pharmacist', 'pharmacistAssistant'],
    [{ name: '我的医生', glyph: 'wodeyisheng', color: GREEN, open: to('/pages/doctorIM/ass/myDoctor') }, 'assistant'],
    [{ name: '代客下单', glyph: 'daikexiadan', color: ORANGE, open: to('/pages/online-shop/doctor/demand/submit') }, 'pharmacist', 'pharmacistAssistant'],
    [{ name: '视频审方', glyph: 'shenhe', color: VIOLET, open: to('/pages/mvrxPh/main'), badge: 'queue' }, 'pharmacist'],
  ]

  return computed(() => {
    // Somebody who is neither pharmacist nor assistant counts as a doctor, even while the user
    // isn't known yet.
    const kind: Kind = isPh.value ? (user.isAssistant ? 'pharmacistAssistant' : 'pharmacist') : user.isAssistant ? 'assistant' : 'doctor'
    // For example, a doctor matches seven rows by kind, and an adviser gets 用药建议 as the eighth.
    // Assistants get that row by their kind.
    return functions.filter(([, ...kinds]) => kinds.includes(kind) || (isAdviser.value && kinds.includes('adviser'))).map(([entry]) => entry)
  })
}
