import { everything } from '@/common/health'
import { queryKnownHealth, strikeKnownHealth } from '@/store/healthApi'
import { knownTo, NOT_TREATING, strike } from '../engines/health'
import { answer, refuse } from '../wiring/answer'
import { idNumber, oneOf, text } from '../wiring/fields'

const human = { id: text, idCard: idNumber }

// Whoever acts as a patient treats nobody.
answer(queryKnownHealth, human, (human, caller, { role }) => (role === 'NORMAL' ? null : knownTo(caller, human)))
answer(strikeKnownHealth, { ...human, question: oneOf(...everything), words: text }, ({ question, words, ...human }, caller, { role }) =>
  role === 'NORMAL' ? refuse(NOT_TREATING) : strike(caller, human, question, words),
)
