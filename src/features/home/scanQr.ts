/*
 * Turns a scanned code into a navigation. The text is tried as a WeChat code, then as a page of
 * the app, then as a web address, the first and the last for the role NORMAL only. A WeChat code
 * is looked up on the server and leads to a doctor's service or to binding the user to a doctor.
 */
import { isRefused, messageOf } from '@/common/request'
import { thirdLoinPath, weixinQrPrefix } from '@/common/settings'
import { $navigateTo, $simpleToast, openAddress } from '@/common/ui'
import { loading } from '@/platform/notices'
import { openBrowser } from '@/platform/outside'
import { whileHere } from '@/platform/page'
import { scanCode } from '@/platform/scanner'
import { UserError } from '@/platform/userError'
import { useUser } from '@/store/user'
import { addUserDoctorBind, ALREADY_BOUND, getSceneByQrCodeUrl, saveDoctorSvcScanRecord } from './api'
import type { ScanScene } from './records'

/** Asks the user for a name; nothing when the user gives up. */
type AskName = () => Promise<string | undefined>

/** Reads a code and goes where it leads: a page of the app and, for patients, a doctor or a web address. */
export async function scanQr(askName: AskName) {
  const { userId, role } = useUser()
  if (!userId) return $navigateTo('/pages/user/login')
  const text = (await scanCode({ album: role === 'NORMAL' }))?.text
  if (!text) return $simpleToast('用户取消')
  // Has to come before the test for web addresses, which would send a matching http address to the
  // browser.
  if (role === 'NORMAL' && text.includes(weixinQrPrefix)) return followWeixinCode(text, askName)
  // Without thirdLoinPath in the text the split gives a single piece, and page is undefined.
  const [, page] = text.split(thirdLoinPath)
  if (page) return openAddress(page)
  if (role === 'NORMAL' && /^https?:/i.test(text)) return openBrowser(text)
  return $simpleToast('二维码不对')
}

async function followWeixinCode(text: string, askName: AskName) {
  const isHere = whileHere()
  const done = loading('识别中')
  // Ends as a scene, as null after a refusal, or as a string with the message of another failure.
  const scene = await getSceneByQrCodeUrl({ id: text })
    .catch((error: unknown) => (isRefused(error) ? null : messageOf(error)))
    .finally(done)
  // The user may have left during the lookup; then nothing opens and no toast appears.
  if (!isHere()) return undefined
  if (!scene || typeof scene === 'string') return $simpleToast(scene || '二维码不对')
  if (scene.sceneUseType !== 'DOCTOR_SVC') return bindDoctor(scene, askName)
  saveDoctorSvcScanRecord({ id: scene.refObjId }).catch(() => {})
  return $navigateTo('/pages/patientIM/IM/apply/detail', { id: scene.refObjId, scene: 'SCAN_SVC' })
}

const BINDING_FAILED = '绑定出错了，请联系管理员'

async function bindDoctor({ doctorId, refObjId }: ScanScene, askName: AskName) {
  const user = useUser().userInfo
  if (!doctorId || !user) return $simpleToast(BINDING_FAILED)
  const userName = user.userName || (await askName())
  if (userName === undefined) return
  const done = loading('绑定中...')
  try {
    // An empty answer is thrown, so that it ends in the same catch as a failed call.
    if (!(await addUserDoctorBind({ cloudUserId: user.id ?? '', doctorId, userName }))) throw new UserError()
    // Kept in the user's data, so that a later scan needn't ask again.
    user.userName = userName
    await $navigateTo('/pages/patientIM/IM/patient/patient', { id: refObjId, cloudUserId: doctorId })
  } catch (error) {
    // An existing bond isn't an error for the user: the doctor's detail page opens instead.
    if (isRefused(error, ALREADY_BOUND)) await $navigateTo('/pages/patientIM/newDoctor/detail', { id: refObjId, cloudUserId: doctorId })
    else $simpleToast(BINDING_FAILED)
  } finally {
    done()
  }
}
