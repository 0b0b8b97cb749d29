import { openAddress } from '@/common/ui'
import type { UserMessage } from './records'

const DRUG_REMINDER = '用药提醒'

/** The check or test order that a message is about; nothing when its data can't be read. */
function examPage({ paramData }: UserMessage) {
  try {
    return JSON.parse(paramData ?? '').checkType === '检验' ? '/pages/doctorImPublic/jiezhen/test' : '/pages/doctorImPublic/jiezhen/check'
  } catch {
    return undefined
  }
}

const drugOrderPage = () => '/pages/patientIM/drugRemind/detail'

/** The page of the record that a scene names; a scene that isn't listed is about a consultation order. */
const scenePages: Partial<Record<NonNullable<UserMessage['sceneId']>, (message: UserMessage) => string | undefined>> = {
  IHOSP_ORDER_SVC_CHECK: examPage,
  IHOSP_ORDER_SVC_DRUG: () => '/pages/doctorImPublic/jiezhen/drugRedmind',
  IHOSP_USER_SCAN_BIND_HAS_USERNAME: () => undefined,
  IHOSP_USER_SCAN_BIND_NO_USERNAME: () => undefined,
  IHOSP_DOCTOR_DYNAMIC_REMIND: () => '/pages/patientIM/newDoctor/trendDetail',
  IHOSP_DIAG_DRUG_ORDER_CREATE: drugOrderPage,
  IHOSP_DIAG_DRUG_ORDER_CANCEL: drugOrderPage,
  IHOSP_DIAG_DRUG_ORDER_PAID: drugOrderPage,
  IHOSP_DIAG_DRUG_ORDER_DELIVERY: drugOrderPage,
  IHOSP_DIAG_DRUG_ORDER_FINISH: drugOrderPage,
}

const isOfHospital = ({ sceneId }: UserMessage) => !!sceneId?.startsWith('IHOSP_')

/** Where a message leads, with the query; nothing for one that only tells. */
export function targetOf(message: UserMessage): [path: string, query?: Record<string, unknown>] | undefined {
  const { msgTitle, msgUrl, sceneId, dataId } = message
  if (msgTitle === DRUG_REMINDER) return msgUrl ? [msgUrl, { tabIndex: '1' }] : undefined
  if (!isOfHospital(message)) return msgUrl ? [msgUrl] : undefined
  const page = scenePages[sceneId!] ?? (() => '/pages/patientIM/presc/detail')
  const path = dataId && page(message)
  return path ? [path, { id: dataId, ...(path.includes('/jiezhen/') && { openedBy: 'page' }) }] : undefined
}

export function openMessage(message: UserMessage) {
  const target = targetOf(message)
  if (target) void openAddress(...target)
}
