/*
 * Registers two answers about the known health of the person given by id and idCard: knownTo reads
 * it, and strike takes words out under one of the questions in everything.
 */
import { everything } from '@/common/health'
import { queryKnownHealth, strikeKnownHealth } from '@/store/healthApi'
import { knownTo, strike } from '../engines/health'
import { answer } from '../wiring/answer'
import { idNumber, oneOf, text } from '../wiring/fields'

const human = { id: text, idCard: idNumber }

answer(queryKnownHealth, human, (human, caller) => knownTo(caller, human))
answer(strikeKnownHealth, { ...human, question: oneOf(...everything), words: text }, ({ question, words, ...human }, caller) => strike(caller, human, question, words))
