import { defineStore } from 'pinia'
import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import { serverModuleRequest } from '@/common/request'
import { $storage } from '@/common/storage'
import type { ServiceLink } from './records'

// The pages that the server lays out: which modules stand on them, and the items of each.

export interface PageModule {
  /** Which component shows the module. */
  viewKey: string
  /** Where its items come from, with the query of the request. */
  dataApiUrl: string
  moduleName?: string
  moduleSubTitle?: string
}

/** One item of a module. Whatever the user can tap is a service link; each kind of module reads texts of its own. */
export interface ModuleDataItem extends ServiceLink {
  subAppTitle?: string
  tagName?: string
  dataTitle?: string
  dataDesc?: string
  dataImgUrl?: string
  imgUrl?: string
  detailUrl?: string
  bannerImgUrl?: string
  bannerDetailUrl?: string
}

export type PageCode = 'NORMAL_HOME_PAGE' | 'NORMAL_SHOP_PAGE' | 'NORMAL_CENTER'

export const queryPageInfo = post<{ id: string; appId: string; userId: string }, { id: PageCode }[]>(base.queryPageInfo)
export const queryPageModuleInfo = post<{ id: PageCode; userId?: string }, PageModule[]>(base.queryPageModuleInfo)

/** The modules of a page, in their order. A role without that page gets those of the home, but not for a lost answer. */
export async function $queryPageInfo(roleId: string, pageId: PageCode, userId = '') {
  const pages = await queryPageInfo({ id: roleId, appId: 'NORMAL', userId })
  return (await queryPageModuleInfo({ id: pages?.find(({ id }) => id === pageId)?.id ?? 'NORMAL_HOME_PAGE' })) ?? []
}

/** Splits an address into its path and the parameters of the request. */
export function $getUrlParamsObject(address: string) {
  const [url, query = ''] = address.split('?')
  const pairs = query
    .split('&')
    .filter(Boolean)
    .map(pair => pair.split('='))
  const param = Object.fromEntries(pairs.map(([name, value]) => [name, /^page(No|Size)$/.test(name) ? Number(value) : value]))
  return { url, param }
}

export const fetchModuleItems = <T = ModuleDataItem>({ dataApiUrl, viewKey }: PageModule) => {
  const { url, param } = $getUrlParamsObject(dataApiUrl)
  return serverModuleRequest<T>(url, param, viewKey)
}

export const useServerModules = defineStore('serverModules', {
  state: () => ({
    /** The items by viewKey; absent until they have arrived, and null while they can't be had. */
    moduleDatas: {} as Record<string, ModuleDataItem[] | null | undefined>,
  }),
  actions: {
    /** Takes the items that the phone kept from last time, until the new ones are there. */
    recall(modules: PageModule[]) {
      for (const { viewKey, dataApiUrl } of modules) this.moduleDatas[viewKey] ??= (dataApiUrl ? $storage.getData<ModuleDataItem[]>(`serverModules-${viewKey}`) : []) ?? undefined
    },
    /** Fetches the items of all modules side by side, so that a slow or dead one holds up nobody. */
    async init(modules: PageModule[]) {
      await Promise.all(
        modules.map(async module => {
          const items = module.dataApiUrl ? await fetchModuleItems(module).catch(() => null) : []
          this.moduleDatas[module.viewKey] = items ?? this.moduleDatas[module.viewKey] ?? null
        }),
      )
    },
  },
})
