import type { Component } from 'vue'
import { type PageQuery, rowsOf } from '@/common/records'
import { newsCatalogId } from '@/common/settings'
import { $navigateTo } from '@/common/ui'
import { fetched } from '@/components/fetched'
import { useNews } from '@/components/useNews'
import { queryArticleList } from '@/features/articles/api'
import { queryDrugOrderListBySender } from '@/features/delivery/api'
import DeliveryRow from '@/features/delivery/DeliveryRow.vue'
import DrugTeaser from '@/features/finder/DrugTeaser.vue'
import { queryUserSelfDrugNotifyList } from '@/features/plans/api'
import ReminderRow from '@/features/plans/ReminderRow.vue'
import { useReminderNews } from '@/features/plans/useReminderNews'
import { querySellerDrugsList, querySellerDrugStockList, querySenderDrugStockList } from '@/features/sales/api'
import SalesRow from '@/features/sales/SalesRow.vue'
import StockCard from '@/features/sales/StockCard.vue'
import { getDrugCount, getShopCount, queryRandomDrugInfoList, querRandomShopList } from '@/features/shop/api'
import { queryStockings } from '@/features/stocking/queryStockings'
import StockingCard from '@/features/stocking/StockingCard.vue'
import type { PlainAddress } from '@/platform/pages'
import type { Role } from '@/store/records'
import { useUser } from '@/store/user'
import AdviserCard from './AdviserCard.vue'
import { queryDoctorInfoList } from './api'

/** A section of the staff's home: a query, and the component that shows each of its rows. */
export interface Widget {
  title: string
  /** The page with the whole list. */
  more?: PlainAddress
  row: Component
  /** The props of every row. */
  rows: () => Promise<object[]>
  /** Hears that its rows have changed before the user's eyes. */
  news?: (reload: () => unknown) => void
  /** Each answer has other rows: they change only when the user asks for it, not on each return. */
  random?: boolean
  /** The rows stand side by side. */
  across?: boolean
  /** The room that the rows usually take, in rpx. */
  height: number
  /** A tile that adds a row; with `across` always there, else in the place of an empty list. */
  add?: { text: string; page: PlainAddress }
}

type PropsOf<C> = C extends new (...args: never) => { $props: infer Props } ? Props : never
const widget = <C extends Component>(definition: Widget & { row: C; rows: () => Promise<PropsOf<C>[]> }): Widget => definition

const firstPage: PageQuery = { pageNo: 1, pageSize: 10 }
const own = () => ({ id: useUser().userId })

const recommended = (doctorServiceType: 'DOCTOR' | 'PHARMACIST') =>
  queryDoctorInfoList({ recommendFlag: '1', pageNo: 1, pageSize: 3, doctorServiceType }).then(rowsOf, () => undefined)

async function someShops() {
  const shops = await querRandomShopList({ pageNo: 1, pageSize: 3 }).then(rowsOf, () => undefined)
  return shops?.map(({ id, nickName, fileImgs }) => ({ id, doctorName: nickName, headImgUrl: fileImgs?.[0]?.realAccessUrl }))
}

const widgets = {
  advisory: widget({
    title: '在线咨询',
    height: 260,
    row: AdviserCard,
    random: true,
    across: true,
    async rows() {
      const [doctors, pharmacists, shops] = await Promise.all([recommended('DOCTOR'), recommended('PHARMACIST'), someShops()])
      return [
        { kind: '医生', advisers: doctors, seconds: 15, open: () => $navigateTo('/pages/remotePresc/doctor') },
        { kind: '药师', advisers: pharmacists, seconds: 10, open: () => $navigateTo('/pages/remotePresc/ph') },
        { kind: '门店', advisers: shops, seconds: 12, open: shop => $navigateTo('/pages/online-medicine/shop/detail', { ...shop }) },
      ]
    },
  }),
  news: widget({
    title: '健康资讯',
    height: 700,
    more: '/pages/normal/article/index',
    // With all that shows markup, which the staff's own sections don't need.
    row: fetched(() => import('@/features/articles/ArticleItem.vue')),
    rows: async () =>
      rowsOf(await queryArticleList({ ...firstPage, catalogId: newsCatalogId }))
        .slice(0, 3)
        .map((article, index) => ({ article, large: !index })),
  }),
  order: widget({
    title: '订单配送',
    height: 460,
    more: '/pages/shop/order/index',
    news: reload => useNews('CMD_DELIVERY', reload),
    row: DeliveryRow,
    rows: async () =>
      rowsOf(await queryDrugOrderListBySender(firstPage))
        .slice(0, 5)
        .map(order => ({ order })),
  }),
  sales: widget({
    title: '销售管理',
    height: 900,
    more: '/pages/sales/index',
    row: SalesRow,
    rows: async () => rowsOf(await querySellerDrugsList({ ...firstPage, ...own() })).map(product => ({ product })),
  }),
  remind: widget({
    title: '用药提醒',
    height: 200,
    more: '/pages/drug-remind/index',
    row: ReminderRow,
    news: useReminderNews,
    add: { text: '添加用药提醒', page: '/pages/drug-remind/add' },
    rows: async () => ((await queryUserSelfDrugNotifyList(own())) ?? []).map(reminder => ({ reminder })),
  }),
  inventory: widget({
    title: '库存管理',
    height: 200,
    more: '/pages/inventory/index',
    row: StockCard,
    across: true,
    async rows() {
      const { role, userInfo } = useUser()
      const { id } = own()
      const stock = await (role === 'SENDER'
        ? querySenderDrugStockList({ ...firstPage, shopId: userInfo.shopId, senderId: id })
        : querySellerDrugStockList({ ...firstPage, sellerId: id }))
      return rowsOf(stock).map(drug => ({ drug }))
    },
  }),
  stocking: widget({
    title: '备货订单',
    height: 200,
    more: '/pages/stocking/index',
    news: reload => useNews('CMD_STOCKING', reload),
    row: StockingCard,
    across: true,
    add: { text: '添加', page: '/pages/stocking/add' },
    rows: async () => rowsOf(await queryStockings(firstPage)).map(stocking => ({ stocking })),
  }),
  shop: widget({
    title: '在线找药',
    height: 400,
    row: DrugTeaser,
    random: true,
    async rows() {
      const drugs = rowsOf(await queryRandomDrugInfoList({ pageNo: 1, pageSize: 9 }))
      if (!drugs.length) return []
      const { id } = own()
      const [drugCount, shopCount] = await Promise.all([getDrugCount({ id }).catch(() => undefined), getShopCount({ id }).catch(() => undefined)])
      return [{ drugs, drugCount, shopCount }]
    },
  }),
}

/** The sections of each role. Those of patients also serve staff whose own record could not be loaded. */
export const sectionsOf: Record<Role, Widget[]> = {
  NORMAL: [widgets.advisory, widgets.news, widgets.remind],
  SENDER: [widgets.order, widgets.stocking, widgets.inventory],
  SELLER: [widgets.sales, widgets.stocking, widgets.inventory],
  DOCTOR: [],
}
