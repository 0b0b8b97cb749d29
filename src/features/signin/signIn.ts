import { messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { systemInfo } from '@/platform/device'
import { untilAnswered } from '@/platform/patience'
import { closeTabs } from '@/platform/stack'
import { $initAppUserData } from '@/store/session'
import type { LoginInfo, Role } from '@/store/records'
import { isStillHere, useUser } from '@/store/user'
import { editCid, getPatientInfoByUserId } from './api'

const clientRoles: Record<string, Role> = { DOCTOR: 'DOCTOR', PHARMACIST: 'DOCTOR', SENDER: 'SENDER', SELLER: 'SELLER' }

/** The role that the app acts in; whatever it doesn't know is a patient. */
const clientRole = (id = ''): Role => clientRoles[id] ?? 'NORMAL'

/** A step whose failure is told but doesn't keep the user out. */
const tolerant = <T>(step: Promise<T>) => step.catch(error => void $simpleToast(messageOf(error)))

/** Loads what the server knows of the signed-in user as a patient. */
export async function loadPatientInfo() {
  const { who } = useUser()
  const read = async () => {
    const patient = await getPatientInfoByUserId({ id: who.id })
    if (patient && isStillHere(who)) useUser().patientInfo = patient
    return true
  }
  if (!(await tolerant(read()))) void untilAnswered(read, () => isStillHere(who))
}

/** Makes the person of a log-in reply the app's user. */
export async function signIn(reply: LoginInfo, mobilePhone: string) {
  const role = clientRole(reply.defaultRole?.id)
  const loginInfo: LoginInfo = { ...reply, mobilePhone, defaultRole: { ...reply.defaultRole, id: role } }
  const { userId } = loginInfo
  // What lies below would ask for its records before there is a name to ask in.
  await closeTabs()
  useUser().setLoginInfo(loginInfo)
  if (role === 'NORMAL') await loadPatientInfo()
  await tolerant(editCid({ appType: 'NORMAL', osType: systemInfo().platform.toUpperCase() }))
  await $initAppUserData(userId, role, '登录成功')
}
