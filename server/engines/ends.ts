import { closeAccount, everybody, personOf, type Person } from '../tables/people'
import { leaveContacts } from '../tables/contacts'
import { counterPatients } from '../tables/persons'
import { devSection } from '../wiring/dev'
import { sendCommand } from '../wiring/push'
import { signOutEverywhere } from '../wiring/sockets'
import { leaveTemplates } from './advice/templates'
import { leaveAdvisedDrugs } from './advisedDrugs'
import { leaveBoards } from './boards'
import { leaveChats } from './chats'
import { leaveHealthRecords } from './consultations/healthRecords'
import { leaveConsultations, leaveServices } from './consultations/steps'
import { leaveCustomers } from './customers'
import { leaveDeliveries } from './delivery'
import { leaveDoctors } from './doctors'
import { notify } from './notify'
import { leaveOutreach } from './outreach'
import { leavePersons } from './persons'
import { leavePlans } from './plans'
import { leaveRequirements } from './requirements'
import { leaveShopOrders } from './shopOrders'
import { leaveStockings } from './stocking'
import { allTasks, leaveTasks } from './tasks/steps'
import { leaveTempSessions } from './tempSessions'
import { leaveWishes } from './wishes'

// What ends with somebody who goes: the one list of it. Nobody on the other side waits on, money that is held goes back, and what
// was signed keeps the name of who signed it.

/** What somebody takes part in, in any role. The first may refuse, as long as nothing has ended. */
const takenPartIn: ((person: Person) => unknown)[] = [
  leaveConsultations,
  leaveServices,
  leaveTasks,
  leaveTempSessions,
  leaveAdvisedDrugs,
  leaveShopOrders,
  leaveWishes,
  leaveRequirements,
  leaveStockings,
  leaveDeliveries,
  leavePlans,
  leaveBoards,
  leaveCustomers,
  leaveTemplates,
  leaveOutreach,
  leaveDoctors,
  leavePersons,
  leaveContacts,
]

/** A number that its owner gave up may get another owner, who must find neither the former one's persons nor their prescriptions. */
function releaseNumber(number: string) {
  for (const patient of counterPatients) if (patient.mobilePhone === number) patient.mobilePhone = ''
  for (const record of allTasks().flatMap(task => [task, task.presc])) if (record?.patientPhone === number) record.patientPhone = ''
}

export function endAccount(person: Person) {
  for (const leave of takenPartIn) leave(person)
  for (const id of person.assistantOf ?? []) endAssistance(person, personOf(id)!)
  for (const assistant of everybody()) if (assistant.assistantOf?.includes(person.id)) endAssistance(assistant, person)
  releaseNumber(person.mobilePhone)
  closeAccount(person)
  signOutEverywhere(person.id)
}

/** An assistant who no longer serves a doctor has nothing more to do with the doctor's patients. */
export function endAssistance(assistant: Person, doctor: Person) {
  leaveTempSessions(assistant, doctor.id)
  assistant.assistantOf = assistant.assistantOf?.filter(id => id !== doctor.id)
  leaveChats(assistant, doctor.id)
  leaveHealthRecords(assistant)
  notify(assistant.id, { msgType: '1', msgTitle: '医生助理', msgContent: `您已不再担任${doctor.userName}医生的助理` })
  notify(doctor.id, { msgType: '1', msgTitle: '医生助理', msgContent: `${assistant.userName}已不再担任您的助理` })
  for (const command of ['CMD_CONSULTATIONS', 'CMD_ADVISED_DRUGS', 'CMD_HEALTH', 'CMD_MESSAGES_READ'] as const) sendCommand(assistant.id, command)
}

devSection('医生助理', () =>
  everybody().flatMap(assistant =>
    (assistant.assistantOf ?? []).flatMap(id => {
      const doctor = personOf(id)!
      return { text: `${assistant.userName}　${doctor.userName}医生的助理`, moves: { 解除: () => endAssistance(assistant, doctor) } }
    }),
  ),
)
