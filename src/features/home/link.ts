/*
 * Opens a service's link as a page of the app, or shows a toast.
 */
import { $navigateTo, $simpleToast } from '@/common/ui'
import type { ServiceLink } from '@/store/user'

export function $subAppClick({ resourceAccessType, resourceUrl }: ServiceLink) {
  // Both 'pages/a' and '/pages/a' become '/pages/a'.
  if (resourceAccessType === 'Vitanest' && resourceUrl) void $navigateTo(`/${resourceUrl.replace(/^\//, '')}`)
  else $simpleToast('敬请期待')
}
