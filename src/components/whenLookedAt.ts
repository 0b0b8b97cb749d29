import { onReturn } from '@/platform/page'
import { whenSeen } from './whenSeen'

/**
 * Reads again what others have written; call the answer for each piece of news. What is read counts as seen, on all phones and after the
 * app was closed: so it waits until the user is back, who may have the page open in a pocket.
 */
export function whenLookedAt(reload: () => unknown) {
  const hear = whenSeen(() => document.hidden || reload())
  onReturn(hear)
  return hear
}
