import type { HealthDetails } from './agreed'
import type { Flag } from './records'

// What is known of somebody's health. A question about it has three answers: nobody has asked, there is nothing to tell, this is
// it. Each kind of record writes them in fields and words of its own, and all of these stand here.

export interface Answer {
  /** Empty while nobody has asked, "0" where there is nothing to tell. */
  has: Flag | ''
  /** What there is. A form keeps them, should the answer turn to no and back. */
  words: string
}

const history = { yes: '有', no: '无' }
const organ = { yes: '异常', no: '正常' }
export const questions = {
  liver: { name: '肝功能', ...organ },
  kidneys: { name: '肾功能', ...organ },
  allergies: { name: '过敏史', ...history },
  illnesses: { name: '既往病史', ...history },
  family: { name: '家族病史', ...history },
  pregnancy: { name: '妊娠哺乳', ...history },
}
export type Question = keyof typeof questions
export const everything = Object.keys(questions) as Question[]
export type Health = Record<Question, Answer>

/** Somebody as the records have them. */
export interface Human {
  id?: string
  idCard?: string
  userName?: string
  contactPhone?: string
}
/** Whom a consultation of the counter, or a stocking order, is about. */
export const patientOf = (record: { patientId?: string; patientIdcard?: string; patientName?: string; patientPhone?: string }): Human => {
  const { patientId: id, patientIdcard: idCard, patientName: userName, patientPhone: contactPhone } = record
  return { id, idCard, userName, contactPhone }
}
/** One of the facts that are known of somebody, whoever told it, or that there is nothing to tell. */
export type KnownAnswer = Answer & { question: Question }

declare const isRead: unique symbol
/**
 * Goes along with each request that orders, passes or sells something for a patient: whoever sends it has read what is known of them.
 * useKnownHealth alone gives it, and no server sees it.
 */
export interface HealthRead {
  readonly [isRead]: true
}

export const UNASKED = '未填写'
const unasked = (): Answer => ({ has: '', words: '' })

const forEach = <T>(told: (question: Question) => T) => Object.fromEntries(everything.map(question => [question, told(question)])) as Record<Question, T>
export const untold = () => forEach(unasked)

export const isTold = (health: Health) => Object.values(health).some(({ has }) => has)

/** An answer as everybody reads it. */
export function answerText(question: Question, { has, words }: Answer) {
  const { yes, no } = questions[question]
  return has === '1' ? words.trim() || yes : has === '0' ? no : UNASKED
}

/** How forms tell what others have answered meanwhile. */
export const healthLabels = forEach(question => [questions[question].name, (answer: Answer) => answerText(question, answer)] as const)

const factsOf = (health: Health, asked: Question[]): Record<string, string> =>
  Object.fromEntries(asked.map(question => [questions[question].name, answerText(question, health[question])]))

// --- denials ----------------------------------------------------------------------------------------

// People say in many ways that there is nothing. What isn't known for sure to deny counts as a fact: better one too many than one
// allergy less.

const lead = '(?:既往|平素|目前|患者|家属|本人|自[诉述])*'
const not = '(?:无|没有|暂无|否认|未见|未发现|未诉)有?(?:明显|明确|特殊|已知|任何)*'
const kinds = '(?:药物|药品|食物|食品|花粉|接触物|等|以?及|和|与|或)+'
const organs = (name: string) => ({ subject: `(?:${name}|肝肾)(?:功能?)?`, healthy: '正常' })
/** What each question asks for, so that a denial of it denies all, and how people call those who have nothing of it. */
const denials: Record<Question, { subject: string; healthy?: string }> = {
  liver: organs('肝'),
  kidneys: organs('肾'),
  // Who denies only food or pollen has said nothing of drugs.
  allergies: { subject: `(?:(?=${kinds}过敏)(?=.*药)${kinds})?过敏(?:病?史|反应|情况)?`, healthy: '均?不过敏' },
  illnesses: { subject: '(?:既往|慢性?|基础|重大|特殊)*(?:疾?病史?|史)', healthy: '(?:身体|体质)?(?:体健|健康)|(?:身体|体质|健康)(?:状况)?良好' },
  family: { subject: '(?:家族|遗传)(?:性|遗传)*(?:疾?病)?史?' },
  pregnancy: { subject: '妊娠.?哺乳期?' },
}
/** Things and illnesses whose own names begin like a denial. */
const alike = '花果|患子|机|水|菌|纺|症状|痛|脉|汗|精|力|法|效|创|排卵|张力|功能'
const notThis = new RegExp(`^${lead}(?:(?:没有|暂无|否认|未见|未发现|未诉)(?:既往)?有?|无(?!${alike}))`)
/** Behind a denial something else may be told without a full stop. */
const goesOn = /有|但|却|除|\d|史.|过敏.+过敏/

