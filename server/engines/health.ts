import { affirmed, answerText, everything, isSameAnswer, learn, questions, untold, type Answer, type Health, type Human, type KnownAnswer, type Question } from '@/common/health'
import { isPharmacist, personOf, type Person } from '../tables/people'
import { oneOf, optional, record, text, type Reader } from '../wiring/fields'
import { forbid } from '../wiring/refusal'
import { sendCommandTo } from '../wiring/push'
import { notify } from './notify'

// What is known of people's health. A record holds what its own writer said, and no form starts from anybody else's words. All
// that is known of somebody is read live by those who treat them. An answer only adds: a word goes when whoever said it says
// otherwise, when its record is taken back, or when somebody who treats the person strikes it. Whoever orders a drug for somebody
// may read it: see Taker.

interface Told {
  human: Human
  question: Question
  answer: Answer
  /** What users tell of themselves and their families is one story; whoever works here speaks anew in each record. */
  by: string
  /** Where it was said. */
  record: string
}
/** In its order. */
let told: Told[] = []

// --- whom it is about -------------------------------------------------------------------------------

/** The identity numbers of those whose records had none at first. */
const numbers = new Map<string, string>()
/** An identity number tells who somebody is, whichever record they stand in. Who has none is known by the record alone. */
const whoIs = ({ id = '', idCard }: Human) => numbers.get(id) || idCard || id
export const isAbout = (human: Human) => {
  const who = whoIs(human)
  return (other: Human) => !!who && whoIs(other) === who
}

/** The person of a record turns out to have this number: whatever anybody told of the record was about whoever has it. */
export function recognise(id: string, idCard: string) {
  const former = whoIs({ id })
  if (former === idCard) return
  numbers.set(id, idCard)
  spread({ id })
  tellReaders(former)
}

// --- who reads it -----------------------------------------------------------------------------------

type Treats = (caller: Person, concerns: (human: Human) => boolean) => boolean
/** Whoever works in a shop, or passes drugs for it, may have anybody before them. */
const treating: Treats[] = [caller => !!caller.shopId || isPharmacist(caller)]
/** Says who else treats somebody now, and may order drugs for them. */
export const letRead = (treats: Treats) => void treating.push(treats)

/**
 * Whether a record proves more than that its writer knows a number: others, who have told something under it, know its holder by the
 * same name or telephone. Nobody is kept from their own words.
 */
export function isProved(human: Human, own: string[]) {
  const { userName, contactPhone } = human
  const others = told.filter(({ by, human: other }) => !own.includes(by) && isAbout(human)(other)).map(({ human }) => human)
  return !others.length || others.some(other => (!!userName && other.userName === userName) || (!!contactPhone && other.contactPhone === contactPhone))
}

/** Of whom nobody can tell who they are, nothing is known. */
const mayRead = (caller: Person, human: Human) => !whoIs(human) || treating.some(treats => treats(caller, isAbout(human)))
/** How whoever doesn't treat somebody is told so. */
export const NOT_YOURS = '您现在不为该患者诊疗，无权查看其健康信息，也不能为其开药'
/** Refuses whoever may not read what is known of somebody, and so may not pass or sell their drugs either. */
export const checkReader = (caller: Person, human: Human) => void (mayRead(caller, human) || forbid(NOT_YOURS))

declare const isRead: unique symbol
/** Who takes the drugs of an order, once it is sure that whoever orders them may read what is known. Nothing that orders a drug takes anybody else. */
export interface Taker extends Human {
  readonly [isRead]: true
}
export function takerFor(caller: Person, { id, idCard, userName, contactPhone }: Human) {
  const taker = { id, idCard, userName, contactPhone }
  checkReader(caller, taker)
  return taker as Taker
}
/** The same for orders from outside of the app: whoever prepares them there reads `knownText`, or the shop its own page. */
export const takerOutside = ({ id, idCard, userName, contactPhone }: Human) => ({ id, idCard, userName, contactPhone }) as Taker

/** Who has read of somebody hears of what is new. */
const readers = new Map<string, Set<string>>()
const tellReaders = (who: string) => sendCommandTo(readers.get(who) ?? [], 'CMD_HEALTH')

/** All that is known of somebody, for those who treat them. */
export function knownTo(caller: Person, human: Human) {
  checkReader(caller, human)
  const who = whoIs(human)
  readers.set(who, new Set([...(readers.get(who) ?? []), caller.id]))
  return knownOf(human)
}

// --- what is known ----------------------------------------------------------------------------------

/** The last word of each who spoke about it. */
function answersTo(question: Question, human: Human) {
  const concerns = isAbout(human)
  const latest = new Map(told.filter(word => word.question === question && concerns(word.human)).map(({ by, answer }) => [by, answer]))
  return [...latest.values()]
}

