import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import * as presc from '@/common/endpoints/presc'
import type { Flag, PageQuery, PageResult } from '@/common/records'
import type { DeliveryType, MailAddress } from '@/features/addresses/records'
import type { DrugRequirement, HotQuestion, RequirementDetail, WishCartLine } from './records'

const cart = actsOn('wishCart')
const requirements = actsOn('requirements')

// --- the wish cart ----------------------------------------------------------------------------------

export const queryOrderCartList = post<PageQuery & { id: string }, PageResult<WishCartLine>>(presc.queryOrderCartList, 'userId')

interface Counted {
  cloudUserId: string
  drugId: string
  drugNum: number
}
/** Sets how many of a drug are wanted; with 0 it leaves the cart. */
export const setWished = cart.postChange<Counted & { addFlag: '1' }, null>(presc.editOrderCart)
/** Adds so many to those that are there. */
export const addWished = cart.postOnce<Counted, null>(presc.editOrderCart)
export const deleteOrderCart = cart.postRemoval<{ ids: string[] }>(presc.deleteOrderCart)

// --- requirements -----------------------------------------------------------------------------------

export const queryRequireList = post<PageQuery & { id: string }, PageResult<DrugRequirement>>(presc.queryRequireList, 'userId')
export const getRequireDtl = post<{ id: string }, RequirementDetail>(presc.getRequireDtl, 'userId')

/** Where it is to go: to one of the user's addresses, or to a pharmacy where somebody fetches it. */
interface NewRequirement extends Partial<Omit<MailAddress, 'id' | 'cloudUserId' | 'defaultFlag'>> {
  cloudUserId: string
  dataBelong: 'ZTQ'
  sourceFrom: 'APP'
  reqFromRole: string
  reqDesc: string
  /** The ids of uploaded pictures. */
  imgIds: string[]
  dtls: { drugId: string; drugName: string; drugNum: number; drugSpec: string; drugFactory: string }[]
  /** "1" where these drugs are to leave the cart. */
  fromCart?: Flag
  deliveryType: DeliveryType
  addressAddFlag: Flag
  addressId?: string
  shopId?: string
  receiveUserName: string
  receivePhone: string
}
/** Asks the pharmacies. */
export const addRequire = requirements.postOnce<NewRequirement, null>(presc.addRequire)

// --- help -------------------------------------------------------------------------------------------

export const searchHotQuestionList = post<PageQuery & { keyword: string }, PageResult<HotQuestion>>(base.searchHotQuestionList)
export const getHotQuestionDetail = post<{ id: string }, HotQuestion>(base.getHotQuestionDetail)
