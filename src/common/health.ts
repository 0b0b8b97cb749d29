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

const UNASKED = '未填写'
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

/** An answer that stands in a text, as others may have written it. An empty text says that nobody asked. */
function answerIn(question: Question, text?: string | null): Answer {
  const { yes, no } = questions[question]
  const words = text?.trim() ?? ''
  if (!words || words === UNASKED) return unasked()
  return words === no ? { has: '0', words: '' } : { has: '1', words: words === yes ? '' : words }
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
  read: (inquiry: Told<InquiryHealth>) =>
    forEach(question => {
      const [has, words] = inquiryFields[question]
      return { has: inquiry[has] ?? '', words: inquiry[words] ?? '' }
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
/** Some servers write flags as numbers. */
const organIn = (isSound?: Flag | '' | null, words?: string | null): Answer => ({ has: ({ '1': '0', '0': '1' } as const)[String(isSound)] ?? '', words: words ?? '' })
const isSound = ({ has }: Answer): Flag | '' => has && (has === '1' ? '0' : '1')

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