/** Each fact once. That there is nothing, or not something, counts as long as nobody knows better. */
export const knownOf = (human: Human) =>
  everything.flatMap((question): KnownAnswer[] => {
    const answers = answersTo(question, human)
    const told = answers.filter(({ has }) => has === '1')
    const affirming = told.filter(answer => affirmed(question, answer).has)
    const there = (affirming.length ? affirming : told).map(({ words }) => words.trim())
    const facts = new Set(there.some(words => words) ? there.filter(words => words) : there)
    if (facts.size) return [...facts].map(words => ({ question, has: '1', words }))
    return answers.some(({ has }) => has === '0') ? [{ question, has: '0', words: '' }] : []
  })

/** The same in a line, for those who treat somebody, or hand over their drugs, outside of the app. */
export const knownText = (human: Human) =>
  knownOf(human)
    .map(answer => `${questions[answer.question].name}：${answerText(answer.question, answer)}`)
    .join('，')

/** What a user has told of somebody. */
export function knownBy(userId: string, human: Human): Health {
  const concerns = isAbout(human)
  const own = told.filter(({ by, human }) => by === userId && concerns(human))
  return { ...untold(), ...Object.fromEntries(own.map(({ question, answer }) => [question, answer])) }
}

/**
 * What a document may say that leaves the house: what was told for it. Whoever reads there that there is nothing, or not something, must
 * be able to rely on it.
 */
export function onPaper(human: Human, health: Health): Health {
  const better = knownOf(human).filter(answer => affirmed(answer.question, answer).has && !(answer.words && health[answer.question].words.includes(answer.words)))
  return { ...health, ...Object.fromEntries(better.map(({ question }) => [question, affirmed(question, health[question])])) }
}

const answer = record({ has: oneOf('', '1', '0'), words: text })
/** What a form had of somebody's health before its user wrote. */
export const formerHealth = optional(record(Object.fromEntries(everything.map(question => [question, answer])) as Record<Question, Reader<Answer>>))

// --- telling ----------------------------------------------------------------------------------------

type Follower = (concerns: (human: Human) => boolean) => unknown
const followers: Follower[] = []
/** Hears that something was told of somebody, or taken back. */
export const followHealth = (follower: Follower) => void followers.push(follower)

function spread(human: Human) {
  for (const follow of followers) follow(isAbout(human))
  tellReaders(whoIs(human))
}

function add(human: Human, answers: [Question, Answer][], voice: Pick<Told, 'by' | 'record'>) {
  if (!whoIs(human)) return
  const { id, idCard, userName, contactPhone } = human
  told.push(...answers.filter(([, { has }]) => has).map(([question, answer]) => ({ human: { id, idCard, userName, contactPhone }, question, answer, ...voice })))
  spread(human)
}

/**
 * A user tells of somebody, wherever the app asks for it. Who wasn't asked has taken nothing back, and neither has whoever left an
 * answer as the form had it: that tells only what nobody has answered yet.
 */
export function tellHealth(userId: string, human: Human, health: Health, begun = untold()) {
  const known = knownBy(userId, human)
  const answers = learn(known, health)
  const asked = everything.filter(question => health[question].has && !(known[question].has && isSameAnswer(question, health[question], begun[question])))
  const concerns = isAbout(human)
  told = told.filter(({ by, record, question, human }) => by !== userId || record !== userId || !asked.includes(question) || !concerns(human))
  add(
    human,
    asked.map(question => [question, answers[question]]),
    { by: userId, record: userId },
  )
}

/** What a record says of somebody now. Of a form that began with others' words, only what its writer changed is the writer's. */
export function write(record: string, human: Human, health: Health, { by = record, begun = untold() } = {}) {
  told = told.filter(word => word.record !== record)
  const own = everything.filter(question => !isSameAnswer(question, health[question], begun[question]))
  add(
    human,
    own.map(question => [question, health[question]]),
    { by, record },
  )
}

/** A record is taken back, or refused, and with it what it said. */
export function takeBack(record: string) {
  const said = told.filter(word => word.record === record)
  told = told.filter(word => word.record !== record)
  for (const { human } of new Map(said.map(word => [whoIs(word.human), word])).values()) spread(human)
}

/** Somebody who treats the person has found out that it isn't so. Whoever said it may say it again. */
export function strike(caller: Person, human: Human, question: Question, words: string) {
  checkReader(caller, human)
  const concerns = isAbout(human)
  const struck = told.filter(word => word.question === question && word.answer.has === '1' && word.answer.words.trim() === words && concerns(word.human))
  const said = `${questions[question].name}：${answerText(question, { has: '1', words })}`
  // Each reads the name under which they told it.
  for (const [userId, { userName = '' }] of new Map(struck.map(word => [word.by, word.human])))
    if (personOf(userId) && userId !== caller.id)
      notify(userId, {
        msgType: '1',
        msgTitle: '健康信息',
        msgUrl: '/pages/patientIM/IM/patient/list',
        msgContent: `${caller.userName}核实后划去了您${userName && `为${userName}`}填写的“${said}”。如仍有此情况，请在就诊人信息中重新填写`,
      })
  for (const word of struck) word.answer = untold()[question]
  spread(human)
}
