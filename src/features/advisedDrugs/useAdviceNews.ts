import { useNews } from '@/components/useNews'

/** Hears that an order of advised drugs has moved. */
export const useAdviceNews = (heard: () => unknown) => useNews('CMD_ADVISED_DRUGS', heard)
