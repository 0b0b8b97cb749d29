/*
 * Binds the button labels of an advised-drug order to their actions and hands the table to the
 * shared `useOrderSteps`. `stepsOf` gets the order together with `place`, so the steps can differ
 * between the list and the order's own page. Most labels open a page, call the pharmacist or run
 * the caller's `cancel`; receiving the drugs is instead given as a question, a request and a
 * success text.
 */
import { $navigateTo } from '@/common/ui'
import { useDict } from '@/components/useDict'
import { useOrderSteps } from '@/components/useOrderSteps'
import { callPharmacist } from '@/features/advice/callPharmacist'
import { confirm } from '@/platform/notices'
import { usePage } from '@/platform/page'
import { confirmDiagDrugOrderReceive } from './api'
import { stepsOf, subjectOf, type AdviceOrderStep } from './orderSteps'
import type { DrugAdviceOrder } from './records'

interface Place {
  place: 'list' | 'page'
  cancel: (order: DrugAdviceOrder) => unknown
  reload: () => unknown
}

const open =
  (page: 'presc' | 'submit' | 'patientInfo' | 'drugbag') =>
  ({ id }: DrugAdviceOrder) =>
    $navigateTo(`/pages/patientIM/drugRemind/${page}`, { id })

/** What the buttons of a patient's order of advised drugs do. */
export function useAdviceSteps({ place, cancel, reload }: Place) {
  const page = usePage()
  const numbers = useDict('DIAG_DRUG_ORDER_PHONE')

  async function tellOfReturns() {
    const [number] = await numbers.choices()
    // With no entry in the dictionary the text ends after the colon, and the call can still be
    // made.
    const text = `药品是特殊商品，根据国家相关法规，一经销售不能退换。如有疑问请联系电话：${number?.label ?? ''}`
    if (await confirm(text, { title: '提醒', confirmText: '拨打电话', cancelText: '确定' })) await callPharmacist()
  }

  return useOrderSteps<DrugAdviceOrder, AdviceOrderStep>({
    open: order => stepsOf(order, place),
    reload,
    steps: {
      用药建议: open('presc'),
      取消: cancel,
      取消并退款: cancel,
      去付款: open('submit'),
      // Leads to the same page as 去付款, but that page takes this one's place.
      去支付: ({ id }) => page.replace('/pages/patientIM/drugRemind/submit', { id }),
      完善信息: open('patientInfo'),
      联系客服: callPharmacist,
      查看物流: open('drugbag'),
      售后提示: tellOfReturns,
      确认收货: {
        ask: order =>
          confirm('为了保证你的售后权益，请收到商品确认无误后再确认收货', { title: '确认收到货了吗', about: subjectOf(order), confirmText: '确认收货', cancelText: '暂不收货' }),
        send: ({ id }) => confirmDiagDrugOrderReceive({ id }),
        success: '修改成功',
      },
    },
  })
}
