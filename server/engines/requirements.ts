/*
 * Keeps two things in memory: a wish cart for each user, and the requirements that users send to
 * the pharmacies. The cart stores only drug ids and numbers, and the catalogue supplies the rest
 * when it is read. requireDrugs checks a request, copies the drugs' details into it, files it with
 * status '0' and, if it came from the cart, takes the asked numbers out. The pharmacy's answer
 * then moves it to '1' and notifies the user. requirementOf and detailOf cut the stored record
 * down to what may be shown.
 */
import { timeStamp } from '@/common/dates'
import type { MailAddress } from '@/features/addresses/records'
import type { DrugRequirement, RequirementDetail, RequirementLine, WishCartLine } from '@/features/finder/records'
import { newId, numberFrom } from '../tables/ids'
import type { Person } from '../tables/people'
import { refuse } from '../wiring/answer'
import { answeredWhile } from '../wiring/once'
import { drugOf } from './catalogue'
import { tellOfShop } from './customers'
import { notify } from './notify'
import { OrderKind, type Moves } from './orders'
import { shopSeenFrom } from './shops'

// The drugs that users collect in their wish carts, and what they ask the pharmacies for.

// --- the cart ---------------------------------------------------------------------------------------

/** Each user's, the drug added last first. */
const carts = new Map<string, { id: string; drugId: string; drugNum: number }[]>()
const MOST = 999

/**
 * Somebody without a cart gets a new empty list that is not stored, so a first line has to go in
 * through carts.set.
 */
const cartOf = ({ id }: Pick<Person, 'id'>) => carts.get(id) ?? []

export const cartLinesOf = (caller: Person) =>
  cartOf(caller).map(({ id, drugId, drugNum }): WishCartLine => {
    const { drugName, spec, factoryName, packageUnit, drugImgUrl } = drugOf(drugId)
    return { id, drugId, drugNum, drugName, spec, factoryName, packageUnit, drugImgUrl }
  })

/** Sets how many of a drug somebody wants, or adds to them. */
export function wish(caller: Pick<Person, 'id'>, drugId: string, drugNum: number, adds = false) {
  const cart = cartOf(caller)
  const line = cart.find(line => line.drugId === drugId)
  // With 3 in the cart and a drugNum of 2, adds makes it 5, and otherwise 2 replaces the 3. A
  // result of 0 removes the line further down.
  const wanted = (adds && line ? line.drugNum : 0) + drugNum
  // Stands before any change, so a refused number leaves the cart as it was: 998 and 2 more would
  // be 1000.
  if (wanted > MOST) refuse(`每种药品最多${MOST}件`)
  // Looks the line up afresh whenever it is called, since the cart's array may have been replaced
  // by then; it gives undefined once the line is gone.
  answeredWhile(() => cartOf(caller).find(line => line.drugId === drugId)?.drugNum)
  if (!wanted)
    return void carts.set(
      caller.id,
      cart.filter(other => other !== line),
    )
  // A drug already in the cart keeps its line id and its place; only a new one goes to the front.
  if (line) line.drugNum = wanted
  else carts.set(caller.id, [{ id: `cart${newId()}`, drugId: drugOf(drugId).id, drugNum: wanted }, ...cart])
}

/**
 * The ids are those of cart lines, not of drugs. Ids that match nothing are passed over.
 */
export const dropLines = (caller: Person, ids: string[]) =>
  void carts.set(
    caller.id,
    cartOf(caller).filter(({ id }) => !ids.includes(id)),
  )

/** No pharmacy calls a user who has left. */
export const leaveRequirements = ({ id }: Person) => {
  // filter builds a list of its own, so splicing the shared one inside the loop skips nobody.
  // Requirements that were already answered stay.
  for (const wanted of requirements.all.filter(({ cloudUserId, respStatus }) => cloudUserId === id && respStatus === '0'))
    requirements.all.splice(requirements.all.indexOf(wanted), 1)
}

// --- requirements -----------------------------------------------------------------------------------

type Stored = DrugRequirement & {
  cloudUserId: string
  drugList: RequirementLine[]
  fileList: { id: string; originFileUrl: string }[]
  /**
   * Leaves out the fields that the requirement itself holds, so that they are stored once;
   * detailOf puts them back in.
   */
  mainInfo: Omit<RequirementDetail['mainInfo'], keyof DrugRequirement>
}

export const requirements = new OrderKind(
  '愿望',
  'respStatus',
  { customer: ({ id }: Person, { cloudUserId }: Stored) => cloudUserId === id },
  {
    // Nobody can take one back.
    cancel: { from: [] },
    answer: { from: ['0'], to: '1' },
  },
  ({ cloudUserId }) => tellOfShop(cloudUserId),
)

