import { computed, watch } from 'vue'
import { useLoad } from '@/components/useLoad'
import { useUser } from '@/store/user'
import { drugAccessRecord, getDrugInfoDetailShowByDrugId, getDrugInfoDetailShowBySkuId } from '../api'
import { openPharmacistBoard } from '../openPharmacistBoard'
import { toDrug, type CatalogDrug, type Drug } from '../records'
import { usePlace } from '../usePlace'
import { partnerPictures } from './partner'

/** What a drug's own page tells of it: at once what its list knew, then what each server adds. */
export function useDrugDetail(id: string, known: CatalogDrug = { drugName: '' }) {
  const detail = useLoad(() => getDrugInfoDetailShowByDrugId({ id }))
  const nearby = useLoad(async () => getDrugInfoDetailShowBySkuId({ queryParam: id, ...(await place()) }), { report: false })
  const place = usePlace(nearby.reload)
  const partner = useLoad(() => partnerPictures(id), { report: false })
  for (const part of [detail, nearby, partner]) void part.reload()

  watch(
    () => detail.data,
    found => {
      if (!found) return
      drugAccessRecord({ tenementId: 1, dimDrugId: id, dimDrugName: found.drugName, createBy: useUser().userId }).catch(() => {})
      // The network is back.
      if (nearby.error) void nearby.reload()
    },
  )

  const written = computed(() => detail.data ?? known)
  const pictures = computed(() => {
    const own = detail.data?.fileList?.map(({ originFileUrl }) => originFileUrl) ?? []
    if (own.length) return own
    return detail.data && partner.data?.length ? partner.data : [toDrug(written.value).picture || nearby.data?.productImgUrl || '']
  })
  const drug = computed((): Drug => {
    const { tradeName = '', packageUnit } = nearby.data ?? {}
    const drug = toDrug(written.value)
    return { ...drug, id, tradeName: drug.tradeName || tradeName, packageUnit: packageUnit || drug.packageUnit, picture: pictures.value[0] }
  })
  return {
    /** As the shop sells it. */
    detail,
    drug,
    /** The pharmacist sees which drug it is about, once that is known. */
    askPharmacist: () => openPharmacistBoard({ drug: drug.value.drugName ? drug.value : undefined }),
    /** Their paths; a single empty one where nobody has any. */
    pictures,
    /** The pharmacies that have it, the nearest first. */
    shops: computed(() => nearby.data?.nearShopList ?? []),
  }
}
