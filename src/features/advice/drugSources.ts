import type { PageQuery } from '@/common/records'
import { queryDoctorCommonlyDrugList, queryDoctorDrugList } from './api'

/** Where a doctor finds drugs: among those often advised, then among all. */
export const drugSources = (doctorId: string) => [
  { label: '常用药品', query: (page: PageQuery, drugName: string) => queryDoctorCommonlyDrugList({ ...page, doctorId, drugName }) },
  { label: '可用药品', hasMost: true, query: (page: PageQuery, drugName: string) => queryDoctorDrugList({ ...page, doctorId, drugName }) },
]
