import { getPickingSumBySender } from '@/features/account/api'
import * as api from '@/features/stocking/api'
import { stockings } from '../tables/stocking'
import { answer, pageOf } from '../wiring/answer'
import { paging } from '../wiring/fields'

answer(api.queryPickingListDoctorClient, paging, (query, { id }) => pageOf(stockings.filter(({ doctorId }) => doctorId === id), query))
answer(api.queryPickingListShopClient, paging, (query, caller) => pageOf(stockings.filter(({ shopId }) => shopId === caller.shopId), query))
answer(api.queryPickingListFactoryClient, paging, (query, caller) => pageOf(stockings.filter(({ factoryId }) => factoryId === caller.factoryId), query))

answer(getPickingSumBySender, (_, caller) => ({ myPickingSum: stockings.filter(({ shopId }) => shopId === caller.shopId).length }))
