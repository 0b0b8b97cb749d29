import type { DeliveryOrder } from '@/features/delivery/records'

/** The delivery orders, each with the clerk who brings it. */
export const deliveries: (DeliveryOrder & { senderId: string })[] = []
