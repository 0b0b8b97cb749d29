import { useUser } from '@/store/user'
import { queryPickingListDoctorClient, queryPickingListFactoryClient, queryPickingListShopClient, type StockingQuery } from './api'

/** The orders that concern the user in the role of the moment. */
export function queryStockings(query: StockingQuery) {
  const { role, userId, userInfo } = useUser()
  if (role === 'DOCTOR') return queryPickingListDoctorClient({ ...query, doctorId: userId })
  return role === 'SENDER' ? queryPickingListShopClient({ ...query, shopId: userInfo.shopId }) : queryPickingListFactoryClient({ ...query, factoryId: userInfo.factoryId })
}
