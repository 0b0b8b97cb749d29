import { useLoad } from '@/components/useLoad'

/** What a FigureRow shows. Its row leads on and offers nobody to ask again, so that this is done until there is an answer. */
export const useFigure = <T>(read: () => Promise<T>) => useLoad(read, { insists: true })
