import { confirmEnd } from '@/platform/ownQuestions'
import { dropDrafts, unsentNames } from '@/store/drafts'
import { subjectOf, type ConsultOrder } from './records'

// A consultation may end while its doctor is still writing: by the time, by a colleague, or by the doctor's own word.

/** What can still be written then: the case record, and advice, which goes out by itself. */
export const lateWorks = { 病历: '/pages/doctorIM/jiezhen/writingRecords', 用药建议: '/pages/doctorIM/jiezhen/drugRedmind' } as const
type LateWork = keyof typeof lateWorks

export const isUnsent =
  (name: LateWork) =>
  ({ id }: Pick<ConsultOrder, 'id'>) =>
    unsentNames(id).includes(name)
/** Nobody has written the case record, or it isn't out. */
export const lacksRecord = (order: ConsultOrder) => isUnsent('病历')(order) || (!!order.orderSvcDiagnosisResp && !order.orderSvcDiagnosisResp.id)

const isLate = (name: string): name is LateWork => name in lateWorks

/** Those that wait to go out. */
export const unsentWorks = (orderId: string) => unsentNames(orderId).filter(isLate)

/** Nobody can order it once the consultation is over. Messages have their chat's rules. */
const isLostThen = (name: string) => name !== '消息' && !isLate(name)
export const dropLostWorks = (orderId: string) => dropDrafts(orderId, isLostThen)

/** Asks before a consultation ends, and names what its doctor has written there and not sent. */
export function askToFinish(order: ConsultOrder) {
  const { id } = order
  const unsent = unsentNames(id).filter(isLostThen)
  const told = (names: string[], then: string) => (names.length ? `\n${names.join('、')}还没有提交，${then}` : '')
  const question = `确认结束服务？${told(unsentWorks(id), '结束后仍可继续填写')}${told(unsent, '结束后不能再提交')}`
  return confirmEnd(subjectOf(order), question, '结束服务', { cancelText: '继续服务' })
}
