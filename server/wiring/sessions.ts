import { createHash, randomBytes } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import type { IncomingMessage } from 'node:http'
import type { ServerRole } from '../tables/people'

// Who is signed in on which phone. Each log-in has a session of its own, which outlives a restart of the server. The phone
// keeps a secret in its cookie; here lies only what it is recognised by.

const FOLDER = process.env.DATA ?? '.data'
const FILE = `${FOLDER}/sessions.json`
const LASTS = 30 * 86_400_000
/** The last requests of a log-out, such as a doctor's going off duty, still arrive in the person's name. */
const FAREWELL = 5000

interface Entry {
  userId: string
  until: number
  /** In which of their roles the person acts on this phone. */
  role?: ServerRole
}
const sessions = new Map<string, Entry>(existsSync(FILE) ? JSON.parse(readFileSync(FILE, 'utf8')) : [])

function save() {
  for (const [name, { until }] of sessions) if (until < Date.now()) sessions.delete(name)
  mkdirSync(FOLDER, { recursive: true })
  writeFileSync(`${FILE}.new`, JSON.stringify([...sessions]), { mode: 0o600 })
  renameSync(`${FILE}.new`, FILE)
}

const nameOf = (secret: string) => createHash('sha256').update(secret).digest('hex')

/** The session with which a request came. A log-in and a log-out change the cookie that goes back with the answer. */
export class Session {
  cookie?: string
  private readonly secret: string

  constructor(request: Pick<IncomingMessage, 'headers'>) {
    this.secret = request.headers.cookie?.match(/(?:^|; )session=(\w+)/)?.[1] ?? ''
  }

  /** What tells this phone from the others of its user, until the next log-in. */
  get phone() {
    return nameOf(this.secret)
  }

  private get entry() {
    const found = sessions.get(this.phone)
    return found && found.until > Date.now() ? found : undefined
  }

  get userId() {
    return this.entry?.userId
  }

  get role() {
    return this.entry?.role
  }

  /** Signs a person in, in the place of whoever used the phone before. */
  open(userId: string, role: ServerRole) {
    sessions.delete(this.phone)
    this.keep(randomBytes(32).toString('hex'), { userId, role }, LASTS)
  }

  /** Another role on this phone; on others the person goes on as before. */
  actAs(role: ServerRole) {
    if (this.entry) this.entry.role = role
    save()
  }

  /** The person has logged out here; what still comes are the last words. */
  get isLeaving() {
    return (this.entry?.until ?? 0) <= Date.now() + FAREWELL
  }

  /** Signs the person out. A second log-out doesn't make the farewell longer. */
  end(userId = this.userId) {
    const { until = Infinity, role } = sessions.get(this.phone) ?? {}
    if (userId && until > Date.now() + FAREWELL) this.keep(this.secret, { userId, role }, FAREWELL)
  }

  private keep(secret: string, who: Omit<Entry, 'until'>, time: number) {
    sessions.set(nameOf(secret), { ...who, until: Date.now() + time })
    save()
    this.cookie = `session=${secret}; Path=/; HttpOnly; SameSite=Lax; Max-Age=${time / 1000}`
  }
}

/** The roles in which somebody uses the app now, on all phones. */
export const rolesInUse = (userId: string) => [...sessions.values()].flatMap(session => (session.userId === userId && session.until > Date.now() && session.role) || [])

/** Ends all sessions of an account. */
export function endSessions(userId: string) {
  for (const [name, session] of sessions) if (session.userId === userId) sessions.delete(name)
  save()
}
