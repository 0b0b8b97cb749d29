import { isAdded } from '@/common/agreed'
import type { BegunAgain, Born, Collected, Command, HealthDetails, Keyed, Named, Rechoosing, Renaming, Retelling, Reviewing, Rewriting, Versioned } from '@/common/agreed'

// What the app asks of the chain's servers beside their own addresses and fields (see agreed.ts) is more than some of them know.
// PLAIN=1 takes it away here, too: so everybody sees what is left to users there.

const isPlain = !!process.env.PLAIN

type Added = Keyed & Named & Versioned & Rewriting & Rechoosing & Renaming & Retelling & Reviewing & Born & HealthDetails & BegunAgain & Collected

const ofPersons = /\/userPatientInfo\//
/** A doctor's own lists needn't name the doctor. */
const ofDoctors = /^\/.*(Doctor|Assistant)IhospOrderList/
/** Where each field is added: some addresses have it of their own, and some answer with it. */
const fields: Record<keyof Added | 'doctorId' | 'ihospDoctorId', RegExp> = {
  requestKey: /./,
  key: /Msg|ChatLog/,
  version: /./,
  readVersion: /./,
  formerIds: /./,
  formerName: /./,
  formerHealth: /./,
  fromCart: /./,
  prescCode: /submitAuditPresc|pharmacistSubmitForDoctorReduce/,
  birthday: ofPersons,
  liverDesc: ofPersons,
  renalDesc: ofPersons,
  nurseType: ofPersons,
  nurseDesc: ofPersons,
  doctorId: ofDoctors,
  ihospDoctorId: ofDoctors,
  groupId: /POST .*saveImTempSessionAss/,
}
const isField = (name: string): name is keyof typeof fields => Object.hasOwn(fields, name)

/** What is answered at an address, or sent there with a method, as such a server writes and reads it. */
export function plainly<T>(address: string, value: T): T {
  if (!isPlain || value === undefined) return value
  return JSON.parse(JSON.stringify(value, (name, content) => (isField(name) && fields[name].test(address) ? undefined : content)))
}

export const isMissing = (address: string) => isPlain && isAdded(address)
/** How a gateway may say so: its codes are its own. */
export const NO_ROUTE = { code: 10404, message: 'no route' }

const commands: Command[] = ['CMD_MVRX_MSG', 'CMD_MVRX_DIVUDU', 'CMD_MVRX_DIVUDU_FINISH', 'CMD_IHOSP_LEAVE_MSG']
export const isTold = (command: Command) => !isPlain || commands.includes(command)
