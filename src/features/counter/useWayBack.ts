import { usePage } from '@/platform/page'

// The roads to a consultation differ in length: what leads back goes by the pages that lie on them.

const roads = 'pages/remotePresc'
/** Where the shop tells what ails the patient, or shows what the patient holds. */
const forms = ['richtextSelectDrug', 'diagnose', 'photo', 'remoteInquiry/diagnose', 'historyPresc/selectHistoryPresc']
const patients = [...forms, 'patient', 'addPatient']
const advisers = [...patients, 'doctorList', 'doctorDetail', 'ph', 'remoteInquiry/registration']

const done = { call: [], forms, patients, advisers } satisfies Record<string, string[]>

/** Answers how to leave a page and all below it that its request is done with: none, the forms alone, the choice of the patient too, or also that of the doctor. */
export function useWayBack() {
  const page = usePage()
  return (whatIsDone: keyof typeof done) => {
    const below = page.below.findIndex(({ path }) => !(done[whatIsDone] as string[]).some(name => path === `${roads}/${name}`))
    // All of them: the tab's page lies under none after a reload.
    return page.close(below < 0 ? Infinity : below)
  }
}
