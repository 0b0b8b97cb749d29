// Records that travel between the app and several of its servers.

/** One page of a list. Each platform names the end in its own way; see usePagedList. */
export interface PageResult<T> {
  dataList?: T[]
  records?: T[]
  currentPage?: number
  maxPage?: number
  totalCount?: number
  totalResults?: number
  total?: number
}

export interface PageQuery {
  pageNo: number
  pageSize: number
}

export interface UploadedFile {
  /** The file's path on the file server. */
  realAccessUrl: string
  attachId: string
}

export interface DictItem {
  value: string
  label: string
}

/** Yes and no, as the servers write them. */
export type Flag = '1' | '0'
/** Some servers send a flag as a number. */
export const isSet = (flag: unknown) => String(flag) === '1'
