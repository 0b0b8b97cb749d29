import { defineStore } from 'pinia'
import { on } from '@/common/bus'
import { MessageType } from '@/common/push'
import { renewal } from '@/common/renewal'
import { messageOf } from '@/common/request'
import { openLink } from '@/common/ui'
import { isUnderWay, standingOf, verdictOf, type Standing, type StoredPresc } from '@/features/prescription/records'
import { alert, confirm } from '@/platform/notices'
import type { Query } from '@/platform/address'
import type { PageLink } from '@/platform/pages'
import { currentPage, openPages } from '@/platform/stack'
import { currentCall } from '@/platform/video'
import { useUser } from '@/store/user'
import { getPrescRep, taskOf, UNKNOWN_TASK } from './api'
import type { RemoteConsultTask } from './records'

// A shop needn't stand by while a prescription is reviewed, and its app may be closed in the middle of a call. It hears what becomes
// of the consultation wherever its user is by then.

const RECORDS = 'pages/remotePresc/presc/recordPresc'
const isAtRecords = () => currentPage()?.path === RECORDS

/** Whether a page that was opened with this, or has come to it since, is about a task. */
export const isAbout = (query: Query, id: string) =>
  Object.values({ ...query, ...(query.drafts as object) })
    .map(String)
    .includes(id)
const isCall = (path: string) => /^pages\/remotePresc\/\w*video\//i.test(path)
/** The page that is seen tells of its task itself. So does a call below others, unless it waits there since a reload. */
const isShown = (id: string) => openPages().some(page => (page === currentPage() || (page.screen && isCall(page.path))) && isAbout(page.query, id))

/** What the shop has to know; nothing of what goes on as it expects. */
function newsOf({ patientName: name, requestType, connectState, videoRoomId }: RemoteConsultTask, standing: Standing | undefined, remarks?: string) {
  const reason = remarks ? `。原因：${remarks}` : ''
  const isReview = requestType === 'PHARMACIST'
  const texts: Partial<Record<Standing, string>> = {
    // A partner's prescription is reviewed without a talk.
    talking: isReview && !videoRoomId ? undefined : `${isReview ? '药师' : '医生'}已接诊${name}，请在问诊记录中继续`,
    refused: `${name}的处方未通过审核，医生会修改后重新提交${reason}`,
    rejected: `${name}的处方未通过审核${reason}`,
    passed: `${name}的处方已通过审核`,
    finished: requestType === 'REGISTER' ? undefined : `${name}的处方已开具`,
    // The other states are the shop's own doing.
    ended: connectState === 'SERVICE_CANCEL' ? `${name}的${isReview ? '审方' : '问诊'}已被取消，如有需要请重新发起` : undefined,
  }
  return standing && texts[standing]
}

/** Where it can be looked at. A partner's prescription stands among no consultations. */
const placeOf = ({ requestType, prescId: id }: RemoteConsultTask, isDecided: boolean): PageLink =>
  requestType === 'PHARMACIST' && isDecided && id ? ['/pages/remotePresc/presc/detail', { id }] : [`/${RECORDS}`]

const accepts: number[] = [MessageType.patient_doctorAccept, MessageType.patient_pharmacistAccept]
const returns: number[] = [MessageType.patient_doctorReload, MessageType.patient_pharmacistReload]

let started = false
/** One look follows the other, so that the last one has the last word. */
let last: Promise<unknown> = Promise.resolve()
/** What stands above the pages, and hasn't been read yet: newer news of the same task takes its place. */
const open = new Map<string, { text: string; end: AbortController }>()

