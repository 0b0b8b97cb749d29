import type { Command } from '@/common/agreed'
import { useEvent } from '@/common/bus'
import { whenSeen } from './whenSeen'

/** Reads a page's records again when others have moved something, or may have while the phone heard nothing. */
export function useNews(commands: Command | Command[], reload: () => unknown) {
  const hear = whenSeen(reload)
  useEvent('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType }) => [commands].flat().includes(templateType) && hear())
  useEvent('pushRestored', hear)
}
