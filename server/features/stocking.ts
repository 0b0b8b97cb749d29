/*
 * Connects the stocking calls of doctors, shops and makers to the stocking engine. Lists are
 * gathered by the caller's roles, narrowed by the filters and turned into replies by stockingFor,
 * which is given the caller as well as the order. Single orders are looked up with stockings.find
 * and the caller before they are shown or marked. The drug and doctor searches supply what a new
 * order is put together from, and the last calls tie a shop's sales to an order. Marks live on the
 * order itself, in markedBy, as ids of people.
 */
import { finds } from '@/common/search'
import { getPickingSumBySender } from '@/features/account/api'
import * as api from '@/features/stocking/api'
import { doctorDrug, medicinesNamed } from '../engines/advice/drugs'
import { keepPatient, listPatient, patientFor } from '../engines/patients'
import {
  cancelStocking,
  colleaguesOf,
  doctorsOfShop,
  fileStocking,
  registerSales,
  registrable,
  saleFor,
  salesOf,
  stockingFor,
  stockings,
  stockingsOf,
  tellOfNew,
  type Stocking,
} from '../engines/stocking'
import type { ShelfDrug } from '../tables/drugs'
import type { Person } from '../tables/people'
import { answer, pageOf } from '../wiring/answer'
import { amount, filled, flag, idNumber, listOf, oneOf, paging, quantity, text, usageRecord } from '../wiring/fields'

// --- orders -----------------------------------------------------------------------------------------

const filter = {
  keyword: text,
  patientId: text,
  beginPickingDate: text,
  endPickingDate: text,
  includeSellFlags: listOf(oneOf('INIT', 'DEAL', 'SELLED', 'CANCEL')),
  includePrescFlags: listOf(oneOf('INIT', 'DEAL', 'CANCEL')),
  ...paging,
}

/**
 * Takes the keyword first and returns the test for one order, so that it fits both the role lists
 * and the list of marked orders. The names of all drugs on the order are searched, too.
 */
const hasWord = (keyword: string) => (order: Stocking) =>
  finds(keyword, order.patientName, order.patientPhone, order.pickingOrderCode, order.diagnosisName, order.doctorName, ...order.dtl.map(({ drugName }) => drugName))

/**
 * The keys are names of api calls and the values the roles under which a caller sees an order. A
 * doctor or maker also sees the orders they created.
 */
const lists = { queryPickingListDoctorClient: ['doctor', 'creator'], queryPickingListShopClient: ['shop'], queryPickingListFactoryClient: ['maker', 'creator'] } as const
// Object.entries widens the keys to string; the cast restores them so that api[name] keeps its
// type.
for (const [name, roles] of Object.entries(lists) as [keyof typeof lists, (typeof lists)[keyof typeof lists]][]) {
  answer(api[name], filter, ({ keyword, patientId, beginPickingDate, endPickingDate, includeSellFlags, includePrescFlags, ...query }, caller) => {
    // Empty filters let everything pass. The start is inclusive and needs no test for emptiness,
    // because every string is >= ''. The end is exclusive and does need one, because no string is
    // < ''. An order dated exactly at the end is therefore left out. Once includePrescFlags is
    // filled, orders without a prescFlag drop out.
    const found = stockingsOf(caller, patientId, ...roles).filter(
      order =>
        hasWord(keyword)(order) &&
        order.pickingDate >= beginPickingDate &&
        (!endPickingDate || order.pickingDate < endPickingDate) &&
        (!includeSellFlags.length || includeSellFlags.includes(order.sellFlag)) &&
        (!includePrescFlags.length || (!!order.prescFlag && includePrescFlags.includes(order.prescFlag))),
    )
    return pageOf(found, query, order => stockingFor(caller, order))
  })
}
// Uses the roles of the doctor's list, so the count agrees with that list when no other filter is
// set.
answer(api.queryPickingListDoctorClientCnt, { patientId: text }, ({ patientId }, caller) => stockingsOf(caller, patientId, ...lists.queryPickingListDoctorClient).length)
answer(getPickingSumBySender, (_, caller) => ({ myPickingSum: stockings.of(caller, 'shop').length }))