requirements.watch({
  // Without listed drugs the joined names are an empty text, and the user's own words stand in.
  describe: ({ mainInfo, drugList, reqDesc }) => `${mainInfo.reqOrderCode}　${drugList.map(({ drugName }) => drugName).join('、') || reqDesc}`,
  moves: (requirement): Moves => (requirement.respStatus === '0' ? { 药房响应: () => respond(requirement) } : {}),
})

function respond(requirement: Stored) {
  // Comes before the notice: if the step throws, the user is not told of an answer.
  requirements.take('answer', requirement)
  notify(requirement.cloudUserId, {
    msgType: '1',
    msgTitle: '愿望清单',
    msgContent: '药房已响应您的愿望，请留意来电',
    msgUrl: `/pages/online-medicine/demand/detail?id=${requirement.id}`,
  })
}

/**
 * Names each field instead of spreading the record, which keeps the user's id, the drug list and
 * mainInfo out of the result.
 */
export const requirementOf = ({ id, receiveUserName, deliveryType, respStatus, reqDesc, fileList, submitDate }: Stored): DrugRequirement => ({
  id,
  receiveUserName,
  deliveryType,
  respStatus,
  reqDesc,
  fileList,
  submitDate,
})
/**
 * The status and contact fields are read from the requirement at each call, so mainInfo shows the
 * present status. Of the files only the URLs are passed on.
 */
export const detailOf = ({ mainInfo, fileList, drugList, ...requirement }: Stored) => {
  const { receiveUserName, deliveryType, respStatus, reqDesc, submitDate } = requirement
  return { mainInfo: { ...mainInfo, receiveUserName, deliveryType, respStatus, reqDesc, submitDate }, fileList: fileList.map(({ originFileUrl }) => ({ originFileUrl })), drugList }
}

interface Asked
  extends Pick<DrugRequirement, 'deliveryType' | 'reqDesc' | 'receiveUserName'>, Pick<MailAddress, 'receivePhone' | 'provinceName' | 'cityName' | 'areaName' | 'addressDetail'> {
  fileList: Stored['fileList']
  wanted: { drugId: string; drugNum: number }[]
  /** They were collected in the cart, and not asked for beside it. */
  fromCart?: boolean
  /**
   * Counts only when the drugs are fetched; by mail it is ignored and the address parts are needed
   * instead.
   */
  shopId: string
}

/** Takes what somebody asks for. Its drugs are those of the catalogue; those from the cart leave it, as many as were asked for. */
export function requireDrugs(caller: Person, { wanted, fromCart, shopId, reqDesc, fileList, deliveryType, receiveUserName, receivePhone, ...place }: Asked) {
  const byMail = deliveryType === 'DELIVERY_MAIL'
  if (!receiveUserName.trim()) refuse('请先填写联系人姓名')
  if (byMail ? !place.provinceName || !place.addressDetail : !shopId) refuse(byMail ? '请先添加收货地址' : '请先选择自提门店')
  // Either a description or one listed drug is enough; a description of blanks counts as none.
  if (!reqDesc?.trim() && !wanted.length) refuse('请简述您的需求，如想买的药品名称')
  // The details are copied, so a later change in the catalogue does not alter what was asked for.
  const drugList = wanted.map(({ drugId, drugNum }): RequirementLine => {
    const { drugName, spec: drugSpec, factoryName: drugFactory, packageUnit, drugImgUrl } = drugOf(drugId)
    return { id: `line${newId()}`, drugId, drugNum, drugName, drugSpec, drugFactory, packageUnit, drugImgUrl }
  })
  const shop = byMail ? undefined : shopSeenFrom(shopId)
  // One id serves both the record and its order code, so the two belong together recognisably.
  const id = newId()
  requirements.add({
    id: `need${id}`,
    cloudUserId: caller.id,
    receiveUserName,
    deliveryType,
    respStatus: '0',
    reqDesc,
    fileList,
    drugList,
    submitDate: timeStamp(),
    mainInfo: {
      ...(byMail ? place : { provinceName: '', cityName: '', areaName: '', addressDetail: '' }),
      receivePhone,
      shopName: shop?.shopName,
      shopAddress: shop?.address,
      reqOrderCode: numberFrom('YW', id),
    },
  })
  if (!fromCart) return
  // With 5 in the cart and 3 asked for, 2 remain; a drug that was not asked for loses 0. Lines
  // that come to 0 or less are filtered out below. This runs after the requirement is stored, so a
  // refused request leaves the cart whole.
  const left = cartOf(caller).map(line => ({ ...line, drugNum: line.drugNum - (wanted.find(({ drugId }) => drugId === line.drugId)?.drugNum ?? 0) }))
  carts.set(
    caller.id,
    left.filter(({ drugNum }) => drugNum > 0),
  )
}
