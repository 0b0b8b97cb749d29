import * as shopApi from '@/features/shop/api'
import { listedDrug } from '../engines/catalogue'
import { drugs } from '../tables/drugs'
import { shops } from '../tables/shops'
import { answer, pageOf } from '../wiring/answer'
import { paging } from '../wiring/fields'

const shuffled = <T>(rows: T[]) => rows.map(row => [Math.random(), row] as const).sort(([a], [b]) => a - b).map(([, row]) => row)

answer(shopApi.queryRandomDrugInfoList, paging, query => pageOf(shuffled(drugs), query, listedDrug))
answer(shopApi.querRandomShopList, paging, query =>
  pageOf(shuffled(shops), query, ({ id, shopName, files = '' }) => ({ id, nickName: shopName, fileImgs: [{ realAccessUrl: files, attachId: id }] })),
)
answer(shopApi.getDrugCount, () => drugs.length)
answer(shopApi.getShopCount, () => shops.length)
