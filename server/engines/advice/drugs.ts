/*
 * Builds the record from which a doctor picks a drug, afresh from the shelf drug at each call,
 * with stock and usage looked up by drug id.
 */
import type { DoctorDrug } from '@/features/advice/records'
import type { DrugUsage } from '@/common/usage'
import { specialKinds, type ShelfDrug } from '../../tables/drugs'
import { drugsNamed, nearbyOf } from '../catalogue'

// The drugs that doctors may advise: the medicines of the catalogue, with their leaflets' usage and the nearest shop's stock.

const usage = (drugMethod: string, dosage: number, dosageUnit: string, frequency: string): DrugUsage => ({ drugMethod, dosage, dosageUnit, frequency })

/** Of the others the doctor says it. */
const usages: Record<string, DrugUsage> = {
  g01: usage('饭后口服', 1, '片', '每日两次'),
  g02: usage('嚼服', 1, '片', '每日三次'),
  g06: usage('饭前口服', 1, '片', '每日一次'),
  g07: usage('口服', 1, '片', '每日一次'),
  g10: usage('口服', 1, '片', '每晚一次'),
  g12: usage('饭前口服', 1, '片', '每日一次'),
  g16: usage('饭后口服', 1, '粒', '每日两次'),
  g24: usage('口服', 1, '片', '每日一次'),
}
/**
 * Counts that replace the usual 60: g05 shows 1, but still 0 when no nearby shop is found.
 */
const scarce: Record<string, number> = { g02: 2, g05: 1 }

/**
 * Any other value of missing, undefined included, counts as on sale.
 */
export const statusOf = ({ missing }: ShelfDrug) => (missing === 'OUT_OF_STOCK' ? '0' : '1')

/**
 * The usage is spread in last; g05 has no entry, so its record simply lacks those fields.
 */
export function doctorDrug(drug: ShelfDrug): DoctorDrug {
  const { id, drugName, spec, factoryName, packageUnit, price, drugImgUrl, otcType } = drug
  const [shop] = nearbyOf(drug).nearShopList ?? []
  return {
    drugId: id,
    drugName,
    spec,
    factoryName,
    brand: factoryName,
    packageUnit,
    price,
    drugImgUrl,
    otcType,
    specialDrugTypeStr: specialKinds[id],
    status: statusOf(drug),
    drugCnt: shop ? (scarce[id] ?? 60) : 0,
    shopName: shop?.shopName,
    ...usages[id],
  }
}

/**
 * A drug without an otcType passes the filter too.
 */
export const medicinesNamed = (keyword: string) => drugsNamed(keyword).filter(({ otcType }) => otcType !== 'OTHER')