/** Sentences with what ends them. Some write a comma where they only list the kinds of one thing, and others none between two things. */
const sentencesOf = (words: string) =>
  words
    .replace(/([药食][物品])[，,]\s*(?=[药食][物品])/g, '$1、')
    .replace(/(过敏|史)\s+(?=\S)(?!无|否|没有|阴性)/g, '$1，')
    .match(/[^，,。；;！!\n]+[，,。；;！!\n]*/g) ?? []

/** What a sentence denies: all that is asked for, some of it, or nothing. */
function deniedBy(question: Question, sentence: string) {
  const said = sentence.replace(/过敏史?([及和与、])(?=[药食][物品]过敏)/g, '$1').replace(/[\s\p{P}]/gu, '')
  const { subject, healthy = '正常' } = denials[question]
  const all = [`${not}(?:${subject}|异常)?`, `(?:${subject})?(?:无|否|没有|阴性|正常|${not}异常|无特殊)`, healthy]
  if (new RegExp(`^${lead}(?:${all.join('|')})$`).test(said)) return 'all'
  const denied = said.replace(notThis, '')
  return (denied !== said || said.endsWith('不过敏')) && !goesOn.test(denied) ? 'some' : undefined
}

/** Whether words say that there is nothing, in one of the ways in which people write it. Who denies only some of it has told something. */
function isDenial(question: Question, words: string) {
  const denied = sentencesOf(words).map(sentence => deniedBy(question, sentence))
  return denied.includes('all') && denied.every(Boolean)
}

/** What an answer says that there is, without all that it denies. */
export function affirmed(question: Question, answer: Answer): Answer {
  if (answer.has !== '1' || !answer.words.trim()) return answer.has === '1' ? answer : unasked()
  const words = sentencesOf(answer.words)
    .filter(sentence => !deniedBy(question, sentence))
    .join('')
    .replace(/[，,；;\s]+$/, '')
  return words ? { has: '1', words } : unasked()
}

// --- texts ------------------------------------------------------------------------------------------

/** An answer that stands in a text, as others may have written it. An empty text says that nobody asked. */
function answerIn(question: Question, text?: string | null): Answer {
  const words = text?.trim() ?? ''
  if (!words || words === UNASKED) return unasked()
  return isDenial(question, words) ? { has: '0', words: '' } : { has: '1', words: words === questions[question].yes ? '' : words }
}

/** What a form still asks for: whoever says that there is something tells what. */
export const lacking = (health: Partial<Health>, ...asked: Question[]) =>
  asked.map((question): [isLacking: boolean, text: string] => {
    const { has, words } = health[question] ?? unasked()
    return [has === '1' && !words.trim(), `请描述${questions[question].name}`]
  })

/**
 * What is known once somebody has answered. Who wasn't asked has taken nothing back, and who says no more than that there is
 * something leaves the words for it.
 */
export const learn = (known: Health, told: Health) =>
  forEach(question => {
    const [before, now] = [known[question], told[question]]
    return !now.has || (now.has === '1' && before.has === '1' && !now.words.trim()) ? before : now
  })

/** What words are about, such as 青霉素 and 头孢 in "青霉素、头孢过敏". */
const named = (words: string) => words.split(/[\s\p{P}]+|过敏/u).filter(Boolean)

/** What is there once a second one has told, too. Whoever names a thing again speaks of it anew; nothing else goes. */
export const together = (before: Health, now: Health) =>
  forEach((question): Answer => {
    const [first, second] = [before[question], now[question]]
    if (first.has !== '1' || second.has !== '1') return second.has === '1' || !first.has ? second : first
    const isRepeated = named(first.words).every(thing => second.words.includes(thing))
    return isRepeated ? second : { has: '1', words: [first.words.trim(), second.words.trim()].filter(Boolean).join('；') }
  })

export const isSameAnswer = (question: Question, one: Answer, other: Answer) => answerText(question, one) === answerText(question, other)

