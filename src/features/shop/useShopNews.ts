import { useNews } from '@/components/useNews'

/** Hears that an order or a wish has moved. */
export const useShopNews = (heard: () => unknown) => useNews('CMD_ONLINE_SHOP', heard)
