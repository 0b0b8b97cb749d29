import { useUser } from '@/store/user'
import type { Reader } from './api'

/** The signed-in person in the role that the message centre is asked for. */
export function useReader() {
  const user = useUser()
  return (): Reader => ({ appId: 'NORMAL', roleId: user.role })
}
