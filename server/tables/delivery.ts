import type { DeliveryOrder } from '@/features/delivery/records'

/** A delivery order with the clerk who brings it. */
export type Delivery = DeliveryOrder & { senderId: string }

/** A delivery order that a clerk hands over to a colleague, or to whoever takes it at another shop. */
export interface Exchange {
  order: Delivery
  /** Of the clerk who hands it over. */
  outUserId: string
  inUserId?: string
  inShopId?: string
  at: string
  /** Once somebody has answered. */
  answer?: { isAccepted: boolean; userId: string; at: string }
}

/** The newest first. */
export const exchanges: Exchange[] = []

const departments = ['内分泌科', '心血管内科', '神经内科', '呼吸内科', '骨科']
/** The hospitals that prescribe what is delivered. A new one has no departments yet. */
export const prescribingHospitals = [
  { id: 'h1', name: '澄江市人民医院' },
  { id: 'h2', name: '澄江大学附属医院' },
  { id: 'h3', name: '澄江市中医院' },
  { id: 'h4', name: '澄江市第三人民医院' },
].map(({ id, name }, place) => ({
  id,
  name,
  departments: departments.slice(place, place === 3 ? place : undefined).map(name => ({ id: `d${departments.indexOf(name) + 1}`, name })),
}))
