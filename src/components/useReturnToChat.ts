import { $back } from '@/common/ui'
import type { Query } from '@/platform/address'
import { backToChat, backToGuestbook, isChatBelow, replaceByChat, replaceByGuestbook } from '@/platform/chat'
import { onUserBack, usePage } from '@/platform/page'
import { useTxIm } from '@/store/txIm'

type Origin = 'chat' | 'board'

/** Pages that serve a chat or board alone, so that their query doesn't name it. */
const origins: Record<string, Origin> = {
  'pages/doctorIM/jiezhen/drugRedmind': 'chat',
  'pages/doctorIM/jiezhen/writingRecords': 'chat',
  'pages/doctorIM/jiezhen/check': 'chat',
  'pages/doctorIM/jiezhen/test': 'chat',
  'pages/patientIM/doctor/chatDoctorDetail': 'chat',
  'pages/doctorImPublic/jiezhen/writingRecords': 'chat',
  'pages/doctorImPublic/jiezhen/check': 'chat',
  'pages/doctorImPublic/jiezhen/test': 'chat',
  'pages/doctorImPublic/jiezhen/drugRedmind': 'chat',
  'pages/patientIM/IM/apply/list': 'board',
}

/**
 * What a page was opened from. `isOpenChat` means the chat on the pages of health records, and a board on all others;
 * `canBack` says that the page below is neither.
 */
export function openedFrom(path: string, query: Query): Origin | undefined {
  if (query.canBack) return undefined
  if (query.isOpenChat) return /\/(patientIM|doctorIM)\/file\//.test(path) ? 'chat' : 'board'
  // A doctor decides on a renewal where the patient asked for it.
  if (query.isImChat || query.isopenchat || query.diagDrugId) return 'chat'
  return query.isOpenGuest ? 'board' : origins[path]
}

/**
 * Leads a page that was opened from a chat or a board back there. Usually it still lies below, and the page just goes
 * back; after a reload or a deep link the chat opens in the page's place. When it can't, the user still leaves the page.
 */
export function useReturnToChat() {
  const page = usePage()
  const from = openedFrom(page.path, page.query)

  async function reopen() {
    const { curChat, curGuestbook } = useTxIm()
    if (!from || isChatBelow()) return false
    if (from === 'chat') return !!curChat && replaceByChat(curChat)
    return !!curGuestbook && replaceByGuestbook(curGuestbook)
  }

  onUserBack(async () => !(await reopen()))

  return {
    from,
    /** Leaves the page when its work is done. The pages between it and the chat have served their purpose too. */
    async leave() {
      if (await reopen()) return
      const isBack = from && (await (from === 'chat' ? backToChat() : backToGuestbook()))
      if (!isBack) await $back()
    },
  }
}
