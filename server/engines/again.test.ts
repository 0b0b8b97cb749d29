/*
 * Sends one request three times under the same key and checks that its effect exists exactly once
 * after the second send, and once more after the entry was removed and the third send came. The
 * table gives each kind of entry its own ways to add, list and remove, while the body stays the
 * same for all rows.
 */
import { expect, test, vi } from 'vitest'
import '../seeds/people'
import { personOf } from '../tables/people'
import { once } from '../wiring/once'
import { namesOf, removeName, saveName } from './advice/templates'
import { deleteGroup, groupsFor, saveGroup } from './contacts'
import { addPost, ownPosts, removePost } from './outreach'
import { addVisit, removeVisit, visitsFor } from './prescRecords'
import { cartLinesOf, dropLines, wish } from './requirements'

// The real module is spread first, so the two stubs override its senders and the rest keeps
// working.
vi.mock('../wiring/push', async original => ({ ...(await original<object>()), sendCommand: () => {}, sendCommandTo: () => {} }))

const [customer, doctor, clerk] = ['1001', '2001', '3001'].map(id => personOf(id)!)
const post: Parameters<typeof addPost>[1] = {
  ...{ doctorId: doctor.id, dynamicContent: '今日停诊', dynamicType: 'IMG_TEXT', dataList: [] },
  ...{ scopeType: 'PUBLIC', scopeUserIdList: [], remindFlag: '0' },
}
const visit = { patientId: 'cp1', hospitalName: '市一医院', diagnosisName: '感冒' }

test.each<[what: string, add: () => unknown, all: () => { id: string }[], remove: (id: string) => unknown]>([
  ['a group', () => saveGroup(doctor, doctor.id, '糖友'), () => groupsFor(doctor, doctor.id), id => deleteGroup(doctor, id)],
  ['a post', () => addPost(doctor, post), () => ownPosts(doctor, [doctor.id]), id => removePost(doctor, id)],
  ['a name for advice', () => saveName(doctor, doctor.id, '控糖'), () => namesOf(doctor, doctor.id), id => removeName(doctor, id)],
  ['an earlier visit', () => addVisit(clerk, visit), () => visitsFor(clerk, visit.patientId), id => removeVisit(clerk, id)],
  ['a drug in the cart', () => wish(customer, 'g46', 1, true), () => cartLinesOf(customer), id => dropLines(customer, [id])],
])('%s whose answer was lost is there once, and again after it was taken off on another phone', async (what, add, all, remove) => {
  // Entries present beforehand are left out by id, so the counts below cover just what this row
  // adds.
  const before = all().map(({ id }) => id)
  const added = () => all().filter(({ id }) => !before.includes(id))
  // Address and key are both the row's name: sends within a row count as one request, and rows
  // don't meet each other's keys.
  const send = () => once({ address: what, userId: '1' }, { requestKey: what }, async () => add())
  await send()
  await send()
  expect(added()).toHaveLength(1)
  remove(added()[0].id)
  // Repeating a remembered answer wouldn't be enough here, since the list is back to none and must
  // hold one again.
  await send()
  expect(added()).toHaveLength(1)
})
