import { post } from '@/common/api'
import type { PageQuery, PageResult } from '@/common/records'
import { queryPageInfo, queryPageModuleInfo, type PageCode, type PageModule } from '@/store/serverModules'
import { answerAnyone, pageOf } from '../wiring/answer'
import { oneOf, paging } from '../wiring/fields'

// The pages that the server lays out for the app.

const pages = new Map<PageCode, PageModule[]>()

interface Module extends Omit<PageModule, 'dataApiUrl'> {
  /** What stands on the module; without it the component finds its own content. */
  items?: () => object[]
}

/** Lays out a page. Each module gets an address that answers its items. */
export function layOut(code: PageCode, modules: Module[]) {
  const layout = modules.map(({ items, ...module }): PageModule => {
    if (!items) return { ...module, dataApiUrl: '' }
    const address = `/Vitanest/api/app/module/${code}/${module.viewKey}`
    answerAnyone(post<PageQuery, PageResult<object>>(address, 'fullUrlRequest'), paging, query => pageOf(items(), query))
    return { ...module, dataApiUrl: `${address}?pageNo=1&pageSize=20` }
  })
  pages.set(code, layout)
}

answerAnyone(queryPageInfo, () => [...pages.keys()].map(id => ({ id })))
answerAnyone(queryPageModuleInfo, { id: oneOf('NORMAL_HOME_PAGE', 'NORMAL_SHOP_PAGE', 'NORMAL_CENTER') }, ({ id }) => pages.get(id) ?? [])
