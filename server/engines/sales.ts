import { addDays, formatDate, startOfDay } from '@/common/dates'
import { costOf, yuan } from '@/common/money'
import { drugs, type ShelfDrug } from '../tables/drugs'
import type { Person } from '../tables/people'
import { downloads, sales, type Sale } from '../tables/sales'
import { shops } from '../tables/shops'
import { keepFile } from '../wiring/files'
import { gone } from '../wiring/refusal'

// What is sold of a factory's products. All figures are counted from the single sales.

/** The shops that sell the factories' products. */
export const sellingShops = shops.slice(0, 3)
export const productsOf = ({ factoryName }: Person) => drugs.filter(drug => drug.factoryName === factoryName)

/** A product of the representative who asks. */
export const productOf = (seller: Person, drugId: string) => productsOf(seller).find(({ id }) => id === drugId) ?? gone('产品不存在')

const today = () => startOfDay(new Date())
const dayOf = (daysAgo: number) => formatDate(addDays(new Date(), -daysAgo), 'yyyy-MM-dd')

/** The sales of a product on the last so many days, up to yesterday. */
export const soldWithin = (drugId: string, days: number) =>
  sales.filter(sale => sale.drugId === drugId && sale.time < today().getTime() && sale.time >= addDays(today(), -days).getTime())

const countOf = (found: Sale[]) => found.reduce((sum, { status, drugCnt }) => sum + (status === '1' ? drugCnt : -drugCnt), 0)
const amountOf = (count: number, { price }: ShelfDrug) => yuan(costOf(price, count))

export function yesterdayOf(drug: ShelfDrug) {
  const salesNumber = countOf(soldWithin(drug.id, 1))
  return { salesNumber, salesAmount: salesNumber ? amountOf(salesNumber, drug) : undefined }
}

/** The figures of each of the last days, yesterday's last. */
export function dayByDay(drug: ShelfDrug, length: number) {
  const byDay = new Map<string, Sale[]>(Array.from({ length }, (_, place) => [dayOf(length - place), []]))
  for (const sale of soldWithin(drug.id, length)) byDay.get(formatDate(new Date(sale.time), 'yyyy-MM-dd'))?.push(sale)
  const days = [...byDay.keys()]
  const counts = [...byDay.values()].map(countOf)
  return { days, salesNumber: counts, salesAmount: counts.map(count => amountOf(count, drug)) }
}

// --- files of sales ---------------------------------------------------------------------------------

/** How long the server prepares a file, in ms. */
const PREPARING = 5000

const cell = (value: string | number) => `"${String(value).replace(/"/g, '""')}"`

/** The sales of a request as a table of texts, the oldest first. */
function tableOf({ drugIds, queryStartDate, queryEndDate }: (typeof downloads)[number]) {
  const rows = sales
    .filter(
      ({ drugId, time }) => drugIds.includes(drugId) && formatDate(new Date(time), 'yyyy-MM-dd') >= queryStartDate && formatDate(new Date(time), 'yyyy-MM-dd') <= queryEndDate,
    )
    .reverse()
    .map(({ drugId, shopId, status, drugCnt, time }) => {
      const drug = drugs.find(({ id }) => id === drugId)!
      const count = status === '1' ? drugCnt : -drugCnt
      return [formatDate(new Date(time), 'yyyy-MM-dd hh:mm'), drug.drugName, drug.spec, shops.find(({ id }) => id === shopId)!.shopName, count, amountOf(count, drug)]
    })
  return [['时间', '药品', '规格', '门店', '数量', '金额'], ...rows].map(row => row.map(cell).join(',')).join('\n')
}

const files = new Map<string, string>()
/** By this mark Excel knows the Chinese letters of a table. */
const UTF8 = '\uFEFF'

/** A request as its representative sees it; its file is written when it is first seen complete. */
export function downloadOf(request: (typeof downloads)[number]) {
  const { id, drugNames, queryStartDate, queryEndDate, askedAt } = request
  if (Date.now() - askedAt >= PREPARING && !files.has(id)) files.set(id, keepFile(new TextEncoder().encode(UTF8 + tableOf(request)), 'text/csv').realAccessUrl)
  return { id, drugNames, queryStartDate, queryEndDate, fileStatus: files.has(id) ? 'BUILD_COMPLETE' : 'BUILDING', fileUrl: files.get(id) }
}
