/*
 * Registers the answers for the drug cart, the requests for drugs made from it, and the hot
 * questions. Cart and requests belong to the signed-in caller, who is handed to each engine call,
 * while the questions are open to anyone. The field readers check the input first, so the handlers
 * mostly rename and reshape it for the engine.
 */
import { finds } from '@/common/search'
import * as api from '@/features/finder/api'
import { cartLinesOf, detailOf, dropLines, requireDrugs, requirementOf, requirements, wish } from '../engines/requirements'
import { hotQuestions } from '../tables/finder'
import { answer, answerAnyone, gone, pageOf } from '../wiring/answer'
import { count, filled, flag, listOf, mobile, oneOf, paging, quantity, record, text } from '../wiring/fields'
import { storedPath } from '../wiring/files'

answer(api.queryOrderCartList, paging, (query, caller) => pageOf(cartLinesOf(caller), query))
// The last argument is the reverse of the flag: addFlag '1' passes false, anything else passes
// true.
answer(api.setWished, { drugId: filled, drugNum: count, addFlag: flag }, ({ drugId, drugNum, addFlag }, caller) => wish(caller, drugId, drugNum, addFlag !== '1'))
answer(api.deleteOrderCart, { ids: listOf(filled, 1000) }, ({ ids }, caller) => dropLines(caller, ids))

/**
 * Name and telephone have their own readers, but the address parts and shopId may arrive empty.
 * Nothing here checks them against deliveryType.
 */
const receiver = { receiveUserName: filled, receivePhone: mobile, provinceName: text, cityName: text, areaName: text, addressDetail: text, shopId: text }
/**
 * Each line needs a drugId and a quantity, and a list may hold up to 1000 lines, the same bound as
 * for deleting from the cart.
 */
const wanted = listOf(record({ drugId: filled, drugNum: quantity }), 1000)
answer(
  api.addRequire,
  { deliveryType: oneOf('SELF_RAISE', 'DELIVERY_MAIL'), reqDesc: text, imgIds: listOf(text, 3), dtls: wanted, fromCart: flag, ...receiver },
  ({ imgIds, dtls, fromCart, ...asked }, caller) =>
    requireDrugs(caller, { ...asked, wanted: dtls, fromCart: fromCart === '1', fileList: imgIds.map(id => ({ id, originFileUrl: storedPath(id) })) }),
)
answer(api.queryRequireList, paging, (query, caller) => pageOf(requirements.of(caller), query, requirementOf))
answer(api.getRequireDtl, { id: filled }, ({ id }, caller) => detailOf(requirements.find(caller, id)))

answerAnyone(api.searchHotQuestionList, { keyword: text, ...paging }, ({ keyword, ...query }) =>
  pageOf(
    hotQuestions.filter(({ questionTitle }) => finds(keyword, questionTitle)),
    query,
  ),
)
// Ids are compared exactly, and an unknown one ends in gone.
answerAnyone(api.getHotQuestionDetail, { id: filled }, ({ id }) => hotQuestions.find(question => question.id === id) ?? gone('问题不存在'))
