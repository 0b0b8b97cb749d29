import { useNews } from '@/components/useNews'

/** Reads a page's records again when an order or a wish has moved. */
export const useShopNews = (reload: () => unknown) => useNews('CMD_ONLINE_SHOP', reload)
