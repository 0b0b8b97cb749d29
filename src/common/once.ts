import { md5 } from 'js-md5'
import { DONE_BEFORE, type Keyed } from './agreed'
import { caller } from './caller'

// What must not be done twice goes out under a key. When the answer is lost and the user tries again, also after a reload,
// the same request has the same key, and the server gives its first answer. What a form sends keeps its key also when the user
// corrects it: the server puts the correction in the place of what the first try made, or says that this is there already.

/** What users do something with. */
const subjects = [
  ...(['account', 'addresses', 'advice', 'advisedDrugs', 'chat', 'consultations', 'contacts', 'counter', 'deliveries', 'desk', 'outreach', 'persons'] as const),
  ...(['plans', 'prescRecords', 'requirements', 'sales', 'shopOrders', 'signin', 'stocking', 'wishCart', 'wishes'] as const),
]
export type Subject = (typeof subjects)[number]

interface Attempt {
  request: string
  key: string
  /** The form that sent it last. */
  form?: string
}

const slotOf = (subject: Subject) => `attempt-${subject}`

const pending = (subject: Subject): Attempt | undefined => {
  const stored = sessionStorage.getItem(slotOf(subject))
  return stored ? JSON.parse(stored) : undefined
}

/** Whoever pays has found the order whose answer was lost: what they place next is another one. */
export const endAttempts = (...subjects: Subject[]) => subjects.forEach(subject => sessionStorage.removeItem(slotOf(subject)))

/** Whoever has given up what a form sent, and fills it in once more, means another thing. */
export const giveUpForm = (id: string) => endAttempts(...subjects.filter(subject => pending(subject)?.form === id))

interface FormAttempt {
  id: string
  /** How often each address was asked: a form may ask several things of one. */
  asked: Record<string, number>
}

/** The form that is being sent. */
let sending: FormAttempt | undefined

/** Sends a form: all that must not be done twice goes out under its attempt, until it has been answered. */
export async function inAttempt<T>(id: string, send: () => T | Promise<T>): Promise<T> {
  const around = sending
  sending = { id, asked: {} }
  try {
    return await send()
  } finally {
    sending = around
  }
}

function keyInForm(name: string) {
  if (!sending) return undefined
  const place = (sending.asked[name] = (sending.asked[name] ?? 0) + 1)
  return [sending.id, ...(place > 1 ? [place] : [])].join('-')
}

/**
 * Wraps what a user does with records of one subject. Each subject has one attempt: whatever the user does there next ends it,
 * so that an old answer never stands in for a new wish. What only sets values (`isNew` denies it) has no key: sent again, it is
 * simply done again.
 */
export function once<Param, Result>(subject: Subject, name: string, send: (param: Param) => Promise<Result>, isNew: (param: Param) => boolean = () => true) {
  return async (param: Param): Promise<Result> => {
    const request = md5(JSON.stringify([name, caller().userId, param]))
    const former = pending(subject)
    const own = keyInForm(name)
    const attempt: Attempt = { request, key: former?.request === request ? former.key : (own ?? crypto.randomUUID()), form: sending?.id }
    sessionStorage.setItem(slotOf(subject), JSON.stringify(attempt))
    const keyed: Keyed = { requestKey: attempt.key }
    const answer = await send(isNew(param) ? { ...param, ...keyed } : param).catch((error: { code?: string }) => {
      // Whoever reads that the first one stands, and sends again, wants another.
      if (error.code === DONE_BEFORE) endAttempts(subject)
      throw error
    })
    if (pending(subject)?.key === attempt.key) sessionStorage.removeItem(slotOf(subject))
    return answer
  }
}
