/*
 * Hands the message-board endpoints to the boards engine, always together with the caller, and
 * cuts the lists that come back into pages. A new note passes through readNote first, which turns
 * the checked fields into what addNote takes.
 */
import * as api from '@/store/boardApi'
import { addNote, boardsOf, boardsOfAssistant, notesOf } from '../engines/boards'
import { noteFields, readNote } from '../engines/notes'
import { answer, pageOf } from '../wiring/answer'
import { paging, text } from '../wiring/fields'

answer(api.addLeaveMsg, noteFields, (note, caller) => addNote(caller, readNote(note)))
// The three ids are taken out of the query, so that pageOf gets only the paging fields.
answer(api.queryLeaveMsgDtPageList, { fromUserId: text, toUserId: text, ownerId: text, ...paging }, ({ fromUserId, toUserId, ownerId, ...query }, caller) =>
  pageOf(notesOf(caller, fromUserId, toUserId, ownerId), query),
)
// The role comes from the handler's third argument, not from the query.
answer(api.queryLeaveMsgPageList, { cloudUserId: text, serviceType: text, ...paging }, (query, caller, { role }) => pageOf(boardsOf(caller, query, role), query))
answer(api.queryAssistantLeaveMsgPageList, { ihospDoctorId: text, ...paging }, (query, caller) => pageOf(boardsOfAssistant(caller, query.ihospDoctorId), query))
