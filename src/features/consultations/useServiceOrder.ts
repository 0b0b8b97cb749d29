import { billText } from '@/common/money'
import { $simpleToast } from '@/common/ui'
import { showOpenOrder } from '@/components/showOpenOrder'
import { useForm } from '@/components/useForm'
import { useReturnToChat } from '@/components/useReturnToChat'
import type { DoctorService } from '@/features/doctors/records'
import { priceOf } from '@/features/doctors/serviceTexts'
import type { UserPatient } from '@/features/persons/records'
import { openChat, replaceByChat } from '@/platform/chat'
import type { CurChat } from '@/platform/chat/records'
import { usePage } from '@/platform/page'
import { UserError } from '@/platform/userError'
import { addIhospSvcOrder, type PlacedOrder, type ServiceOrder } from './api'

/** As the page shows it with its price, or by its ids where the payment tells that first. */
type SoldService = DoctorService | Pick<DoctorService, 'id' | 'doctorId'>

const applicationOf = (service: SoldService, person: UserPatient): ServiceOrder => {
  const { id, doctorId } = service
  const { userName, idCard, contactPhone, liverFun, kidneyFun, medicalHistory, medicalFamily, patientAllergy } = person
  return {
    doctorSrvId: id,
    doctorUserId: doctorId,
    userPatientId: person.id,
    tall: Number(person.tall),
    weight: Number(person.weight),
    // A page that asks what ails them says it; an allergy is no complaint.
    patientSaid: '',
    userName,
    idCard,
    contactPhone,
    liverFun,
    kidneyFun,
    medicalHistory,
    medicalFamily,
    patientAllergy,
    readBill: 'price' in service ? billText([[id, 1]], priceOf(service)) : undefined,
  }
}

interface Seller {
  /** The page tells more than this order: the payment or the chat opens above it. */
  stays?: boolean
  /** Reads again what is offered: it may be the price that has changed. */
  reload?: () => unknown
}

/** What a form that sells a service does with it: the order, then the payment or the chat with the doctor. */
export function useServiceOrder({ stays, reload = () => {} }: Seller = {}) {
  const page = usePage()
  const { from, leave } = useReturnToChat()

  async function send(application: ServiceOrder): Promise<PlacedOrder | undefined> {
    try {
      const placed = await addIhospSvcOrder(application)
      if (!placed) throw new UserError('出错了')
      return placed
    } catch (error) {
      void reload()
      await showOpenOrder(page, error)
      return undefined
    }
  }

  /** `extra` is what the page adds or says otherwise. Answers whether the order stands. */
  return async (service: SoldService, person: UserPatient, extra: Partial<ServiceOrder> = {}) => {
    const placed = await send({ ...applicationOf(service, person), ...extra })
    if (!placed) return false
    // Usually the order takes its page's place: nobody comes back to a form that was sent.
    if (placed.isPay === '1') {
      await (stays ? page.open : page.replace)('/pages/patientIM/pay/index', { ...placed })
      return true
    }
    $simpleToast('图文咨询申请已经提交，请耐心等待医生接诊')
    const show = (chat: CurChat) => (stays ? page.visible && openChat(chat) : replaceByChat(page, chat))
    await (from === 'board' ? leave() : show({ userId: placed.groupId ?? service.doctorId, userRole: 'NORMAL', orderId: placed.orderId }))
    return true
  }
}

/** The same for a page where one tap says all. Tried again, also for somebody else, it means one order. */
export function useServicePurchase(seller?: Seller) {
  const place = useServiceOrder(seller)
  let wanted: Parameters<typeof place>
  const form = useForm({ name: 'purchase', start: () => ({}), send: () => place(...wanted), busyText: '提交中...' })
  function order(...service: typeof wanted) {
    wanted = service
    return form.submit()
  }
  return { order }
}
