/*
 * Checks who may read, list and write on a leave-message board, and which notes still count as
 * unread after an answer. Boards live in the module's memory for the whole run, so the second test
 * talks to pharmacist 2101 and stays off the doctor's board from the first.
 */
import { expect, test, vi } from 'vitest'
import '../seeds/people'
import { personOf } from '../tables/people'
import { addNote, boardsOf, notesOf } from './boards'

vi.mock('../wiring/push', () => ({ sendCommand: () => {}, tellOfReading: () => {} }))

const [PATIENT, DOCTOR, ASSISTANT] = ['1001', '2001', '2003']

test("a board is its customer's, its owner's and their assistants', whichever way somebody asks", () => {
  addNote(personOf(PATIENT)!, { fromUserId: PATIENT, toUserId: DOCTOR, doctorId: DOCTOR, msgType: 'LEAVE_MSG_TYPE_TXT', msgJson: '血糖又高了' })
  // Swapping the two makes `addNote` take the note as the owner's instead of the customer's, and
  // `boardsOf` ask for the doctor's boards.
  const sides = [
    [PATIENT, DOCTOR],
    [DOCTOR, PATIENT],
  ]
  for (const [one, other] of sides) {
    // The array must match in length too, so the second pass also shows that no refused note was
    // kept.
    for (const id of [PATIENT, DOCTOR, ASSISTANT]) expect(notesOf(personOf(id)!, one, other)).toMatchObject([{ msgJson: '血糖又高了' }])
    // Another patient, a colleague, a pharmacist, the shop and its factory's representative.
    for (const id of ['1002', '2002', '2101', '3001', '4001']) {
      expect(() => notesOf(personOf(id)!, one, other), id).toThrow('您无权查看该留言板')
      expect(() => boardsOf(personOf(id)!, { cloudUserId: one, serviceType: '' }), id).toThrow('您无权查看该留言板')
      const note = { fromUserId: one, toUserId: other, doctorId: DOCTOR, msgType: 'LEAVE_MSG_TYPE_TXT', msgJson: '停药吧' } as const
      expect(() => addNote(personOf(id)!, note), id).toThrow('您无权')
    }
  }
})

test('an answer leaves open what its writer hasn’t read yet', () => {
  const [customer, pharmacist] = ['1001', '2101'].map(id => personOf(id)!)
  const ask = (msgJson: string) => addNote(customer, { fromUserId: customer.id, toUserId: pharmacist.id, doctorId: pharmacist.id, msgType: 'LEAVE_MSG_TYPE_TXT', msgJson })
  const reply = (msgJson: string) => addNote(pharmacist, { fromUserId: pharmacist.id, toUserId: customer.id, doctorId: pharmacist.id, msgType: 'LEAVE_MSG_TYPE_TXT', msgJson })
  const unread = () => boardsOf(pharmacist, { cloudUserId: pharmacist.id, serviceType: '' }).map(({ unReadCnt }) => unReadCnt)
  ask('有二甲双胍吗？')
  // Reading before the second question matters: `addNote` marks as answered just those notes that
  // the replier has read.
  notesOf(pharmacist, customer.id, pharmacist.id)
  ask('能和阿司匹林一起吃吗？')
  reply('有的')
  // Two questions, one read and answered, one not yet seen: 1 is left. The pharmacist's own reply
  // doesn't count.
  expect(unread()).toEqual([1])
})
