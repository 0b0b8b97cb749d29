import { readFileSync } from 'node:fs'
import { isAdded, type Command } from '@/common/agreed'

// What the app asks of the chain's servers beside their own addresses and fields (see agreed.ts) is more than some of them know.
// PLAIN=1 takes it away here, too: so everybody sees what is left to users there.

const isPlain = !!process.env.PLAIN

const ofPersons = /\/userPatientInfo\//
/** A doctor's own lists needn't name the doctor. */
const ofDoctors = /^\/.*(Doctor|Assistant)IhospOrderList/
/** The fields that agreed.ts names are added everywhere, but for those that some addresses have of their own, or answer with. */
const places: Record<string, RegExp> = {
  ...(isPlain && Object.fromEntries([...readFileSync('src/common/agreed.ts', 'utf8').matchAll(/^ {2}(\w+)\??: /gm)].map(([, name]) => [name, /./]))),
  key: /Msg|ChatLog/,
  clearFlag: /submitPrescPharmacistAuthApp/,
  prescCode: /submitAuditPresc|pharmacistSubmitForDoctorReduce/,
  patientName: /queryMvrxByPatientId|reserve-order-mst|requireOrder/,
  birthday: ofPersons,
  liverDesc: ofPersons,
  renalDesc: ofPersons,
  nurseType: ofPersons,
  nurseDesc: ofPersons,
  doctorId: ofDoctors,
  ihospDoctorId: ofDoctors,
  groupId: /POST .*saveImTempSessionAss/,
}
const isLeftOut = (name: string, address: string) => Object.hasOwn(places, name) && places[name].test(address)

/** What is answered at an address, or sent there with a method, as such a server writes and reads it. */
export function plainly<T>(address: string, value: T): T {
  if (!isPlain || value === undefined) return value
  return JSON.parse(JSON.stringify(value, (name, content) => (isLeftOut(name, address) ? undefined : content)))
}

export const isMissing = (address: string) => isPlain && isAdded(address)
/** How a gateway may say so: its codes are its own. */
export const NO_ROUTE = { code: 10404, message: 'no route' }

const commands: Command[] = ['CMD_MVRX_MSG', 'CMD_MVRX_DIVUDU', 'CMD_MVRX_DIVUDU_FINISH', 'CMD_IHOSP_LEAVE_MSG']
export const isTold = (command: Command) => !isPlain || commands.includes(command)
