/*
 * Gives back one function that takes a button's label and an order and runs the matching step. The
 * labels come from `AdviceOrderStep`, and the table has to cover every one of them to compile.
 * Cancelling, the question before receipt and the reload belong to the caller; opening pages, the
 * pharmacist's number and the request that confirms receipt are handled here.
 */
import { $navigateTo } from '@/common/ui'
import { useDict } from '@/components/useDict'
import { useSubmit } from '@/components/useSubmit'
import { callPharmacist } from '@/features/advice/callPharmacist'
import { confirm } from '@/platform/notices'
import { usePage } from '@/platform/page'
import { useUser } from '@/store/user'
import { confirmDiagDrugOrderReceive } from './api'
import type { AdviceOrderStep } from './orderSteps'
import type { DrugAdviceOrder } from './records'

interface Page {
  /** Asks before the drugs count as received. */
  isReceived: () => Promise<boolean>
  cancel: (order: DrugAdviceOrder) => unknown
  /** Reads the orders again: after a failure too, since only the answer may have been lost. */
  reload: () => unknown
}

const open = (page: 'presc' | 'submit' | 'patientInfo' | 'drugbag') => ({ id }: DrugAdviceOrder) => $navigateTo(`/pages/patientIM/drugRemind/${page}`, { id })

/** What the buttons of a patient's order do. */
export function useOrderSteps({ isReceived, cancel, reload }: Page) {
  const page = usePage()
  const { userId } = useUser()
  const numbers = useDict('DIAG_DRUG_ORDER_PHONE')
  // Kept apart from the question and the reload, so that the success text belongs to the request
  // alone.
  const receive = useSubmit(({ id }: DrugAdviceOrder) => confirmDiagDrugOrderReceive({ id, userId }), { success: '修改成功' })

  async function tellOfReturns() {
    const [number] = await numbers.choices()
    const text = `药品是特殊商品，根据国家相关法规，一经销售不能退换。如有疑问请联系电话：${number?.label ?? ''}`
    if (await confirm(text, { title: '提醒', confirmText: '拨打电话', cancelText: '确定' })) await callPharmacist()
  }

  const steps: Record<AdviceOrderStep, (order: DrugAdviceOrder) => unknown> = {
    用药建议: open('presc'),
    取消: cancel,
    取消并退款: cancel,
    去付款: open('submit'),
    去支付: ({ id }) => page.replace('/pages/patientIM/drugRemind/submit', { id }),
    完善信息: open('patientInfo'),
    联系客服: callPharmacist,
    查看物流: open('drugbag'),
    async 确认收货(order) {
      // A no ends the step here, with nothing sent and nothing reloaded. After a yes the reload
      // waits for the request, since orders read earlier could still show the old status.
      if (!(await isReceived())) return
      await receive(order)
      await reload()
    },
    售后提示: tellOfReturns,
  }
  return (step: AdviceOrderStep, order: DrugAdviceOrder) => steps[step](order)
}