/** Records that write the answers as texts, under these names. */
function inTexts<const Names extends Partial<Record<Question, string>>>(names: Names) {
  type Name = Names[keyof Names] & string
  const entries = Object.entries(names) as [Question, Name][]
  const read = (record: { [Field in Name]?: string | null }) => {
    const answers = entries.map(([question, name]) => [question, answerIn(question, record[name])])
    return { ...untold(), ...Object.fromEntries(answers) } as Health
  }
  return {
    read,
    write: (health: Health) =>
      Object.fromEntries(entries.map(([question, name]) => [name, health[question].has && answerText(question, health[question])])) as Record<Name, string>,
    /** What a record says of all questions or of some, for people to read. */
    facts: (record: Parameters<typeof read>[0], ...asked: Question[]) => factsOf(read(record), asked.length ? asked : entries.map(([question]) => question)),
  }
}

/** The consultations at a shop's counter. */
export const taskHealth = inTexts({ allergies: 'patientAllergy', illnesses: 'medicalHistory', family: 'familyHistory', liver: 'liverStatus', kidneys: 'kidneyStatus' })
/** The prescriptions that come of them. */
export const prescHealth = inTexts({ allergies: 'patientAllergy', illnesses: 'medicalHistory' })
export const stockingHealth = inTexts({ allergies: 'allergy', illnesses: 'history' })

/** Some servers write flags as numbers. */
const flagIn = (flag?: Flag | '' | null) => String(flag ?? '') as Flag | ''

type Told<Record> = { [Field in keyof Record]?: Record[Field] | null }

/** Where the partner hospital's inquiry has whether there is something, and where what it is. */
const inquiryFields = {
  liver: ['liverType', 'liverDesc'],
  kidneys: ['renalType', 'renalDesc'],
  allergies: ['amhtype', 'amh'],
  illnesses: ['pmhtype', 'pmh'],
  family: ['fmhtype', 'fmh'],
  pregnancy: ['nurseType', 'nurseDesc'],
} as const
type InquiryField = (typeof inquiryFields)[Question]
export type InquiryHealth = Record<InquiryField[0], Flag | ''> & Record<InquiryField[1], string>

export const inquiryHealth = {
  read: (inquiry: Told<InquiryHealth>): Health =>
    forEach((question): Answer => {
      const [has, words] = inquiryFields[question]
      const answer: Answer = { has: flagIn(inquiry[has]), words: inquiry[words] ?? '' }
      return answer.has === '1' && isDenial(question, answer.words) ? { has: '0', words: '' } : answer
    }),
  write: (health: Health) =>
    Object.fromEntries(
      everything.flatMap(question => {
        const { has, words } = health[question]
        return [has, has === '1' ? words.trim() : ''].map((told, place) => [inquiryFields[question][place], told])
      }),
    ) as InquiryHealth,
}

/** A person's own record. */
export interface PersonHealth extends HealthDetails {
  patientAllergy?: string
  medicalHistory?: string
  medicalFamily?: string
  /** "1" for a sound organ, "0" for one that isn't; empty where nobody said. */
  liverFun?: Flag | ''
  kidneyFun?: Flag | ''
}

const personTexts = inTexts({ allergies: 'patientAllergy', illnesses: 'medicalHistory', family: 'medicalFamily' })
const opposite = (flag: Flag | ''): Flag | '' => flag && (flag === '1' ? '0' : '1')
const organIn = (isSound?: Flag | '' | null, words?: string | null): Answer => ({ has: opposite(flagIn(isSound)), words: words ?? '' })
const isSound = ({ has }: Answer) => opposite(has)

/** What doctors read of a person. Whether she is pregnant only the partner hospital asks. */
const readOf = ({ pregnancy }: Health): Question[] => ['liver', 'kidneys', 'allergies', 'illnesses', 'family', ...(pregnancy.has ? (['pregnancy'] as const) : [])]

export const personHealth = {
  read: (person: Told<PersonHealth>): Health => ({
    ...personTexts.read(person),
    liver: organIn(person.liverFun, person.liverDesc),
    kidneys: organIn(person.kidneyFun, person.renalDesc),
    pregnancy: inquiryHealth.read(person).pregnancy,
  }),
  write: (health: Health) => ({ ...personTexts.write(health), liverFun: isSound(health.liver), kidneyFun: isSound(health.kidneys) }),
  /** The same with what the record itself has no room for. */
  writeAll(health: Health): PersonHealth {
    const { liverDesc, renalDesc, nurseType, nurseDesc } = inquiryHealth.write(health)
    const details = Object.entries({ liverDesc, renalDesc, nurseType, nurseDesc }).filter(([, words]) => words)
    return { ...personHealth.write(health), ...Object.fromEntries(details) }
  },
  readOf,
  facts(person: Told<PersonHealth>) {
    const health = personHealth.read(person)
    return factsOf(health, readOf(health))
  },
}