answer(api.getPickingDetail, { id: text }, ({ id }, caller) => stockingFor(caller, stockings.find(caller, id)))
// markedBy is a set, so marking twice changes nothing. void keeps the set that add returns out of
// the reply.
answer(api.collectPicking, { id: text }, ({ id }, caller) => void stockings.find(caller, id).markedBy.add(caller.id))
answer(api.cancelCollectPicking, { id: text }, ({ id }, caller) => void stockings.find(caller, id).markedBy.delete(caller.id))
answer(api.cancelPicking, { id: text, cancelRemarks: filled }, ({ id, cancelRemarks }, caller) => cancelStocking(caller, id, cancelRemarks))

/**
 * dimDrugId is the key under which listed below sends a drug, so a line can be filled from a
 * search result.
 */
const line = usageRecord({ dimDrugId: text, drugNum: quantity, drugMethod: text, dosage: amount, dosageUnit: text, frequency: text, firstFlag: flag })
const order = {
  doctorId: text,
  patientId: text,
  dataFrom: oneOf('1', '2', '3'),
  patientAddress: filled,
  diagnosisName: filled,
  history: text,
  allergy: text,
  remarks: text,
  dtl: listOf(line),
}
// Filing comes first: if it throws, nobody is told of an order that does not exist.
answer(api.addPicking, order, (order, caller) => tellOfNew(fileStocking(caller, order)))

answer(api.addPatient, { patientName: text, idCard: idNumber, mobilePhone: text }, ({ patientName: userName, ...patient }, caller, { role }) => {
  // The patient is kept first because the id it yields is needed to list them and to read back the
  // reply. The api's patientName becomes userName, and both steps get the same role.
  const { id } = keepPatient(caller, { userName, ...patient }, role)
  listPatient(caller, id, true, role)
  return patientFor(caller, id)
})

// --- what they are put together from ----------------------------------------------------------------

answer(api.queryDoctorByDeptList, (_, caller) => colleaguesOf(caller))
answer(api.queryDoctorByShopList, { id: text, ...paging }, ({ id, ...query }) => pageOf(doctorsOfShop(id), query))

/**
 * Narrows what doctorDrug gives to the fields of the search lists and renames drugId to dimDrugId.
 * A field added to doctorDrug is not sent until it is named here.
 */
const listed = (drug: ShelfDrug) => {
  const { drugId: dimDrugId, drugName, spec, factoryName, price, drugMethod, dosage, dosageUnit, frequency } = doctorDrug(drug)
  return { dimDrugId, drugName, spec, factoryName, price, drugMethod, dosage, dosageUnit, frequency }
}
// The hospital's list holds prescription drugs alone. They are picked before paging, so that pages
// are not left with gaps; the two searches below apply no such filter.
answer(api.queryHospitalDrugInListByDoctorUserId, { keyword: text, ...paging }, ({ keyword, ...query }) =>
  pageOf(
    medicinesNamed(keyword).filter(({ otcType }) => otcType === 'Rx'),
    query,
    listed,
  ),
)
answer(api.queryShopdrugList, { drugName: text, ...paging }, ({ drugName, ...query }) => pageOf(medicinesNamed(drugName), query, listed))
answer(api.queryCompanyDrug, { searchKey: text, ...paging }, ({ searchKey, ...query }) => pageOf(medicinesNamed(searchKey), query, listed))

/**
 * Goes through all orders, not just those of the caller's roles: here the mark alone decides.
 */
const marked = ({ id }: Person) => stockings.all.filter(({ markedBy }) => markedBy.has(id))
answer(api.queryPickingListByCollection, { keyword: text, ...paging }, ({ keyword, ...query }, caller) =>
  pageOf(marked(caller).filter(hasWord(keyword)), query, order => stockingFor(caller, order)),
)

// --- their sales ------------------------------------------------------------------------------------

answer(api.queryOrderListByPatientInfo, { pickingId: text }, ({ pickingId }, caller) => registrable(caller, pickingId).map(saleFor(stockings.find(caller, pickingId))))
answer(api.dealSell, { pickingOrderId: text, sellOrderId: listOf(text) }, ({ pickingOrderId, sellOrderId }, caller) => registerSales(caller, pickingOrderId, sellOrderId))
// Shows the sales already registered for the order, where queryOrderListByPatientInfo offers those
// that can be. saleFor(order) returns the function that maps each sale.
answer(api.getPickingSellDetail, { id: text }, ({ id }, caller) => {
  const order = stockings.find(caller, id)
  return salesOf(order).map(saleFor(order))
})
