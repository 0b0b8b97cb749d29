/*
 * Lets callers list, edit and delete their mail addresses and ask what freight to one of them
 * costs, handing the caller on to the engine each time.
 */
import * as api from '@/features/addresses/api'
import { addressesOf, deleteAddress, freightTo, ownAddress, saveAddress } from '../engines/addresses'
import { answer, pageOf } from '../wiring/answer'
import { filled, flag, mobile, paging, text } from '../wiring/fields'

answer(api.queryMailAddressList, paging, (query, caller) => pageOf(addressesOf(caller), query))
answer(api.getMailAddress, { id: text }, ({ id }, caller) => ownAddress(caller, id))
// The names of province and city must be filled, while the area and the codes are plain text. The
// readVersion is split off, so it reaches saveAddress as its own argument and not as part of the
// address.
answer(
  api.editMailAddress,
  {
    id: text,
    receiveUserName: filled,
    receivePhone: mobile,
    provinceCode: text,
    provinceName: filled,
    cityCode: text,
    cityName: filled,
    areaCode: text,
    areaName: text,
    areaInitCode: text,
    addressDetail: filled,
    defaultFlag: flag,
    readVersion: text,
  },
  ({ readVersion, ...address }, caller) => saveAddress(caller, address, readVersion),
)
answer(api.deleteMailAddress, { id: text }, ({ id }, caller) => deleteAddress(caller, id))
// Looks the address up as the caller's own first; the freight is worked out from that result, not
// from anything else in the request.
answer(api.getExpressAmount, { id: text }, ({ id }, caller) => freightTo(ownAddress(caller, id)))
