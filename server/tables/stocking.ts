import type { StockingOrder } from '@/features/stocking/records'

/** The stocking orders, each with those whom it concerns. */
export const stockings: (StockingOrder & { doctorId: string; shopId: string; factoryId: string })[] = []
