/*
 * Merges three states of a record: the user's own, the one known now, and the one from before both
 * changes. The table tries one field at a time, from plain texts to lists whose items are matched
 * by name; the last test merges several fields at once.
 */
import { expect, test } from 'vitest'
import { joined } from './joined'

const drug = (drugId: string, drugNum: number, dosage = '1') => ({ drugId, drugNum, dosage })
const picture = (name: string) => ({ attachId: name, realAccessUrl: `/${name}` })

// In the row where drugs came and went, A is untouched by the user and gone from the record, so it
// goes; C is the user's, and D is new in the record, so both stay.
test.each<[what: string, own: unknown, now: unknown, before: unknown, expected: unknown]>([
  ['what nobody touched follows the record', 'a', 'b', 'a', 'b'],
  ['what the user wrote stands', 'own', 'b', 'a', 'own'],
  ['an answer whole', { has: '1', words: '头孢' }, { has: '0', words: '' }, { has: '', words: '' }, { has: '1', words: '头孢' }],
  ['a dose with its unit', { dosage: '100', unit: 'mg' }, { dosage: '1', unit: '片' }, { dosage: '100', unit: 'g' }, { dosage: '100', unit: 'mg' }],
  [
    'a count that a colleague corrected beside another drug that the user wrote',
    [drug('A', 2, '3'), drug('B', 1)],
    [drug('A', 2), drug('B', 5)],
    [drug('A', 2), drug('B', 1)],
    [drug('A', 2, '3'), drug('B', 5)],
  ],
  ['one drug as one of them wrote it', [drug('A', 2, '3')], [drug('A', 9)], [drug('A', 2)], [drug('A', 2, '3')]],
  ['drugs that came and went on both sides', [drug('A', 1), drug('C', 1)], [drug('B', 1), drug('D', 1)], [drug('A', 1), drug('B', 1)], [drug('C', 1), drug('D', 1)]],
  ['a drug that the user changed while a colleague took it out', [drug('A', 2)], [], [drug('A', 1)], [drug('A', 2)]],
  ['days of the week, which are one frequency', ['1', '3', '5', '7'], ['2', '4', '6'], ['1', '3', '5'], ['1', '3', '5', '7']],
  ['doses, which are known by nothing but themselves', [{ dosage: '2' }], [{ dosage: '3' }], [{ dosage: '1' }], [{ dosage: '2' }]],
  ['pictures of both', [picture('own')], [picture('a'), picture('b')], [picture('a')], [picture('own'), picture('b')]],
])('%s', (_, own, now, before, expected) => {
  expect(joined({ own }, { own: now }, { own: before })).toEqual({ own: expected })
})

// The user has no period now or before, which counts as untouched, so the record's 7 is taken.
test('each field by itself, also one that only others filled', () => {
  const before = { name: 'a', phone: '1' }
  expect(joined({ ...before, name: 'own' }, { name: 'a', phone: '2', period: '7' }, before)).toEqual({ name: 'own', phone: '2', period: '7' })
})
