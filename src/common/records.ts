// Records that travel between the app and several of its servers.

/** One page of a list. */
export interface PageResult<T> {
  dataList?: T[]
  currentPage?: number
  maxPage?: number
  totalCount?: number
}
/** The same where the server counts under another name. */
export type CountedPage<T> = Omit<PageResult<T>, 'totalCount'> & { totalResults?: number }
/** The same from the mall. */
export interface MallPage<T> {
  records?: T[]
  current?: number
  total?: number
}
/** A page of whatever server. */
export type AnyPage<T> = PageResult<T> & CountedPage<T> & MallPage<T>

/** The rows of a list, however its server wraps them; one without any may have no data at all. */
export const rowsOf = <T>(reply?: AnyPage<T> | T[] | null): T[] => (Array.isArray(reply) ? reply : reply?.dataList || reply?.records || [])

export interface PageQuery {
  pageNo: number
  pageSize: number
}

/** The same question in the words of the mall. */
export interface MallQuery {
  current: number
  size: number
}
export const inMall = ({ pageNo, pageSize }: PageQuery): MallQuery => ({ current: pageNo, size: pageSize })

export interface UploadedFile {
  /** The file's path on the file server. */
  realAccessUrl: string
  attachId: string
}

/** A province, a city and a district, as the region field has them. */
export interface Region {
  provinceCode?: string
  provinceName: string
  cityCode?: string
  cityName: string
  areaCode?: string
  areaName: string
  /** Their places in the picker: "0,0,1". */
  areaInitCode?: string
}

export interface DictItem {
  value: string
  label: string
}

/** A code that nobody has put into words. Short capitals may be words, such as the unit "IU". */
export const isBareCode = (text: string) => /^(\d+|[A-Z][A-Z\d_]{3,})$/.test(text)

/** Yes and no, as the servers write them. */
export type Flag = '1' | '0'
export const flagOf = (set: boolean): Flag => (set ? '1' : '0')
/** Some servers send a flag as a number. */
export const isSet = (flag: unknown) => String(flag) === '1'
