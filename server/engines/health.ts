import { everything, isSameAnswer, learn, untold, type Answer, type Health, type Question } from '@/common/health'
import { personByPhone, type Person } from '../tables/people'

// What is known of people's health: one source for each human being, whichever record they stand in. An identity number tells
// who that is. Whoever works in a shop finds by it all that anybody has told; everybody else knows no more than they have told
// themselves, or were told at a counter, so that nobody learns of a stranger by a number.

/** Somebody as the records have them. Who has no identity number is known by the record alone. */
export interface Human {
  id?: string
  idCard?: string
}
const whoIs = ({ id = '', idCard }: Human) => idCard || id

interface Told {
  who: string
  question: Question
  answer: Answer
  /** The user whose words these are, or who shall hear of them. */
  by?: string
  /** A shop or a doctor has asked the person: whatever others said before is corrected. */
  corrects: boolean
}
/** In its order. */
const told: Told[] = []

/** Somebody's word that there is nothing takes back nobody else's that there is something. */
function answerAmong(heard: Told[]): Answer {
  const latest = new Map<string | undefined, Answer>()
  for (const { by, corrects, answer } of heard) {
    if (corrects) latest.clear()
    latest.set(by, answer)
  }
  const answers = [...latest.values()]
  const there = answers.filter(({ has }) => has === '1').map(({ words }) => words.trim())
  return there.length ? { has: '1', words: [...new Set(there)].filter(Boolean).join('；') } : (answers[0] ?? { has: '', words: '' })
}

function sumUp(human: Human, isHeard: (told: Told) => boolean) {
  const who = whoIs(human)
  const about = told.filter(answer => who && answer.who === who && isHeard(answer))
  const answers = everything.map(question => [question, answerAmong(about.filter(answer => answer.question === question))])
  return { ...untold(), ...Object.fromEntries(answers) } as Health
}

/** All that was told of somebody, for those who treat them. */
export const knownOf = (human: Human) => sumUp(human, () => true)
/** What a user knows of somebody. */
export const knownBy = (userId: string, human: Human) => sumUp(human, ({ by }) => by === userId)

const worksInShop = ({ shopId }: Person) => !!shopId
export const knownTo = (caller: Person, human: Human) => (worksInShop(caller) ? knownOf(human) : knownBy(caller.id, human))

// --- telling ----------------------------------------------------------------------------------------

type Follower = (concerns: (human: Human) => boolean) => unknown
const followers: Follower[] = []
/** Corrects the open records of whoever's health something was told of. */
export const followHealth = (follower: Follower) => void followers.push(follower)

function add(human: Human, known: Health, now: Health, source: Pick<Told, 'by' | 'corrects'>) {
  const who = whoIs(human)
  const answers = learn(known, now)
  const changed = everything.filter(question => !isSameAnswer(question, known[question], answers[question]))
  if (!who || !changed.length) return
  told.push(...changed.map(question => ({ who, question, answer: answers[question], ...source })))
  for (const follow of followers) follow(other => whoIs(other) === who)
}

/** A user tells of somebody. */
export const tell = (userId: string, human: Human, health: Health) => add(human, knownBy(userId, human), health, { by: userId, corrects: false })

/** Whoever knows all that was told has asked the person. `by` is the user who hears of it. */
export const correct = (human: Human, health: Health, by?: string) => add(human, knownOf(human), health, { by, corrects: true })

/** What was said while somebody asked for another: in a shop, or on the user's own phone. Whose telephone it is hears of what the shop was told. */
export function tellAs(caller: Person, { mobilePhone, ...human }: Human & { mobilePhone?: string }, health: Health) {
  if (worksInShop(caller)) correct(human, health, mobilePhone && personByPhone(mobilePhone)?.id)
  else tell(caller.id, human, health)
}

/** A user has found that somebody is known under another number, or has one now: their words were about that person. */
export function readdress(userId: string, from: Human, to: Human) {
  for (const answer of told) if (answer.by === userId && answer.who === whoIs(from) && !(answer.corrects && from.idCard)) answer.who = whoIs(to)
}