export const useAwaited = defineStore('awaited', {
  of: 'person',
  kept: 'state',
  state: () => ({
    /** How each task stood when the user last heard of it. */
    tasks: {} as Record<string, Standing>,
    /** Of how many lines that wait to be read the user has heard. */
    lines: {} as Record<string, number>,
    /** A request went out without an answer: somebody may take it. */
    isUnsure: false,
  }),
  actions: {
    /** Whoever reads the talk itself has no lines left to hear of. */
    know(id: string, standing: Standing, lines = 0) {
      this.isUnsure = false
      if (!isUnderWay(standing)) return this.forget(id)
      this.tasks[id] = standing
      this.lines[id] = lines
      this.start()
    },
    /** Whoever takes the request of which the user has heard nothing is heard of wherever they are by then. */
    knowNothing() {
      this.isUnsure = true
      this.start()
    },
    /** One that began elsewhere. */
    meet(id: string) {
      if (this.tasks[id]) return
      this.know(id, 'waiting')
      this.lookInTurn(id)
    },
    forget(id: string) {
      delete this.tasks[id]
      delete this.lines[id]
      close(id)
    },
    start() {
      if (started) return
      started = true
      on('vzWebScoketUpdate', ({ cmd, content: { cid, mvrxCommunicationId: id = cid } }) => {
        if (this.isUnsure && accepts.includes(Number(cmd)) && id && !this.tasks[id]) this.know(id, 'waiting')
        // A registered patient waits on in a task of another id.
        if (id && Number(cmd) === MessageType.patient_registered) this.meet(String(id))
        // Whoever was asked is back in the room, and calls again.
        if (id && this.tasks[id] === 'talking' && returns.includes(Number(cmd))) this.tasks[id] = 'waiting'
        this.lookInTurn(String(id))
      })
      on('vzDivuduWebScoketUpdate', this.catchUp)
      on('pushRestored', this.catchUp)
    },
    /** The user is back, or the phone was deaf for a while. */
    catchUp() {
      this.start()
      Object.keys(this.tasks).forEach(this.lookInTurn)
    },
    lookInTurn(id: string) {
      const renew = renewal(
        () => this.look(id),
        () => !!this.tasks[id],
      )
      last = last.then(() => renew())
    },
    async look(id: string) {
      if (!this.tasks[id] || isShown(id)) return
      let task: RemoteConsultTask
      let presc: Pick<StoredPresc, 'pharmacistAuthStatus' | 'pharmacistAuthRemarks'> | undefined
      try {
        ;[task, presc] = await Promise.all([taskOf(id), getPrescRep({ id })])
      } catch (error) {
        if (messageOf(error) === UNKNOWN_TASK) return this.forget(id)
        throw error
      }
      const standing = standingOf({ ...task, ...presc })
      if (!standing || !this.tasks[id] || isShown(id)) return
      const { unReadCnt = 0, patientName } = task
      // The list of the records marks them, for whoever looks at it.
      const written = unReadCnt > (this.lines[id] ?? 0) && (document.hidden || !isAtRecords()) && `${patientName}的医生发来新消息`
      const news = this.tasks[id] !== standing && newsOf(task, standing, verdictOf(presc) === 'refused' ? presc?.pharmacistAuthRemarks : undefined)
      const text = [news, written].filter(Boolean).join('\n')
      // Whoever reads a registration is told in which task its patient waits on; it is read once more, should the phone not be connected yet.
      const isRegistered = task.requestType === 'REGISTER' && standing === 'finished' && this.tasks[id] !== standing
      const know = () => (isRegistered ? void (this.tasks[id] = standing) : this.know(id, standing, unReadCnt))
      if (text && text === open.get(id)?.text) return
      close(id)
      if (text) void tell(id, text, placeOf(task, !!verdictOf(presc)), know)
      else know()
    },
  },
})

function close(id: string) {
  open.get(id)?.end.abort()
  open.delete(id)
}

/** Says it until somebody has read it, which may be long after: the phone lies in a pocket. */
async function tell(id: string, text: string, place: PageLink, know: () => void) {
  const { userId } = useUser()
  const end = new AbortController()
  const { signal } = end
  open.set(id, { text, end })
  const title = '问诊进展'
  // What a call covers can't be looked at.
  const looks =
    (isAtRecords() && place[0] === `/${RECORDS}`) || currentCall.value
      ? void (await alert(text, { title, signal }))
      : await confirm(text, { title, confirmText: '查看', cancelText: '知道了', signal })
  if (signal.aborted) return
  close(id)
  // Whose sign-in ended before they had read it hears of it once they are back.
  if (userId && useUser().awaited === userId) return
  know()
  if (looks) await openLink(place)
}
