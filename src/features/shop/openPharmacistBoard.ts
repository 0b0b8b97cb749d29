import { $linkPhIM, askForPharmacist } from '@/features/links/serviceLinks'
import { openGuestbook } from '@/platform/chat'
import { pharmacistBoard } from '@/store/chats'
import type { Drug, SentDrug } from './records'

/** A drug as a card in a chat. */
export const drugCardOf = ({ id, otcType, drugName, price, spec, packageUnit, factoryName, picture }: Drug): SentDrug => ({
  id,
  otcType,
  drugName,
  price: typeof price === 'number' ? price : '',
  spec,
  packageUnit,
  factoryName,
  productImgUrl: picture,
})

interface Asked {
  /** The pharmacist who handles an order or a wish; without one the user's own is asked. */
  dealUserId?: string
  dealUserName?: string
  /** Goes along as a card. */
  drug?: Drug
}

/** Opens the board of a pharmacist, or says why it can't. */
export function openPharmacistBoard({ dealUserId, dealUserName, drug }: Asked = {}) {
  const card = drug && drugCardOf(drug)
  if (!dealUserId) return $linkPhIM(board => openGuestbook({ ...board, drug: card }), askForPharmacist)
  return openGuestbook(pharmacistBoard({ doctorUserId: dealUserId, doctorName: dealUserName || '处理药师' }, card))
}
